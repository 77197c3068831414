#pragma once

#include "engine/assets/bundle.h"
#include "engine/core/instances.h"
#include "engine/render/texture.h"
#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct BackgroundSceneEvent {
    static constexpr std::string_view MODEL_BACKGOUND_COLOR_VISIBILITY_CHANGED =
        "MODEL_BACKGOUND_COLOR_VISIBILITY_CHANGED";
    static constexpr std::string_view MODEL_BACKGOUND_IMAGE_VISIBILITY_CHANGED =
        "MODEL_BACKGOUND_IMAGE_VISIBILITY_CHANGED";
    static constexpr std::string_view MODEL_BACKGOUND_IMAGE_CHANGED = "MODEL_BACKGOUND_IMAGE_CHANGED";
    static constexpr std::string_view MODEL_BACKGOUND_SCENE_CHANGED = "MODEL_BACKGOUND_SCENE_CHANGED";
    static constexpr std::string_view MODEL_BACKGROUND_READY = "MODEL_BACKGROUND_READY";
    static constexpr std::string_view MODEL_PATH_CHANGED = "MODEL_PATH_CHANGED";
    static constexpr std::string_view MODEL_EFFECTS_CHANGED = "MODEL_EFFECTS_CHANGED";
    static constexpr std::string_view VIEW_DESTORY_BACKGROUND_OBJECTS = "VIEW_DESTORY_BACKGROUND_OBJECTS";
};

/// The backdrop behind the game: a colour, a picture, or a scene that a camera glides through. Whoever wants a scene
/// names it, gives its rules, and then its bundle.
class BackgroundSceneModel {
public:
    using Path = List<engine::Ref<engine::Object>>;
    /// Objects by their level.
    using Effects = List<List<engine::Ref<engine::Object>>>;

    static constexpr int MAX_EFFECT_LEVEL = 1024;

    static BackgroundSceneModel& Instance() { return engine::Single<BackgroundSceneModel>(); }

    engine::Color backgroundColor{0.25f, 0.25f, 0.75f, 1};
    std::string backgroundImageUrl;
    engine::Color backgroundImageTint;
    /// Width by height; 0 takes the picture's own.
    float backgroundAspect = 0;
    std::string backgroundSceneName;
    std::string backgroundSceneRules;
    bool backgroundSceneLoaded = false;
    /// Along the path: 0 is its first waypoint, 1 its last.
    float camPosition = 0;
    /// The path goes on to its first waypoint.
    bool camLoop = true;

    // These tell of each change.
    bool showBackgroundColor() const { return showBackgroundColor_; }
    void SetShowBackgroundColor(bool show);
    bool showBackgroundImage() const { return showBackgroundImage_; }
    void SetShowBackgroundImage(bool show);
    const std::shared_ptr<engine::Texture>& backgroundImage() const { return backgroundImage_; }
    void SetBackgroundImage(std::shared_ptr<engine::Texture> image);
    const std::shared_ptr<engine::Bundle>& backgroundScene() const { return backgroundScene_; }
    void SetBackgroundScene(std::shared_ptr<engine::Bundle> bundle);
    const Path& path() const { return path_; }
    void SetPath(Path path);
    const Effects& effects() const { return effects_; }
    void SetEffects(Effects effects);

    /// For a backdrop scene that has just been loaded: checks it, and finds its path and effects.
    void SetupScene();
    void FindCameraPath();
    void FindEffects();
    static void CreateBackgroundCamera();

    void UnloadImage();
    /// When there was one, every scene goes with it; only objects that are kept across scenes stay.
    void UnloadScene();

private:
    bool showBackgroundColor_ = true;
    bool showBackgroundImage_ = false;
    std::shared_ptr<engine::Texture> backgroundImage_;
    std::shared_ptr<engine::Bundle> backgroundScene_;
    Path path_;
    Effects effects_;
};

}  // namespace game
