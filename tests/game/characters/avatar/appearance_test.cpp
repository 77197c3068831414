/*
 * Checks how a person is dressed from a comma-separated text: a header line, a row naming the
 * body, then one row per mesh and material slot. The same text is written back by DumpCSV, so
 * several tests compare what was read with what is written. Faults take two routes: things that
 * can't be found are logged and the remaining rows still count, while malformed text throws
 * AppearanceError partway. TakeLog empties the log as it reads it, so an expectation covers the
 * messages since the previous call. The later tests cover textures that outlive the library, face
 * shapes and the hex colour parser.
 */
#include "game/characters/avatar/looks/appearance.h"

#include "game/characters/avatar/bones/blend_shape_simulator.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_customizer.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "game/characters/avatar/looks/color_x.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "tests/game/characters/avatar/people_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class AppearanceTest : public SmallPeopleTest {};

TEST_F(AppearanceTest, ALookShowsOneBodyItsPiecesAndTheirColours) {
    Object& person = Dress(
        "shirt,diffuse,0,102030,cloth,FF0000,,\n"
        "shirt,doublesided,1,00FF00,,8000FF00,,\n"
        "cap,hair,0,FFFFFF,CLOTH,0000FF,cloth,010203\n");
    EXPECT_TRUE(person.Child("female/shirt")->IsActive());
    EXPECT_TRUE(person.Child("female/bone/cap")->IsActive());
    EXPECT_FALSE(person.Child("Male")->IsActive());
    EXPECT_FALSE(person.Child("lamp")->IsActive()) << "all but the body are hidden";

    // The shirt has two rows that differ in their index, 0 and 1, and each fills its own material
    // slot with its own shader.
    const Material& front = MaterialOf(*person.Child("female/shirt"));
    EXPECT_EQ(front.shader, "TARN/Diffuse");
    EXPECT_EQ(front.MainColor(), Color(1, 0, 0));
    EXPECT_TRUE(front.MainTexture());
    const Material& back = MaterialOf(*person.Child("female/shirt"), 1);
    EXPECT_EQ(back.shader, "TARN/DoubleSidedDiffuse");
    EXPECT_TRUE(back.IsDoubleSided());
    EXPECT_EQ(back.MainColor(), Color(0, 1, 0)) << "two digits in front change nothing";
    EXPECT_FALSE(back.MainTexture());
    const Material& cap = MaterialOf(*person.Child("female/bone/cap"));
    EXPECT_EQ(cap.shader, "TARN/Hair");
    // One row says CLOTH and the other cloth, yet both must end up with the same texture object,
    // so letter case plays no part in the lookup.
    EXPECT_EQ(cap.MainTexture(), front.MainTexture());
    EXPECT_EQ(cap.Get<Color>("_SpecularColor"), Color::Hex(0x010203));
    EXPECT_EQ(cap.Get<float>("_SpecularIntensity"), 1);
    // The single message comes from the doublesided row, which names no texture. The blank
    // specular columns of the shirt rows add none.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("AvatarTextureLibrary bundle does not have texture: "));
}

// The first text isn't compared with the dump, because DumpCSV writes the tint into the default
// colour column as well: 102030 goes in and FF0000 comes out. The dump itself is stable, so
// loading it and dumping again gives the same text.
TEST_F(AppearanceTest, WhatIsWrittenReadsAsTheSameLook) {
    Object& person = Dress("shirt,diffuse,0,102030,cloth,FF0000,,\ncap,hair,0,FFFFFF,cloth,0000FF,cloth,010203\n");
    const std::string written = Appearance::DumpCSV(person);
    EXPECT_EQ(written, std::string(kColumns) +
                           "female,,int,color,,color,,color\n"
                           "shirt,diffuse,0,FF0000,cloth,FF0000,,\n"
                           "cap,hair,0,0000FF,cloth,0000FF,cloth,010203\n");
    Appearance::LoadCSV(person, "", written);
    EXPECT_EQ(Appearance::DumpCSV(person), written);
}

