/*
 * Follows AvatarData through its life: the library is loaded, people are created from looks by
 * name, and the library is closed again. Creating people needs the open library, but those already
 * made must keep their materials and textures after EndLoadingAvatars. Names that lead nowhere are
 * logged and give null or an undressed person, while malformed looks and unreadable bundles throw.
 * The first group of tests runs on a few small files held by the fixture; CastTest loads the
 * project's real assets and checks them against looks.json.
 */
#include "game/characters/avatar/looks/avatar_data.h"

#include "engine/core/clock.h"
#include "engine/core/format.h"
#include "engine/models/space_types.h"
#include "engine/physics/collider.h"
#include "engine/render/render_types.h"
#include "game/characters/animation/actor_animation.h"
#include "game/characters/avatar/bones/blend_shape_simulator.h"
#include "game/characters/avatar/looks/appearance.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_customizer.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "game/characters/movement/actor_movement.h"
#include "tests/game/characters/avatar/people_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class AvatarDataTest : public SmallPeopleTest {};

TEST_F(AvatarDataTest, PeopleOfOneLookAreEachTheirOwn) {
    Object& first = Dress("shirt,diffuse,0,102030,cloth,FF0000,,\n");
    Object& second = AvatarData::CreateAvatar("LOOK");
    // Only the first person is tinted anew. If people of one look shared their materials, the
    // second shirt would turn green too.
    AvatarCustomizer::SetMeshTexture(first, "", "shirt", 0, "cloth", "00FF00", false);
    EXPECT_EQ(MaterialOf(*first.Child("female/shirt")).MainColor(), Color(0, 1, 0));
    EXPECT_EQ(MaterialOf(*second.Child("female/shirt")).MainColor(), Color(1, 0, 0));
}

TEST_F(AvatarDataTest, APersonIsTheActorWithACopyOfEachBodyAndACapsule) {
    const Object& person = Dress("", "Male");
    // The bodies follow the actor's own child, in a fixed order, and both are there whichever one
    // the look shows.
    ASSERT_THAT(person.Children(), SizeIs(3));
    EXPECT_EQ(person.Children()[1]->Name(), "female");
    EXPECT_EQ(person.Children()[2]->Name(), "Male") << "as its template calls it";
    EXPECT_FALSE(person.Children()[2]->Get<Collider>()) << "the body's own one is gone";
    EXPECT_FALSE(person.Child("Male/coat")->IsActive());
    // The true includes inactive pieces. Without it the hidden body and the undressed coat would
    // go unchecked.
    for (const MeshRenderer* piece : person.GetAllBelow<MeshRenderer>(true)) EXPECT_FALSE(piece->castsShadow);
    const auto* capsule = person.Get<CapsuleCollider>();
    ASSERT_TRUE(capsule);
    EXPECT_EQ(capsule->radius, 0.25f);
    EXPECT_EQ(capsule->height, 1.85f);
    // The centre lies at half the height, 1.85 / 2 = 0.925, so the capsule's lower end is at the
    // person's origin.
    EXPECT_EQ(capsule->center, Vec3(0, 0.925f, 0));
    EXPECT_EQ(capsule->material.name, "Frictionless");
    EXPECT_EQ(capsule->material.dynamicFriction + capsule->material.staticFriction, 0);
}

