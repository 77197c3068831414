/*
 * Loads models from files in the binary glTF form and checks what they become in a scene. Some
 * files are built in memory from a JSON text and raw bytes, some come from the assets, and many
 * are damaged on purpose. The tests look at the turn from the file's handedness to the engine's,
 * at bones, at the meaning of object names, and at views that make and tint their own copy of a
 * model. Damaged files must give no model and a log line, or at least a mesh that can be used.
 */
#include "engine/models/model.h"

#include <cstring>
#include <random>

#include "engine/assets/resources.h"
#include "engine/files/files.h"
#include "engine/models/model_view.h"
#include "engine/models/piece_selection.h"
#include "engine/physics/collider.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class ModelTest : public EngineTest {
public:
    std::shared_ptr<Model> Load(const std::string& path) { return Resources::Instance().LoadModel(path); }
};

// Builds a whole file: a head of 12 bytes, then the JSON with its length and kind before it, then
// the data in the same way if there is any. The data isn't padded, so its size should be a
// multiple of four.
std::string Binary(std::string json, const std::string& data = {}) {
    std::string bytes = "glTF";
    // Copies the number as it lies in memory, which is the order the format asks for on a
    // little-endian machine.
    const auto add = [&](uint32_t number) { bytes.append(reinterpret_cast<const char*>(&number), 4); };
    // Rounds up to a multiple of four with spaces, which JSON ignores: 5 bytes become 8. Has to
    // come before the lengths are written, as they count the padding.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    add(2);
    // 20 is the head of 12 bytes plus 8 for the JSON's length and kind. Data adds its size and
    // another 8.
    add(uint32_t(20 + json.size() + (data.empty() ? 0 : 8 + data.size())));
    add(uint32_t(json.size()));
    add(0x4E4F534A);
    bytes += json;
    if (data.empty()) return bytes;
    add(uint32_t(data.size()));
    add(0x004E4942);
    return bytes + data;
}

TEST_F(ModelTest, AFilesLeftIsLeftHereToo) {
    // One triangle that faces forward, counter-clockwise as such files have it, on an object turned to its left.
    const float corners[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 1};
    // The buffer has 18 floats, so 72 bytes: three corners in the first 36, and from offset 36 on
    // their three normals.
    const auto model = Model::FromFile(Binary(R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
                   "nodes": [{"name": "top", "mesh": 0, "translation": [2, 3, 4], "rotation": [0, 0.70710678, 0, 0.70710678]}],
                   "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "NORMAL": 1}}]}],
                   "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                                 {"bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 3, "type": "VEC3"}],
                   "bufferViews": [{"buffer": 0, "byteLength": 72}], "buffers": [{"byteLength": 72}]})",
                                              std::string(reinterpret_cast<const char*>(corners), sizeof(corners))),
                                       "triangle");
    ASSERT_TRUE(model);
    Object& top = model->Instantiate();
    EXPECT_EQ(top.Name(), "top");
    // The x axis is mirrored on loading, so 2 becomes -2.
    EXPECT_EQ(top.Position(), Vec3(-2, 3, 4));
    // The rotation is a quarter turn about y, which takes the file's forward from +z to +x.
    // Mirrored, that is -x.
    EXPECT_NEAR(Distance(top.Forward(), {-1, 0, 0}), 0, 1e-5);
    const Mesh& mesh = *top.Get<MeshRenderer>()->mesh;
    const auto corner = [&](size_t i) { return mesh.positions[mesh.indices[i]]; };
    // Mirroring alone would turn the triangle's face away from its normal, so the order of its
    // corners has to be reversed as well. The cross product points along the normal only if both
    // were done.
    EXPECT_GT(Dot(Cross(corner(1) - corner(0), corner(2) - corner(0)), mesh.normals[0]), 0);
}

