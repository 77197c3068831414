/*
 * Keeps a target key in step with a source key by storing a computed value in the target, not a
 * copy. A change of the source reaches Listener, which notifies the target, and reading the target
 * runs Provider. SelfChangeListener hears the target as well and ends the redirect once another
 * value has taken Provider's place.
 */
#include "game/core/store/redirect.h"

#include "engine/core/format.h"
#include "game/core/store/secret_keys.h"

namespace game {

using engine::Bind;

std::shared_ptr<Redirect> Redirect::Create(std::string from, std::string to) {
    const std::shared_ptr<Redirect> redirect(new Redirect(std::move(from), std::move(to)));
    Globals& globals = Globals::Instance();
    globals.Set(redirect->keyTo_, Bind<&Redirect::Provider>(redirect), false);
    globals.AddListener(redirect->keyTo_, Bind<&Redirect::SelfChangeListener>(redirect), false);
    globals.AddListener(redirect->keyFrom_, Bind<&Redirect::Listener>(redirect), false);
    return redirect;
}

bool Redirect::Follow(std::string_view from) {
    if (hasEnded_) return false;
    Globals& globals = Globals::Instance();
    const auto listener = Bind<&Redirect::Listener>(shared_from_this());
    // Must come before keyFrom_ changes, as the listener is registered under the old key.
    globals.RemoveListener(keyFrom_, listener);
    keyFrom_ = from;
    globals.AddListener(keyFrom_, listener, false);
    // This tells too whether the target is still its own.
    globals.Notify(keyTo_);
    return !hasEnded_;
}

engine::Value Redirect::Provider() {
    // If A mirrors B and B mirrors A, reading A enters its Provider again before the first read is
    // done.
    if (inListener_) {
        inListener_ = false;
        throw StackOverflowError(
            engine::Format("There is an infinite redirect loop including from: {} to: {}", keyFrom_, keyTo_));
    }
    struct Reading {
        explicit Reading(bool& flag) : flag(flag) { flag = true; }
        ~Reading() { flag = false; }
        bool& flag;
    } const reading(inListener_);
    // Content and whoever types a command choose the source, and the target is shown.
    return IsSecretKey(keyFrom_) ? engine::Value() : Globals::Instance().Get(keyFrom_);
}

void Redirect::Listener() { Globals::Instance().Notify(keyTo_); }

void Redirect::SelfChangeListener() {
    Globals& globals = Globals::Instance();
    // Holds the object until the end, even if the removed listeners were its last owners.
    const auto self = shared_from_this();
    // Changes of the source arrive here too, so the stored provider is compared, not the value it
    // computes.
    const auto held = globals.GetRaw(keyTo_).Object<Globals::CompositeVariable>();
    if (held && *held == Bind<&Redirect::Provider>(self)) return;
    hasEnded_ = true;
    globals.RemoveListener(keyFrom_, Bind<&Redirect::Listener>(self));
    globals.RemoveListener(keyTo_, Bind<&Redirect::SelfChangeListener>(self));
}

}  // namespace game
