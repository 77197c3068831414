/*
 * Gives tests a small set of avatar files and dresses people from it. The constructor points the
 * built-in files at a temporary folder and gathers two bodies and a texture in memory, where
 * AddLook puts further looks beside them. Nothing reaches the bundle before Open writes it and
 * loads the avatars, so whatever a test needs has to be added earlier. Dress goes through all of
 * it in one call and returns the finished avatar.
 */
#pragma once

#include "engine/models/space_types.h"
#include "engine/render/mesh.h"
#include "engine/render/render_types.h"
#include "game/characters/avatar/looks/avatar_data.h"
#include "tests/support/bundle_files.h"
#include "tests/support/game_test.h"
#include "tests/support/picture_files.h"

/// A person of few pieces in place of the course's: two bodies, "female" with a shirt of two parts and a cap below a
/// bone, "male" with a coat; and one texture, "cloth".
class SmallPeopleTest : public GameTest {
public:
    SmallPeopleTest() {
        engine::RegisterRenderTypes();
        engine::RegisterSpaceTypes();
        using engine::Files;
        Files::Instance().SetBuiltIn(shipped.Path());
        Files::Write(shipped / "characters/Actor.json", R"({"name": "Actor", "children": [{"name": "lamp"}]})");
        files = {
            {"assets/avatars/female.json", R"({"name": "female", "children": [
                {"name": "shirt", "components": [{"type": "MeshRenderer", "materials": [{}, {}], "bones": ["."]}]},
                {"name": "bone", "children": [
                    {"name": "cap", "components": [{"type": "MeshRenderer", "materials": [{}], "bones": ["."]}]}]}]})"},
            {"assets/avatars/male.json", R"({"name": "Male", "components": [{"type": "BoxCollider"}], "children": [
                {"name": "coat", "components": [{"type": "MeshRenderer", "materials": [{}], "bones": ["."]}]}]})"},
            {"assets/g/bd/textures/cloth.png", PngOf(1, 1, {255, 255, 255, 255})},
        };
    }

    void AddLook(const std::string& name, const std::string& text) {
        files.emplace_back("assets/g/bd/looks/" + name + ".txt", text);
    }
    // Packs the files as they are at this moment; a look added afterwards isn't in the bundle.
    void Open() {
        WriteBundle(shipped / "bundles/avatars.bundle", files);
        game::AvatarData::StartLoadingAvatarsAsync().Get();
    }
    /// Dressed by rows below the usual two lines.
    engine::Object& Dress(const std::string& rows, const std::string& body = "female") {
        // The second line holds the body below "mesh", then "int" below "index" and "color" below
        // the three colour columns. The look has the same name in each call, so a second call in
        // one test would pack two files under one path.
        AddLook("look", std::string(kColumns) + body + ",,int,color,,color,,color\n" + rows);
        Open();
        return game::AvatarData::CreateAvatar("look");
    }
    // The piece must have a MeshRenderer, as the result of Get is used without a check; part
    // counts its materials from 0.
    static const engine::Material& MaterialOf(const engine::Object& piece, size_t part = 0) {
        return *piece.Get<engine::MeshRenderer>()->materials.at(part);
    }

    static constexpr const char* kColumns = "mesh,type,index,default_color,texture,tint,spec_texture,spec_color\n";
    TemporaryFolder shipped;
    std::vector<std::pair<std::string, std::string>> files;
};