TEST_F(ModelTest, ASkeletonAtRestLeavesItsMeshesAsTheyAre) {
    Object& person = Load("world/people/female")->Instantiate();
    for (const char* name : {"f_head", "f_hands", "f_jeans"}) {
        const MeshRenderer& piece = *person.Child(name)->Get<MeshRenderer>();
        const Mesh& mesh = *piece.mesh;
        ASSERT_EQ(mesh.influences.size(), mesh.positions.size());
        float furthest = 0;
        for (size_t i = 0; i < mesh.positions.size(); ++i) {
            // Does by hand what skinning does: each of four bones moves the point from the mesh
            // into its own space and out to where the bone is now, and the weights blend the
            // results. At rest the two moves cancel out, so the point stays, apart from rounding.
            Vec3 moved;
            for (size_t k = 0; k < 4; ++k) {
                const size_t bone = mesh.influences[i].bones[k];
                moved += piece.bones[bone]->World().Point(mesh.bindPoses[bone].Point(mesh.positions[i])) *
                         mesh.influences[i].weights[k];
            }
            furthest = std::max(furthest, Distance(moved, mesh.positions[i]));
        }
        EXPECT_LT(furthest, 0.001f) << name;
    }
}

TEST_F(ModelTest, WhatIsDamagedGivesNoneAndALogLine) {
    const std::string whole = *Files::Read(Files::Instance().BuiltIn() + "/world/things/star.glb");
    // Shows that the file is good, or the failures of its cut versions below would prove nothing.
    ASSERT_TRUE(Model::FromFile(whole, "star"));
    std::string deep(100'000, '[');
    deep = R"({"asset": {"version": "2.0"}, "extras": )" + deep + std::string(deep.size(), ']') + "}";
    // A buffer that names a file elsewhere on the disk. A model must not be able to pull that in.
    const std::string outside =
        R"({"asset": {"version": "2.0"}, "buffers": [{"byteLength": 4, "uri": "/etc/hostname"}]})";
    // The node is its own child, so a walk down the tree would never end.
    const std::string ring =
        R"({"asset": {"version": "2.0"}, "scenes": [{"nodes": [0]}], "nodes": [{"children": [0]}]})";
    // The picture's bytes would start at 4000000 in a buffer of 4.
    const std::string picture =
        R"({"asset": {"version": "2.0"},
            "buffers": [{"byteLength": 4, "uri": "data:application/octet-stream;base64,AAAAAA=="}],
            "bufferViews": [{"buffer": 0, "byteOffset": 4000000, "byteLength": 4}],
            "images": [{"bufferView": 0, "mimeType": "image/png"}]})";
    // An object stands where a list is expected, so looking up entry 0 has to cope with the wrong
    // kind.
    const std::string object =
        R"({"asset": {"version": "2.0"}, "images": [{"bufferView": 0}], "bufferViews": {"a": 0}})";
    // The cut at 19 is one byte short of the two heads, and the last cut takes a single byte off
    // the end. Each of these has to leave exactly one error, with the name given to FromFile in
    // it.
    for (const std::string& bytes :
         {std::string(), std::string("glTF"), whole.substr(0, 19), whole.substr(0, 2000),
          whole.substr(0, whole.size() - 1), Binary(deep), Binary(outside), Binary(ring), Binary(picture),
          Binary(object)}) {
        EXPECT_FALSE(Model::FromFile(bytes, "bad"));
        EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("\"bad\""))) << bytes.substr(0, 200);
    }

    // Whatever is made of these, nothing is thrown.
    for (const char* rest : {R"("buffers": [{"byteLength": 0}])",
                             R"("buffers": [{"byteLength": 0}], "bufferViews": [{"buffer": 0, "byteLength": 0}],
                                "accessors": [{"bufferView": 0, "componentType": 5126, "count": 0, "type": "VEC3"}],
                                "meshes": [{"primitives": [{"attributes": {"POSITION": 0}}]}], "nodes": [{"mesh": 0}])"})
        EXPECT_NO_THROW(Model::FromFile(Binary(Format(R"({{"asset": {{"version": "2.0"}}, {}}})", rest)), "bad"));
    // Both outcomes are allowed above, so whatever was logged is taken away unchecked.
    TakeLog(LogLevel::Error);

    // Changed digits make sizes, places and kinds wrong in every way. Whatever comes of it, it must be sound to use.
    uint32_t jsonLength = 0;
    // The length of the JSON stands behind the first 12 bytes. It is copied because that place
    // needn't be aligned for a number.
    std::memcpy(&jsonLength, whole.data() + 12, 4);
    // A fixed seed, so a failing round fails again in the next run.
    std::minstd_rand random(1);
    for (int round = 0; round < 400; ++round) {
        std::string bytes = whole;
        for (int change = 0; change < 4; ++change) {
            // Starts somewhere in the JSON, which begins at 20. The loop below then moves on one
            // byte at a time to the next digit; from the last byte, (at - 19) % jsonLength is 0,
            // which leads back to 20.
            size_t at = 20 + random() % jsonLength;
            while (!std::isdigit(static_cast<unsigned char>(bytes[at]))) at = 20 + (at - 19) % jsonLength;
            // A digit takes the place of a digit, so the lengths still fit and the damage gets
            // past the outer checks to the values.
            bytes[at] = char('0' + random() % 10);
        }
        const auto model = Model::FromFile(bytes, "changed");
        if (!model) continue;
        // A corner number beyond the positions would make whoever draws or collides with the mesh
        // read outside of it.
        for (const ModelNode& node : model->Nodes())
            if (node.mesh)
                for (const uint32_t index : node.mesh->indices) ASSERT_LT(index, node.mesh->positions.size());
    }
}

