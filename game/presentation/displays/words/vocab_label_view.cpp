/*
 * Enters its object in the label model and tells how far the main camera is and whether the thing
 * is hidden from it. Both answers come from Measure, which works at most once a frame, whichever
 * is asked first. The limits come from the adventure's settings, read at the start and again when
 * the model is ready.
 */
#include "game/presentation/displays/words/vocab_label_view.h"

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/words/vocab_label_model.h"

namespace game {

using engine::Bind;

void VocabLabelView::Start() {
    init();
    VocabLabelModel::Instance().AddLabel(object());
    ReadSettings();
    Dispatcher::Instance().AddListener(AdvEvent::MODEL_READY, Bind<&VocabLabelView::OnReady>(this));
}

void VocabLabelView::init() { cam_ = engine::Camera::Main(); }

void VocabLabelView::OnReady() {
    // Once is enough, so the listener goes.
    Dispatcher::Instance().RemoveListener(AdvEvent::MODEL_READY, Bind<&VocabLabelView::OnReady>(this));
    ReadSettings();
}

void VocabLabelView::ReadSettings() {
    const Configs& configs = AdvModel::Instance().configValues;
    maxDistance = configs.vocab_label_max_distance;
    insideObjectsDistance = configs.vocab_label_inside_object_distance;
}

float VocabLabelView::distance() {
    Measure();
    return distance_;
}
bool VocabLabelView::occluded() {
    Measure();
    return occluded_;
}

void VocabLabelView::Measure() {
    const uint64_t frame = engine::Clock::Instance().FrameNumber();
    if (!cam_ || std::exchange(prevFrameCount_, frame) == frame) return;
    const engine::Vec3 from = object().Position(), to = cam_->object().Position();
    distance_ = engine::Distance(from, to);
    // `occluded_` keeps its earlier value here, so callers have to check the distance first.
    if (distance_ > maxDistance) return;
    // A see-through part belongs to this thing when its parent bears the word's id.
    const auto isOwnGone = [&](const SeeThrough* thing) {
        const engine::Object* drawn = thing->object().Parent();
        return thing->IsHidden() && drawn && drawn->Name() == id;
    };
    const engine::Ray sight{to, (from - to).Normalized()};
    // The word would point at what somebody looks for.
    const auto* sought = ScriptItemView::Meant(sight);
    // Something else that is looked for on this line hides the word, even if no collider is in the
    // way.
    occluded_ = (sought && sought->itemID != id) || std::ranges::any_of(SeeThrough::All(), isOwnGone);
    if (occluded_) return;
    // From the camera, as the sides that look away from it aren't seen.
    auto hits = Sight::Along(sight, distance_);
    // The thing's own colliders don't hide it, however far they are from the label's place.
    std::erase_if(hits, [&](const engine::RayHit& hit) {
        const engine::Object* drawn = hit.collider->object().Parent();
        return drawn && drawn->Name() == id;
    });
    // One foreign hit close to the place is let pass: at 5 m, a hit at 4.8 is 0.2 off and hides
    // nothing, one at 4.5 does. Two hits hide it wherever they are.
    occluded_ = hits.size() > 1 || (hits.size() == 1 && distance_ - hits[0].distance > insideObjectsDistance);
}

}  // namespace game
