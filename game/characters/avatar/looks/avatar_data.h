#pragma once

#include "engine/assets/resources.h"
#include "engine/core/task.h"
#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Builds dressed people from the bundle "avatars": its bodies, the looks that say what a person wears, and the textures
/// that the looks name.
///
/// Whoever needs people opens the library, builds as many as it likes and closes it again; one at a time. The people
/// stay as they are afterwards.
class AvatarData {
public:
    /// For who must not hold up a frame: reads what the bodies are made of on workers. Keep what it gives until the
    /// library is open.
    static engine::Task<engine::Resources::Kept> ReadBodiesAhead();
    /// Done at once when the bundle is on the device; fails when it can't be opened.
    static engine::Task<> StartLoadingAvatarsAsync();
    /// A new person below no parent, dressed by the look of this name. Without such a look, which is logged, the person
    /// is there undressed. Throws `AppearanceError` for a look that is malformed from some row on; the person that it
    /// got to is gone then.
    static engine::Object& CreateAvatar(const std::string& lookName);
    static void EndLoadingAvatars();

    /// The text of a look; none when there is none of this name or the library is closed, which is logged.
    static std::optional<std::string> Appearance(const std::string& lookName);
    /// The same text, asked for the sake of its rows for bones.
    static std::optional<std::string> Bones(const std::string& lookName);
    /// A copy of a body, below no parent; none for a name that isn't there, which is logged.
    static engine::Object* Model(const std::string& modelName);

    /// The steps of `CreateAvatar`, but for the collider: a copy of the template with a copy of each body, dressed.
    static engine::Object& SetupCharacter(const engine::Template& actor, const std::string& lookName);
    static engine::Object& SetupCharacterCSV(const engine::Template& actor, const std::string& look);

    /// Puts the bodies of the open bundle into the scene, to copy them from.
    static void SetAvatars();
    /// Off for all that is drawn below the object, hidden parts included.
    static void TurnOffShadows(engine::Object& object);
    /// Gives each mesh with a skeleton below the object what keeps its colours, and the object what shapes its face.
    static void AddMeshAppearanceSetters(engine::Object& root);

    /// The open library's bodies by name, in the bundle's order; empty while it is closed.
    static const Dictionary<std::string, engine::Ref<engine::Object>>& models();
};

}  // namespace game
