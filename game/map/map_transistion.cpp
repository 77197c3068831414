/*
 * Runs a tween between two places of the map, then plays a sound, leaves an effect at the arrival
 * and destroys its own object. `SetPath` starts it; the tween's end, or a missing tween, leads to
 * `OnTweenComplete`.
 */
#include "game/map/map_transistion.h"

#include "engine/scene/object.h"
#include "game/ui/effect_sounds.h"

namespace game {

void MapTransistion::SetPath(engine::Object& start, engine::Object& arrival) {
    end = &arrival;
    if (!tween) return OnTweenComplete();
    tween->from = &start;
    tween->to = &arrival;
    const auto finished = engine::Bind<&MapTransistion::OnTweenComplete>(this);
    // Added once only, or a second `SetPath` would make the ending run twice.
    if (!tween->onFinished.Has(finished)) tween->onFinished.Add(finished);
    tween->ResetToBeginning();
    tween->PlayForward();
}

void MapTransistion::OnTweenComplete() {
    EffectSounds::Instance().Play("unlocked place");
    if (endEffect) {
        engine::Object& effect = engine::Instantiate(*endEffect);
        if (end) {
            // The effect hangs on the arrival, not on this object, which is destroyed below.
            effect.SetParent(end.Get(), true);
            effect.SetPosition(end->Position());
        }
        effect.SetActive(true);
    }
    engine::Destroy(&object());
}

}  // namespace game