TEST_F(AppearanceTest, ColumnsStandInAnyOrderAndLinesEndInAnyWay) {
    Open();
    Object& person = AvatarData::CreateAvatar("nobody");
    // Values are matched to columns by the header: 00FF00 stands under tint and coat under mesh.
    // The text mixes CRLF, a blank line between rows and a lone CR at the end, and leaves out the
    // specular columns altogether.
    Appearance::LoadCSV(person, "", "tint,texture,default_color,index,type,mesh\r\n,,,,,Male\r\n\r\n00FF00,cloth,0,0,diffuse,coat\r");
    EXPECT_TRUE(person.Child("Male/coat")->IsActive());
    EXPECT_EQ(MaterialOf(*person.Child("Male/coat")).MainColor(), Color(0, 1, 0));
}

TEST_F(AppearanceTest, WhatIsNotThereIsLoggedAndTheRestHolds) {
    Object& person = Dress(
        "wings,diffuse,0,102030,cloth,FF0000,,\n"
        "cap,feathers,0,,,,,\n"
        "shirt,diffuse,zero,102030,silk,FF0000,,\n");
    // An unknown type such as feathers neither hides the piece nor logs an error.
    EXPECT_TRUE(person.Child("female/bone/cap")->IsActive());
    // The index "zero" is no number and lands in slot 0. The missing texture silk is logged, but
    // the tint of that row is still applied.
    EXPECT_EQ(MaterialOf(*person.Child("female/shirt")).MainColor(), Color(1, 0, 0));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find wings",
                                                      "AvatarTextureLibrary bundle does not have texture: silk"));
}

