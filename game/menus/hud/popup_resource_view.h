#pragma once

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/widgets/label.h"
#include "engine/widgets/texture_view.h"
#include "game/learning/resources/resource_model.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The count of one resource, which counts up or down when it changes.
class PopupResourceView : public BaseMenuView {
public:
    enum class VisibilityMode {
        ALWAYS_SHOW,
        /// Seen while it counts and for `peekDelay` seconds after.
        PEEK_ON_CHANGE
    };
    friend constexpr auto EnumMembers(VisibilityMode) {
        return std::array{engine::EnumMember{"ALWAYS_SHOW", 0}, engine::EnumMember{"PEEK_ON_CHANGE", 1}};
    }

    engine::Ref<engine::Label> label;
    // Any of these may be missing.
    engine::Ref<engine::TextureView> icon;
    engine::Ref<engine::Animator> animator;
    engine::Ref<engine::AudioSource> audioSource;

    ResourceVO::ResourceType resourceType = ResourceVO::ResourceType::SOFT;
    VisibilityMode visibilityMode = VisibilityMode::ALWAYS_SHOW;
    /// Seconds.
    float maxCountTime = 1;
    float minCountPerSecond = 10;
    float peekDelay = 1;
    /// A change that is older when the view runs again is shown at once.
    float countUpTimout = 1;

    void init() override;
    void onDataLoaded();
    void SetResources(const List<std::shared_ptr<ResourceVO>>& resources);
    void onResourceChanged(const std::shared_ptr<ResourceVO>& resource);
    /// What stands on the label.
    int Count() const { return count; }

    static constexpr auto Fields() {
        using engine::Field;
        using V = PopupResourceView;
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(Field("label", &V::label), Field("icon", &V::icon), Field("animator", &V::animator),
                       Field("audioSource", &V::audioSource), Field("resourceType", &V::resourceType),
                       Field("visibilityMode", &V::visibilityMode), Field("maxCountTime", &V::maxCountTime),
                       Field("minCountPerSecond", &V::minCountPerSecond), Field("peekDelay", &V::peekDelay),
                       Field("countUpTimout", &V::countUpTimout)));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    bool IsMine(const ResourceVO& resource) const;
    void OnCountChanged(const std::string& id);
    int NextCount();
    void ShowCount();

    int count = 0, countStart = 0, countEnd = 0;
    float countTimer = 0, peekTimer = 0;
    /// In game time.
    double lastUpdateTime = 0;
};

}  // namespace game
