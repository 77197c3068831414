#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// On the camera of a map in three dimensions, beside a `MapFocusOnAdventure`: brings it to the place that the map's
/// model asks for, and celebrates an arrival there.
class MapCamView : public engine::Component {
public:
    void CenterOn(const std::string& adventure) { Focus(adventure, false); }
    void ForceCenter(const std::string& adventure) { Focus(adventure, true); }
    void ShowEffect(const std::string& adventure);

    engine::Ref<engine::Object> effectTemplate;
    engine::Ref<engine::Object> pronunciationEffectTemplate;
    engine::Vec3 pronunciationOffset;

    static constexpr auto Fields() {
        return ListFields(engine::Field("effectTemplate", &MapCamView::effectTemplate),
                          engine::Field("pronunciationEffectTemplate", &MapCamView::pronunciationEffectTemplate),
                          engine::Field("pronunciationOffset", &MapCamView::pronunciationOffset));
    }

protected:
    void Start() override;

private:
    void Focus(const std::string& adventure, bool instant);
    void OnTransition(const std::shared_ptr<Array<std::string>>& ids);
};

}  // namespace game
