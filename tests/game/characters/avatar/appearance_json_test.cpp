/*
 * Checks that a look written as JSON gets onto a body and back into text. AppearanceJSONParser
 * reads a document with InitializeAppearance and puts it on the body with UpdateAppearance, in
 * that order; AppearanceJSONDump writes down what the body wears, with the help of the shader
 * manifest. The tests compare materials, bones and the errors logged, and tell input that throws
 * from input that is only logged and skipped. The manifest is shared by its components through
 * static calls, so the order of steps in its own test matters.
 */
#include "engine/device/input.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/appearance_json_dump.h"
#include "game/characters/avatar/looks/appearance_json_parser.h"
#include "game/characters/avatar/looks/avatar_shader_manifest.h"
#include "game/characters/avatar/looks/avatar_texture_library.h"
#include "tests/game/characters/avatar/people_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class AppearanceJSONTest : public SmallPeopleTest {
public:
    AppearanceJSONTest() {
        Open();
        body = AvatarData::Model("female");
        parser = &body->Add<AppearanceJSONParser>();
    }
    // Reading and applying are two steps that fail in different ways: text that can't be read
    // throws JsonError in the first, while values that don't fit the body throw AppearanceError.
    void Load(const std::string& document) {
        parser->InitializeAppearance(document);
        parser->UpdateAppearance();
    }
    const Material& Shirt(size_t part = 0) const { return MaterialOf(*body->Child("shirt"), part); }

    Object* body = nullptr;
    AppearanceJSONParser* parser = nullptr;
};

// Takes the members of the transform as finished JSON text, so a test can leave some out or give
// wrong ones.
std::string Bone(const std::string& name, const std::string& transform) {
    return R"({"name":")" + name + R"(","transform":{)" + transform + "}}";
}

TEST_F(AppearanceJSONTest, ADocumentShowsItsPiecesAndTheirColours) {
    // The cap starts hidden so that the document has to bring it out. The shirt isn't in the
    // document and has to disappear.
    body->Child("bone/cap")->SetActive(false);
    Load(R"({"model": "female", "meshes": [
        {"name": "cap", "materials": [{"shader": "DoubleSidedHair", "properties": [
            {"name": "_MainTex", "values": ["cloth", "0", "0", "1", "1"]},
            {"name": "_Color", "values": ["1", "0", "0", "1"]}, {"name": "_Gloss", "values": []},
            {"name": "_SpecularColor", "values": ["0.5", "0.5", "0.5", "1"]}]}]},
        {"name": "wings"}]})");
    EXPECT_EQ(parser->GetModel(), "female");
    EXPECT_FALSE(body->Child("shirt")->IsActive());
    ASSERT_TRUE(body->Child("bone/cap")->IsActive());
    const Material& cap = MaterialOf(*body->Child("bone/cap"));
    // The document's name for the shader differs from the one the material ends up with. The
    // properties above carry no type and are still set, and the empty list for "_Gloss" causes no
    // error.
    EXPECT_EQ(cap.shader, "TARN/Hair");
    EXPECT_TRUE(cap.MainTexture());
    EXPECT_EQ(cap.MainColor(), Color(1, 0, 0));
    // A half comes out equal to the byte 0x80, which is 128 of 255.
    EXPECT_EQ(cap.Get<Color>("_SpecularColor"), Color::Hex(0x808080));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Appearance could not find mesh: wings"));
}

TEST_F(AppearanceJSONTest, BonesChangeFromWhereTheyAreEachTime) {
    Object& bone = *body->Child("bone");
    bone.SetLocalScale({2, 2, 2});
    const std::string change = Bone("bone", R"("position":["0","1","-0.02"],"rotation":["0","10","0"],"scale":["1","3","x"])");
    // The bone is listed twice and the first entry counts; with the second its position would be
    // near 9.
    Load(R"({"bones": [)" + change + "," + Bone("bone", R"("position":["9","9","9"])") + "]}");
    // Load has applied the change once and this applies it again on top. The position is added, 0
    // + 1 + 1 = 2, and so is the angle, 10 + 10 = 20. The scale is multiplied: 2 * 3 * 3 = 18, and
    // "x" counts as 0.
    parser->UpdateAppearance();
    EXPECT_NEAR(Distance(bone.LocalPosition(), {0, 2, -0.04f}), 0, 1e-6);
    EXPECT_NEAR(bone.LocalEuler().y, 20, 1e-3);
    EXPECT_EQ(bone.LocalScale(), Vec3(2, 18, 0));
    // The bones are given back as they were written, with the "x" and the second entry.
    EXPECT_THAT(parser->onlyBoneJSON(), testing::StartsWith(R"({"bones":[)" + change));

    // What isn't told stays; a list of another length is no vector.
    bone.SetLocalPosition({1, 2, 3});
    bone.SetLocalScale({1, 1, 1});
    parser->LoadBonesOnly(R"({"bones":[)" + Bone("bone", R"("position":["5","5"])") + "]}");
    EXPECT_EQ(bone.LocalPosition(), Vec3(1, 2, 3));
    EXPECT_EQ(bone.LocalScale(), Vec3(1, 1, 1));
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Invalid json. Wrong amount of values for vector3, should be 3, but was: 2"));

    // Text that can't be read leaves the stored bones alone, while "{}" takes their place although
    // it has none. Both log the same error.
    const std::string before = parser->onlyBoneJSON();
    parser->LoadBonesOnly("[");
    EXPECT_EQ(parser->onlyBoneJSON(), before);
    parser->LoadBonesOnly("{}");
    EXPECT_EQ(parser->onlyBoneJSON(), "{}");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not load bone JSON", "Could not load bone JSON"));
}