TEST_F(ModelTest, NamesSayWhatIsDrawnAndWhatIsMet) {
    Object& office = Load("world/places/office")->Instantiate();
    EXPECT_EQ(office.Name(), "office");
    struct Case {
        const char* name;
        bool drawn, shadow, collider, trigger;
    };
    // In this model "_col" marks a shape that is met but not drawn, the teleporter is met as a
    // trigger only, and "vocab__door" is neither drawn nor met. Ceiling and roof are drawn but
    // cast no shadow.
    for (const Case& c : {Case{"floor", true, true, false, false},
                          {"ceiling", true, false, false, false},
                          {"roof", true, false, false, false},
                          {"floor_col", false, false, true, false},
                          {"teleporterSource__up", false, false, true, true},
                          {"vocab__door", false, false, false, false}}) {
        const Object* object = office.Child(c.name);
        ASSERT_TRUE(object) << c.name;
        const auto* renderer = object->Get<MeshRenderer>();
        const auto* collider = object->Get<MeshCollider>();
        EXPECT_EQ(renderer != nullptr, c.drawn) << c.name;
        EXPECT_EQ(renderer && renderer->castsShadow, c.shadow) << c.name;
        EXPECT_EQ(collider != nullptr, c.collider) << c.name;
        EXPECT_EQ(collider && collider->isTrigger, c.trigger) << c.name;
    }
}

TEST_F(ModelTest, AViewMakesItsModelOnceAndACopyBringsItsOwn) {
    // Inactive at first, so that both components have their settings before they come to life.
    Object& person = Object::NewInactive("person");
    person.Add<ModelView>().model = Load("world/people/male");
    auto& pieces = person.Add<PieceSelection>();
    pieces.show = {"m_head", "m_tshirt"};
    pieces.tints["m_tshirt"] = {Color::Hex(0x112233), Color::Hex(0x445566)};
    person.SetActive(true);
    // Copied after the original became active, when it may already have its model below it.
    Object& copy = Instantiate(person);
    app.Step();
    for (Object* one : {&person, &copy}) {
        // A copy that took over the model and also made one of its own would have two.
        EXPECT_EQ(one->ChildCount(), 1u);
        std::vector<std::string> shown;
        for (const MeshRenderer* piece : one->GetAllBelow<MeshRenderer>()) shown.push_back(piece->Name());
        EXPECT_THAT(shown, ElementsAre("m_head", "m_tshirt"));
        const auto* shirt = one->Child("male/m_tshirt")->Get<MeshRenderer>();
        // The tints go by the number of the material, so the second color belongs to material 1.
        EXPECT_EQ(shirt->materials.at(1)->Get<Color>("color"), Color::Hex(0x445566));
        // The copy's mesh has to hang on the copy's bones. Bones of the original would make it
        // follow the wrong person.
        EXPECT_TRUE(shirt->bones.front()->IsBelow(*one));
    }
    // The model itself stays as its file has it.
    EXPECT_NE(Load("world/people/male")
                  ->Instantiate()
                  .Child("m_tshirt")
                  ->Get<MeshRenderer>()
                  ->materials.at(1)
                  ->Get<Color>("color"),
              Color::Hex(0x445566));
}

}  // namespace
