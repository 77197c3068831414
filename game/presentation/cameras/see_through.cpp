/*
 * Fades a drawn thing out and in while its shadow stays. Hide sets the goal and moves the object
 * to another layer at once; Frame then brings the opacity nearer to that goal. What is drawn
 * belongs to the parent object, and a see-through copy of it, the veil, takes its place on the
 * way.
 */
#include "game/presentation/cameras/see_through.h"

#include "engine/core/clock.h"
#include "game/presentation/cameras/sight.h"

namespace game {

using engine::Material;
using engine::MeshRenderer;

namespace {
/// Seconds.
constexpr float kFadeTime = 0.3f;

std::vector<SeeThrough*>& On() {
    static std::vector<SeeThrough*> things;
    return things;
}
}  // namespace

void SeeThrough::Enabled() { On().push_back(this); }
void SeeThrough::Disabled() { std::erase(On(), this); }
const std::vector<SeeThrough*>& SeeThrough::All() { return On(); }

// An obstacle belongs to a thing if it is that thing's own object or its solid. Those that are
// disabled aren't found.
SeeThrough* SeeThrough::Of(const engine::Object& obstacle) {
    const auto found = std::ranges::find_if(On(), [&](const SeeThrough* thing) {
        return &thing->object() == &obstacle || thing->solid.Get() == &obstacle;
    });
    return found == On().end() ? nullptr : *found;
}

void SeeThrough::Hide(bool hidden, bool atOnce) {
    isHidden_ = hidden;
    object().SetLayer(hidden ? engine::Layers::kIgnoreRaycast : Sight::CameraStopLayer());
    if (atOnce) Fade(1);
}

void SeeThrough::Frame() { Fade(engine::Clock::Instance().Frame() / kFadeTime); }

void SeeThrough::Fade(float step) {
    const float wanted = isHidden_ ? 0 : 1;
    auto* drawn = object().Parent() ? object().Parent()->Get<MeshRenderer>() : nullptr;
    // The clamp below ends on the goal itself, so this exact comparison holds once the fade is
    // over.
    if (alpha_ == wanted || !drawn) return;
    if (!veil_) MakeVeil(*drawn);
    // Goes no farther than one step: from 1 towards 0 with a step of 0.1 it gives 0.9. A step of 1
    // gets there at once.
    alpha_ = std::clamp(wanted, alpha_ - step, alpha_ + step);
    drawn->isOnlyShadow = alpha_ < 1;
    veil_->SetEnabled(alpha_ > 0 && alpha_ < 1);
    for (const auto& material : veil_->materials) {
        const std::string& color = material->GetSurface().color;
        material->Set(color, material->Get<engine::Color>(color).WithAlpha(alpha_));
    }
}

void SeeThrough::MakeVeil(const MeshRenderer& drawn) {
    engine::Object& veil = engine::Object::New("Veil", &object());
    veil.SetLayer(drawn.object().Layer());
    veil_ = veil.Add<MeshRenderer>();
    veil_->mesh = drawn.mesh;
    veil_->castsShadow = false;
    veil_->receivesShadow = drawn.receivesShadow;
    for (const auto& material : drawn.materials) {
        // A copy of its own, since Fade changes the color's alpha and the drawn thing's material
        // must keep its own.
        const auto faded = std::make_shared<Material>(*material);
        faded->queue = Material::kTransparent;
        veil_->materials.push_back(faded);
    }
}

}  // namespace game
