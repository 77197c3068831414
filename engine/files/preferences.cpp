/*
 * Keeps named strings in two ways: settings in a map that goes to a JSON file, secrets in a map
 * backed by a key ring. Both hook into the frame: one step saves the settings if the change flag
 * is up, the other collects answers that the key ring gave late. Questions to the key ring run on
 * threads of their own but form a chain through `last_`, so they are carried out in the order they
 * were asked.
 */
#include "engine/files/preferences.h"

#include <algorithm>
#include <chrono>

#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/text/number.h"
#include "engine/text/text.h"

namespace engine {

namespace {

constexpr std::chrono::duration<double> kPatience(Secrets::kPatienceSeconds);

// Waiting on a future without a state is undefined, so `valid` comes first; a wait of zero only
// polls.
bool IsThere(const std::shared_future<std::string>& answer) {
    return answer.valid() && answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace

Preferences& Preferences::Instance() { return Single<Preferences>(); }

void Preferences::Begin() {
    FrameSteps::Add(FramePhase::Draw, Bind<&Preferences::Save>(this));
    path_ = Files::Instance().Persistent() + "/preferences.json";
    const std::optional<std::string> text = Files::Read(path_);
    if (!text) return;
    try {
        const Json json = Json::Parse(*text);
        if (!json.IsObject()) throw JsonError("an object is expected");
        for (const auto& [name, value] : json.Members()) values_[name] = value.Text();
    } catch (const JsonError& error) {
        const std::string aside = path_ + ".damaged";
        Log::Error("The preferences can't be read and begin anew; the old file is {}: {}", aside, error.what());
        Files::Remove(aside);
        Files::Move(path_, aside);
    }
}

Preferences::~Preferences() { Save(); }

int Preferences::GetInt(const std::string& name, int otherwise) const {
    const auto found = values_.find(name);
    // A stored text that is no whole number counts as missing: for "abc" the caller gets
    // `otherwise`.
    return found == values_.end() ? otherwise : text::ParseInt(found->second).value_or(otherwise);
}

void Preferences::SetInt(const std::string& name, int value) { SetText(name, text::FromNumber(value)); }

std::string Preferences::GetText(const std::string& name, const std::string& otherwise) const {
    const auto found = values_.find(name);
    return found == values_.end() ? otherwise : found->second;
}

void Preferences::SetText(const std::string& name, const std::string& value) {
    // A new name counts as a change even with an empty value, which the comparison alone would
    // miss.
    const auto [place, isNew] = values_.try_emplace(name);
    if (!isNew && place->second == value) return;
    place->second = value;
    changed_ = true;
}

bool Preferences::Has(const std::string& name) const { return values_.contains(name); }

void Preferences::Remove(const std::string& name) {
    if (values_.erase(name)) changed_ = true;
}

void Preferences::Save() {
    // The flag falls before the write, so a write that fails isn't repeated each frame.
    if (!std::exchange(changed_, false)) return;
    Json json{JsonObject()};
    for (const auto& [name, value] : values_) json.At(name) = Json(value);
    // One value that is no proper text must not cost all the others when they are read again.
    const std::string bytes = text::ToUtf8(text::ToUtf32(json.Dump(2)));
    Guarded("saving the preferences", [&] { Files::Replace(path_, bytes); });
}

Secrets& Secrets::Instance() { return Single<Secrets>(); }

void Secrets::Begin() { FrameSteps::Add(FramePhase::Finished, Bind<&Secrets::TakeLate>(this)); }

Secrets::~Secrets() { SetKeyRing(nullptr); }

void Secrets::SetKeyRing(std::shared_ptr<KeyRing> keyRing) {
    if (keyRing_) {
        // What was set last may be on its way.
        if (last_.valid() && late_.empty()) last_.wait_for(kPatience);
        // This must come before the futures are dropped: the last one of a std::async task blocks
        // until the task ends.
        keyRing_->Cancel();
    }
    late_.clear();
    last_ = {};
    keyRing_ = std::move(keyRing);
}

Secrets::Answer Secrets::Ask(std::function<std::string(KeyRing&)> question) {
    // One that has failed fails the next, too.
    const auto ask = [keyRing = keyRing_, before = last_, question]() mutable {
        if (before.valid()) std::exchange(before, {}).get();
        return question(*keyRing);
    };
    last_ = std::async(std::launch::async, ask).share();
    return last_;
}

std::string Secrets::Take(const Answer& answer) {
    try {
        return answer.get();
    } catch (const std::exception& error) {
        if (keyRing_) Log::Warning("There is no key ring, so secrets are kept for this run only: {}", error.what());
        // Until another key ring is set, `Get`, `Set` and `Remove` now work on `held_` alone, and
        // further failures aren't logged.
        keyRing_ = nullptr;
        return {};
    }
}

void Secrets::TakeLate() {
    // Nobody else looks at the answers to `Set` and `Remove`, so their failures show up here.
    if (IsThere(last_)) Take(std::exchange(last_, {}));
    for (;;) {
        const auto found = std::ranges::find_if(late_, [](const auto& late) { return IsThere(late.second); });
        if (found == late_.end()) return;
        // Copies, since the entry is erased next. The search starts anew each time because a
        // listener may change `late_`.
        const auto [name, answer] = *found;
        late_.erase(found);
        const std::string& secret = held_[name] = Take(answer);
        if (!secret.empty()) onLate(name);
    }
}

std::string Secrets::Get(const std::string& name) {
    // The empty entry stays when the answer is late, so the same name isn't asked for twice.
    const auto [held, isNew] = held_.try_emplace(name);
    if (!isNew || !keyRing_) return held->second;
    const Answer answer = Ask([name](KeyRing& keyRing) { return keyRing.Find(name); });
    // Behind a late question another one would only wait as well, so then the patience isn't spent
    // again.
    if (late_.empty() && answer.wait_for(kPatience) == std::future_status::ready) return held->second = Take(answer);
    if (late_.empty()) Log::Warning("The key ring is locked or slow; what it holds comes later");
    late_.emplace(name, answer);
    return {};
}

void Secrets::Set(const std::string& name, const std::string& secret) {
    if (secret.empty()) return Remove(name);
    // A late answer to an earlier `Get` would overwrite the new secret.
    late_.erase(name);
    std::string& held = held_[name];
    if (std::exchange(held, secret) == secret || !keyRing_) return;
    Ask([name, secret](KeyRing& keyRing) {
        keyRing.Store(name, secret);
        return std::string();
    });
}

void Secrets::Remove(const std::string& name) {
    late_.erase(name);
    // The entry stays, empty, so that `Get` doesn't ask the key ring for it again.
    held_[name].clear();
    if (!keyRing_) return;
    Ask([name](KeyRing& keyRing) {
        keyRing.Erase(name);
        return std::string();
    });
}

}  // namespace engine