// A missing look and an empty one are told apart by the log: the missing one gives two messages,
// the empty one just the second. Either way CreateAvatar returns a person instead of throwing.
TEST_F(AvatarDataTest, ALookThatIsNotThereLeavesThePersonUndressed) {
    AddLook("look", "mesh\nfemale\n");
    AddLook("empty", "");
    Open();
    // Names come from sheets: nothing but a file of just this name is a look.
    for (const char* name : {"nobody", "", "../looks/look", "/look", "look.txt", "../textures/cloth"}) {
        const Object& person = AvatarData::CreateAvatar(name);
        EXPECT_TRUE(person.Get<CapsuleCollider>());
        EXPECT_TRUE(person.Child("Male/coat")->IsActive()) << "as the bodies are";
        EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find appearance: " + std::string(name),
                                                          "Invalid appearance: " + std::string(name)));
    }
    AvatarData::CreateAvatar("empty");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Invalid appearance: empty"));
    // Bones hands back the text of the file exactly as it stands. The name has to match as a
    // whole: "loo" is merely the beginning of "look" and finds nothing.
    EXPECT_EQ(AvatarData::Bones("look"), "mesh\nfemale\n");
    EXPECT_FALSE(AvatarData::Bones("loo"));
    EXPECT_EQ(AvatarData::Model("child"), nullptr);
    // Models are asked for by a lower-case name, while the object keeps the name from its
    // template.
    EXPECT_EQ(AvatarData::Model("male")->Name(), "Male");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find bones: loo", "Could not find model: child"));
}

TEST_F(AvatarDataTest, AMalformedLookReachesTheCallerAndLeavesNobodyBehind) {
    EXPECT_THROW(Dress("shirt,diffuse,0,red,cloth,FF0000,,\n"), AppearanceError);
    // The exception comes when the person is already being built, so the unfinished Actor has to
    // be taken out of the world on the way out.
    EXPECT_EQ(World::Instance().FindByName("Actor"), nullptr);
    AvatarData::EndLoadingAvatars();
    // The next one who opens the library finds it as ever.
    AvatarData::StartLoadingAvatarsAsync().Get();
    EXPECT_THAT(AvatarData::models(), SizeIs(2));
}

TEST_F(AvatarDataTest, ClosingLeavesOnlyThePeople) {
    Object& person = Dress("shirt,diffuse,0,102030,cloth,FF0000,,\n");
    // The templates that people are copied from live in the world under this object, and closing
    // the library has to remove it with them.
    EXPECT_TRUE(World::Instance().FindByName("Avatar Models"));
    AvatarData::EndLoadingAvatars();
    EXPECT_EQ(World::Instance().FindByName("Avatar Models"), nullptr);
    EXPECT_THAT(AvatarData::models(), IsEmpty());
    // A frame runs after closing, so the texture is checked once the world has moved on without
    // the library.
    app.Step();
    EXPECT_TRUE(MaterialOf(*person.Child("female/shirt")).MainTexture());
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    // Asking a closed library is allowed: both lookups return null and log the same messages as
    // for an unknown name.
    EXPECT_EQ(AvatarData::Model("female"), nullptr);
    EXPECT_EQ(AvatarTextureLibrary::GetTexture("cloth"), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find model: female",
                                                      "AvatarTextureLibrary bundle does not have texture: cloth"));
}

TEST_F(AvatarDataTest, ABundleThatCanNotBeOpenedFailsTheLoadAndTheNextOneWorks) {
    // Waiting with Get inside the assertion makes the failure of the asynchronous load show here.
    EXPECT_THROW(AvatarData::StartLoadingAvatarsAsync().Get(), std::runtime_error);
    EXPECT_THAT(AvatarData::models(), IsEmpty());
    // A body file that breaks off after its first brace must fail the load as well, and no
    // half-filled Avatar Models object may stay in the world.
    auto whole = std::exchange(files, {{"assets/avatars/female.json", "{"}});
    EXPECT_THROW(Open(), std::runtime_error);
    EXPECT_EQ(World::Instance().FindByName("Avatar Models"), nullptr);
}

TEST_F(AvatarDataTest, TexturesAreFoundInAnyLetterCaseAndReadOnce) {
    Open();
    const auto cloth = AvatarTextureLibrary::GetTexture("Cloth");
    ASSERT_TRUE(cloth);
    // Getting the same object twice shows that the texture is kept after the first read.
    EXPECT_EQ(AvatarTextureLibrary::GetTexture("Cloth"), cloth);
    for (const char* id : {"../looks/look", "textures/cloth", "cloth.png", ""})
        EXPECT_EQ(AvatarTextureLibrary::GetTexture(id), nullptr) << id;
    // One message for each of the four refused ids. The lookups of Cloth, which succeeded, have
    // logged nothing.
    EXPECT_THAT(TakeLog(LogLevel::Error), SizeIs(4));
}