TEST_F(AppearanceJSONTest, WhatIsNoLookLeavesTheLastOne) {
    // Nothing has been read yet, so both calls log an error and do nothing else, and the model is
    // an empty string.
    parser->UpdateAppearance();
    EXPECT_EQ(parser->GetModel(), "");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Must initialize appearance before call to update",
                                                      "Must initialize appearance before getting model"));
    parser->InitializeAppearance(R"({"model": "female"})");
    // The text is read completely before the last look is replaced, so after each of these throws
    // the model is still "female".
    for (const char* text : {"", "{", R"({"meshes": 3})"})
        EXPECT_THROW(parser->InitializeAppearance(text), JsonError) << text;
    EXPECT_EQ(parser->GetModel(), "female");

    // No values, too few, a word among them and a number far too big are all refused. A colour is
    // stricter here than the scale of a bone, where a word counts as 0.
    for (const char* values : {R"([])", R"(["1", "1", "1"])", R"(["1", "1", "1", "red"])", R"(["1E30", "1", "1", "1"])"}) {
        SCOPED_TRACE(values);
        EXPECT_THROW(Load(R"({"meshes": [{"name": "shirt", "materials": [{"properties": [{"name": "_Color", "values": )" +
                          std::string(values) + "}]}]}]}"),
                     AppearanceError);
    }
    EXPECT_THROW(Load(R"({"meshes": [{"name": "shirt", "materials": [{}, {}, {}]}]})"), AppearanceError)
        << "it has two parts";
}

TEST_F(AppearanceJSONTest, MaterialsTakeAllTheirPropertiesByType) {
    using Mesh = AppearanceJSONParser::JSONMesh;
    MeshRenderer& shirt = *body->Child("shirt")->Get<MeshRenderer>();
    // SetMaterials is static and works on the renderer it is given, with no document read before.
    // A property of an unknown type is logged and passed over, and those after it are still set.
    AppearanceJSONParser::SetMaterials(FromJson<Mesh>(Json::Parse(R"({"name": "shirt", "materials": [
        {"shader": "TARN/Diffuse", "properties": [
            {"type": "texture", "name": "_MainTex", "values": ["cloth", "0.5", "0", "2", "3"]},
            {"type": "float", "name": "gloss", "values": ["0.25"]}, {"type": "sound", "name": "rustle"},
            {"type": "vector", "name": "way", "values": ["1", "2", "3", "4"]},
            {"type": "color", "name": "_Color", "values": ["1", "0", "0", "0.5"]}]}]})")),
                                       shirt);
    // The list of materials is replaced and not filled up: the shirt had two parts and now has
    // one.
    ASSERT_EQ(shirt.materials.size(), 1);
    EXPECT_TRUE(Shirt().MainTexture());
    // The numbers after the texture's name are its offset and then its scale.
    EXPECT_EQ(Shirt().GetPlacement("_MainTex"), (Material::Placement{{0.5f, 0}, {2, 3}}));
    EXPECT_EQ(Shirt().Get<float>("gloss"), 0.25f);
    EXPECT_EQ(Shirt().Get<Vec4>("way"), (Vec4{1, 2, 3, 4}));
    EXPECT_EQ(Shirt().MainColor(), Color(1, 0, 0, 0.5f));

    // A copy of the pointers, so the comparison below shows that the very same materials are still
    // in place.
    const auto before = shirt.materials;
    AppearanceJSONParser::SetMaterials({"shirt", {}}, shirt);
    // The first shader is known and the second is not. One failure is enough to keep the whole
    // mesh as it was, so it never ends up half changed.
    AppearanceJSONParser::SetMaterials({"shirt", {{"", "TARN/Hair", {}}, {"", "silk", {}}}}, shirt);
    EXPECT_EQ(shirt.materials, before);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Unsupported property type: sound",
                                                      "No material assigned on mesh: shirt", "Cannot find shader: silk"));
}

