#pragma once

#include <array>

#include "engine/render/texture.h"
#include "game/adventure/records/cam_type.h"
#include "game/adventure/records/script_item_vo.h"
#include "game/adventure/records/actor_vo.h"

namespace game {

/// A line as it is shown and voiced.
struct SubtitleVO {
    std::string text;
    /// Of the recording; empty for none.
    std::string url;
    std::shared_ptr<ActorVO> faceAnimActor;
    std::string faceAnimURL;
    /// In the player's language; empty for none.
    std::string translation = {};
};

enum class LoadResource { LEVEL_FIRST, LEVEL_ADD, SKYBOX, AVATAR, AVATAR_LOCAL, AUDIO };
constexpr auto EnumMembers(LoadResource) {
    using engine::EnumMember;
    return std::array{EnumMember{"LEVEL_FIRST", 0}, EnumMember{"LEVEL_ADD", 1},    EnumMember{"SKYBOX", 2},
                      EnumMember{"AVATAR", 3},      EnumMember{"AVATAR_LOCAL", 4}, EnumMember{"AUDIO", 5}};
}

/// Something that an adventure loads before it begins.
struct LoadVO {
    std::string url;
    LoadResource resource = LoadResource::LEVEL_FIRST;
    std::string loadingProgressKey;
};

/// The pictures of a sky.
struct SkyboxVO {
    enum Face { POSZ, NEGZ, POSX, NEGX, POSY, NEGY };
    std::array<std::shared_ptr<engine::Texture>, 6> faces;

    const std::shared_ptr<engine::Texture>& GetFace(Face face) const { return faces[size_t(face)]; }
    void SetFace(Face face, std::shared_ptr<engine::Texture> texture) { faces[size_t(face)] = std::move(texture); }
    bool Ready() const { return std::ranges::all_of(faces, [](const auto& face) { return face != nullptr; }); }
};

struct ChangeScriptElementParams {
    int val = 0;
    /// Moves to `val`, else by it.
    bool absolute = false;
};

struct FocusParams {
    std::shared_ptr<ActorVO> actor;
    std::shared_ptr<ScriptItemVO> item;
    CamType camType = CamType::DEFAULT;
};

/// Who follows, or faces, whom.
struct FollowParams {
    std::shared_ptr<ActorVO> actor;
    std::shared_ptr<ActorVO> actorFollowTarget;
};

struct NavigateParams {
    std::string actorID;
    engine::Vec3 position = {};
    engine::Quat direction = {};
    bool ignoreDirection = false;
    /// In percent.
    float progress = 0;
    std::string destinationLocationLabel = {};
};

struct TeleportParams {
    engine::Ref<engine::Object> sceneObject;
    engine::Vec3 position;
    engine::Quat direction;
};

}  // namespace game
