/*
 * Listens for the map's events and acts on them only while the component is on. Focus events go to
 * the MapFocusOnAdventure on the same object, smoothly or at once, and a transition puts a copy of
 * an effect template on the button of the place arrived at.
 */
#include "game/map/landscape/map_cam_view.h"

#include "game/map/landscape/map_focus_on_adventure.h"
#include "game/map/map_model.h"
#include "game/map/places/map_adventures_data.h"
#include "game/ui/input/command_view.h"

namespace game {

using engine::Bind;
using engine::Object;

void MapCamView::Start() {
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(MapEvent::FOCUS, Bind<&MapCamView::CenterOn>(this));
    dispatcher.AddListener(MapEvent::FOCUS_INSTANT, Bind<&MapCamView::ForceCenter>(this));
    dispatcher.AddListener(MapEvent::TRANSITION, Bind<&MapCamView::OnTransition>(this));
}

void MapCamView::Focus(const std::string& adventure, bool instant) {
    auto* focus = Get<MapFocusOnAdventure>();
    // An empty name is passed over before GetButton would have to look it up.
    if (!adventure.empty() && focus && IsOn()) focus->Focus(MapAdventuresData::GetButton(adventure), instant);
}

void MapCamView::OnTransition(const std::shared_ptr<Array<std::string>>& ids) {
    // Of the two names the second gets the effect; a list of another length shows none.
    if (ids->size() == 2 && IsOn()) ShowEffect((*ids)[1]);
}

void MapCamView::ShowEffect(const std::string& adventure) {
    const bool isLesson = adventure.contains("_pronun");
    const auto& original = isLesson ? pronunciationEffectTemplate : effectTemplate;
    if (!original) return;
    Object* anchor = &MapAdventuresData::GetButton(adventure);
    // For a lesson the effect hangs on the CommandView below the button, if there is one, and
    // otherwise on the button itself.
    if (isLesson)
        if (const auto* command = anchor->GetBelow<CommandView>()) anchor = &command->object();
    Object& effect = engine::Instantiate(*original, anchor);
    // Both kinds take their rotation from effectTemplate, but their scale from their own template.
    if (effectTemplate) effect.SetLocalRotation(effectTemplate->LocalRotation());
    effect.SetLocalScale(original->LocalScale());
    effect.SetLocalPosition(isLesson ? pronunciationOffset : engine::Vec3());
    effect.SetActive(true);
}

}  // namespace game