TEST_F(AppearanceTest, AMalformedLookStopsWhereItIsWrong) {
    Open();
    Object& person = AvatarData::CreateAvatar("nobody");
    const std::string good = "shirt,diffuse,0,102030,cloth,FF0000,,\n";
    // Rows are applied as they are read, so the good shirt row before the wrong one normally takes
    // effect, and dressesShirt says whether it did. The exception is the last case: nine fields
    // under eight columns are refused before any piece is dressed, whereas rows that are too short
    // are met only on the way.
    const struct {
        std::string rows;
        bool dressesShirt;
    } cases[] = {
        {"cap,diffuse,0,102030,cloth,red,,\n", true},         {"cap,diffuse,0,,cloth,FF0000,,\n", true},
        {"cap,diffuse,0,123456789,cloth,FF0000,,\n", true},   {"cap,diffuse,1,102030,cloth,FF0000,,\n", true},
        {"cap,diffuse,-1,102030,cloth,FF0000,,\n", true},     {"cap,diffuse,4294967296,102030,cloth,-1,,\n", true},
        {"cap,diffu", true},                                  {"cap,hair,0,102030,cloth,FF0000", true},
        {"cap,diffuse,0,102030,cloth,FF0000,,,\n", false},
    };
    for (const auto& [rows, dressesShirt] : cases) {
        SCOPED_TRACE(rows);
        // A failed load leaves behind whatever it had already switched, so the bodies and the
        // shirt are put back to the same state before each case.
        for (Object* body : person.Children()) body->SetActive(true);
        person.Child("female/shirt")->SetActive(true);
        const auto before = person.Child("female/shirt")->Get<MeshRenderer>()->materials[0];
        EXPECT_THROW(Appearance::LoadCSV(person, "", std::string(kColumns) + "female\n" + good + rows), AppearanceError);
        // The good row gives the same colour in every case, so the colour couldn't tell whether it
        // was applied again. A different material object in slot 0 can.
        EXPECT_EQ(person.Child("female/shirt")->Get<MeshRenderer>()->materials[0] != before, dressesShirt);
    }
    // In turn: a header with no body row, nothing but blank lines, a column named twice, and a
    // piece row that ends before its second column.
    for (const char* text : {"mesh", "\n\n", "mesh,type,mesh\nfemale\n", "mesh,type\n\nfemale,x\nshirt"})
        EXPECT_THROW(Appearance::LoadCSV(person, "", text), AppearanceError) << text;
    // What went wrong before doesn't come back when the piece is shown again.
    TakeLog(LogLevel::Exception);
    person.Child("female/bone/cap")->SetActive(false);
    person.Child("female/bone/cap")->SetActive(true);
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// Going to the other body and back must carry the texture and tint over from the materials
// themselves. A fresh lookup in the closed library would log an error and find nothing.
TEST_F(AppearanceTest, ABodySwapKeepsTheTexturesAfterTheLibraryIsClosed) {
    Object& person = Dress("shirt,diffuse,0,102030,cloth,FF0000,,\n");
    const auto texture = MaterialOf(*person.Child("female/shirt")).MainTexture();
    AvatarData::EndLoadingAvatars();
    for (const char* body : {"Male", "female"}) AvatarCustomizer::SetGender(person, "", body);
    const Material& shirt = MaterialOf(*person.Child("female/shirt"));
    // Two null textures would compare equal, so the texture has to be there before the comparison
    // means anything.
    ASSERT_TRUE(texture);
    EXPECT_EQ(shirt.MainTexture(), texture);
    EXPECT_EQ(shirt.MainColor(), Color(1, 0, 0));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(AppearanceTest, AShapeOfTheFaceMovesItsBoneFromWhereItWas) {
    Object& person = Object::New("person");
    Object* nose = &person;
    // Each turn hangs a new bone under the last one, so nose ends up at NoseBridge, the deepest
    // bone of the chain.
    for (const char* name : {"female", "Hips", "Spine", "Spine1", "Spine2", "Neck", "Head", "Face", "Eyes", "NoseBridge"})
        nose = &Object::New(name, nose);
    // A rest pose other than zero shows that shapes are added to it: the angle goes from 30 to 10
    // and returns to 30 after the reset.
    nose->SetLocalPosition({1, 2, 3});
    nose->SetLocalEuler({30, 0, 0});
    auto& simulator = person.Add<BlendShapeSimulator>();
    Appearance::LoadCSV(person, "", std::string(kColumns) +
                                        "female\nnose_increase,blend_shape,0.5,,,,,\nnose_decrease,blend_shape,1,,,,,\n"
                                        "ears,blend_shape,1,,,,,\n");
    app.Run(0.2);
    EXPECT_NEAR(Distance(nose->LocalPosition(), {1, 2, 3}), 0, 1e-6) << "half up and wholly down: nowhere";
    EXPECT_NEAR(nose->LocalEuler().x, 10, 1e-3);
    // The unknown shape ears is dropped without an exception and isn't written back.
    EXPECT_EQ(simulator.DumpCSV(), "nose_increase,blend_shape,0.5,,,,,\nnose_decrease,blend_shape,1,,,,,\n");
    simulator.ResetBlendShapes();
    app.Run(0.1);
    EXPECT_NEAR(nose->LocalEuler().x, 30, 1e-3);
    EXPECT_EQ(simulator.DumpCSV(), "");
}

// Short texts are read as a number, so "ff" is 0000FF, which is blue. Writing drops alpha and
// clamps each channel: 0.5 * 255 = 127.5 rounds to 80 hex, 2 becomes FF and -1 becomes 00.
// Prefixes, signs, spaces and a ninth digit are refused, though common number parsers accept
// several of them.
TEST(ColorXTest, TextsAndColoursReadAsEachOther) {
    EXPECT_EQ(ColorX::FromHex("FF0000"), Color(1, 0, 0));
    EXPECT_EQ(ColorX::FromHex("ff"), Color(0, 0, 1));
    EXPECT_EQ(ColorX::ToHex(Color(1, 0, 0, 0.2f)), "FF0000");
    EXPECT_EQ(ColorX::ToHex(Color(0.5f, 2, -1)), "80FF00");
    for (const char* text : {"", "#FF0000", "0x12", " 12", "-1", "12G", "100000000"})
        EXPECT_THROW(ColorX::FromHex(text), AppearanceError) << text;
}

}  // namespace