TEST_F(AppearanceJSONTest, ADressedBodyIsWrittenAndReadAgain) {
    // The manifest file has to be there before the component is added, since it is read when that
    // wakes.
    Files::Write(shipped / "Data/ShaderManifest.json", *Files::Read(SOURCE_DIR "/assets/Data/ShaderManifest.json"));
    Object::New("manifest").Add<AvatarShaderManifest>();
    Load(R"({"meshes": [{"name": "shirt", "materials": [
        {"shader": "x", "properties": [{"name": "_MainTex", "values": ["cloth"]},
                                       {"name": "_Color", "values": ["1", "0", "0", "1"]}]},
        {"shader": "Hair", "properties": []}]}]})");
    // Drops what was logged while loading, so the check at the end sees only its own error.
    TakeLog(LogLevel::Error);
    auto& dump = body->Add<AppearanceJSONDump>();
    // The dump doesn't work out the bones by itself but appends this text as it is.
    dump.boneJSON = R"({"bones":[]})";
    const std::string white = R"("values":["1","1","1","1"]})";
    // Shader "x" is unknown, yet its part is written as TARN/Diffuse with the colour it was given.
    // The second part had no properties, so the white colours, the "white" texture and the 1 are
    // defaults. A texture without a placement gets offset 0, 0 and scale 1, 1.
    const std::string written =
        R"({"model":"female","meshes":[{"name":"shirt","materials":[)"
        R"({"name":"TARN/Diffuse","shader":"TARN/Diffuse","properties":[)"
        R"({"name":"_Color","type":"color","values":["1","0","0","1"]},)"
        R"({"name":"_MainTex","type":"texture","values":["cloth","0","0","1","1"]}]},)"
        R"({"name":"TARN/Hair","shader":"TARN/Hair","properties":[{"name":"_Color","type":"color",)" +
        white + R"(,{"name":"_SpecularColor","type":"color",)" + white +
        R"(,{"name":"_MainTex","type":"texture","values":["white","0","0","1","1"]},)"
        R"({"name":"_SpecularIntensity","type":"float","values":["1"]}]}]}],"bones":[]})";
    EXPECT_EQ(dump.ToString(), written);
    // What was written has to be readable again: this would throw if it were not.
    parser->InitializeAppearance(written);

    body->Add<DebugDumpJSON>();
    // The key is fed before the step because the component looks for it during the frame. The text
    // is then logged in two halves, and with an odd length the second is one character longer.
    Input::Instance().FeedKey(Key::Space, true);
    TakeLog(LogLevel::Info);
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre(written.substr(0, written.size() / 2), written.substr(written.size() / 2)));

    // Whatever it finds, the document stays one.
    MeshRenderer& shirt = *body->Child("shirt")->Get<MeshRenderer>();
    // A fresh material has the shader "lit", which the manifest doesn't know, and the name has
    // quotes that need escaping. The error is logged, and the text can still be parsed.
    shirt.materials = {std::make_shared<Material>()};
    shirt.object().SetName("a \"shirt\"");
    EXPECT_EQ(Json::Parse(dump.ToString())["meshes"].Items().at(0)["name"].Text(), "a \"shirt\"");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not find shader in the shader manifest: lit"));
}

class ShaderManifestTest : public SmallPeopleTest {
public:
    // One entry of a manifest with a single colour property, so two entries with the same name can
    // be made to agree or to differ.
    static std::string Shader(const std::string& name, const std::string& property) {
        return R"({"name": ")" + name + R"(", "properties": [{"type": "color", "name": ")" + property + R"("}]})";
    }
};

TEST_F(ShaderManifestTest, ItIsReadWhenAComponentWakes) {
    // Nothing has been loaded so far, and an unknown name gives null.
    EXPECT_EQ(AvatarShaderManifest::GetShaderInfo("a"), nullptr);
    Object::New("first").Add<AvatarShaderManifest>();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Could not load shader manifest file."));
    // The second "a" differs from the first and comes before "b", which shows how far the reading
    // gets.
    Files::Write(shipped / "Data/ShaderManifest.json",
                 R"({"shaders": [)" + Shader("a", "x") + "," + Shader("a", "y") + "," + Shader("b", "x") + "]}");
    Object::New("second").Add<AvatarShaderManifest>();
    EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(HasSubstr("twice")));
    ASSERT_TRUE(AvatarShaderManifest::GetShaderInfo("a"));
    // The first "a" is kept. The exception ends the reading there, so "b" is still unknown.
    EXPECT_EQ(AvatarShaderManifest::GetShaderInfo("a")->properties.at(0).name, "x");
    EXPECT_EQ(AvatarShaderManifest::GetShaderInfo("b"), nullptr);

    // This overload takes entries and adds them to what is known. An "a" with the same properties
    // is accepted without a word, and "b" is new.
    AvatarShaderManifest::GetShaderInfo({Json::Parse(Shader("a", "x")), Json::Parse(Shader("b", "x"))});
    EXPECT_TRUE(AvatarShaderManifest::GetShaderInfo("b"));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    // An "a" with other properties is logged here and not thrown, and the one known before stays.
    AvatarShaderManifest::GetShaderInfo(Json::Array{Json::Parse(Shader("a", "z"))});
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Two shaders have the same name, but different properties: a"));
    EXPECT_EQ(AvatarShaderManifest::GetShaderInfo("a")->properties.at(0).name, "x");
}

}  // namespace