/// The sample course's own people.
class CastTest : public GameTest {
public:
    // Get waits until loading is done, so the tests can create people straight away.
    CastTest() {
        RegisterRenderTypes();
        RegisterSpaceTypes();
        AvatarData::StartLoadingAvatarsAsync().Get();
    }
};

TEST_F(CastTest, EachLookDressesAPersonWholly) {
    const Json looks = Json::Parse(*Files::Read(SOURCE_DIR "/assets/world/looks.json"));
    // The fixed count keeps the loop from passing on an empty or shortened file.
    ASSERT_EQ(looks.Size(), 12);
    bool isShaped = false;
    for (const auto& [name, look] : looks.Members()) {
        SCOPED_TRACE(name);
        Object& person = AvatarData::CreateAvatar(name);
        // told collects the meshes a look names and shown those that are visible. They are sets
        // because a mesh may have several rows, one for each material index, and because the order
        // of pieces doesn't matter.
        std::set<std::string> told, shown;
        for (const Json& row : look["rows"].Items()) {
            told.insert(row["mesh"].Text());
            const Object* piece = person.Child(look["body"].Text() + "/" + row["mesh"].Text());
            ASSERT_TRUE(piece) << row["mesh"].Text();
            // at throws if the look names a slot that the mesh doesn't have.
            const Material& material = *piece->Get<MeshRenderer>()->materials.at(size_t(row["index"].Integer()));
            EXPECT_EQ(material.MainTexture()->name, row["texture"].Text());
            EXPECT_TRUE(material.GetSurface().isLit);
        }
        // Without the argument, inactive pieces are left out, so a piece that stays visible though
        // no row names it makes the sets differ.
        for (const MeshRenderer* piece : person.GetAllBelow<MeshRenderer>()) shown.insert(piece->Name());
        EXPECT_EQ(shown, told);
        std::string shapes;
        // Builds the lines DumpCSV is expected to write, in the order of the file, for example
        // "nose_increase,blend_shape,0.5,,,,,".
        for (const auto& [shape, weight] : look["shapes"].Members())
            shapes += Format("{},blend_shape,{},,,,,\n", shape, weight.Number());
        EXPECT_EQ(person.Get<BlendShapeSimulator>()->DumpCSV(), shapes);
        isShaped |= !shapes.empty();
        // The female skeleton must have this chain down to the nose on every person, even one who
        // shows the other body.
        EXPECT_TRUE(person.Child("female/Hips/Spine/Spine1/Spine2/Neck/Head/Face/Eyes/NoseBridge"));
    }
    // If no look had shapes, the comparison above would only ever match blank with blank.
    EXPECT_TRUE(isShaped);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(CastTest, WhoIsInTheSceneCanBeDressedAnew) {
    Object& person = AvatarData::CreateAvatar("leo");
    // The step puts the person through a frame first, so the new look meets components that are
    // already running.
    app.Step();
    const std::string maya = *AvatarData::Appearance("maya");
    Appearance::LoadCSV(person, "", maya);
    EXPECT_TRUE(person.IsActive());
    // A person made as maya from the start is the measure: any piece or shape left over from leo
    // would make the texts differ.
    EXPECT_EQ(Appearance::DumpCSV(person), Appearance::DumpCSV(AvatarData::CreateAvatar("maya")));
}

TEST_F(CastTest, ABodyStartsOnceItIsDressedAndHasItsCapsule) {
    Object& leo = AvatarData::CreateAvatar("leo");
    // The animation and the position are looked at after one frame, since that is when the
    // person's components start.
    app.Step();
    ASSERT_TRUE(leo.Get<ActorAnimation>()->anim());
    EXPECT_EQ(leo.Get<ActorAnimation>()->anim()->Name(), "male") << "that of the body which shows";
    EXPECT_NEAR(leo.Get<ActorMovement>()->GetBottom().y, 0, 0.05);
}

}  // namespace
