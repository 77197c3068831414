#include "engine/files/preferences.h"

#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/text/number.h"
#include "engine/text/text.h"

namespace engine {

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
    return found == values_.end() ? otherwise : text::ParseInt(found->second).value_or(otherwise);
}

void Preferences::SetInt(const std::string& name, int value) { SetText(name, text::FromNumber(value)); }

std::string Preferences::GetText(const std::string& name, const std::string& otherwise) const {
    const auto found = values_.find(name);
    return found == values_.end() ? otherwise : found->second;
}

void Preferences::SetText(const std::string& name, const std::string& value) {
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
    if (!std::exchange(changed_, false)) return;
    Json json{JsonObject()};
    for (const auto& [name, value] : values_) json.At(name) = Json(value);
    // One value that is no proper text must not cost all the others when they are read again.
    const std::string bytes = text::ToUtf8(text::ToUtf32(json.Dump(2)));
    Guarded("saving the preferences", [&] { Files::Replace(path_, bytes); });
}

Secrets& Secrets::Instance() { return Single<Secrets>(); }

Secrets::~Secrets() { SetKeyRing(nullptr); }

void Secrets::SetKeyRing(std::shared_ptr<KeyRing> keyRing) {
    if (keyRing_) keyRing_->Cancel();
    keyRing_ = std::move(keyRing);
}

std::optional<std::string> Secrets::Ask(std::function<std::string(KeyRing&)> question) {
    if (!keyRing_) return std::nullopt;
    std::string problem;
    try {
        underWay_ = std::async(std::launch::async, [keyRing = keyRing_, question] { return question(*keyRing); });
        if (underWay_.wait_for(std::chrono::duration<double>(kPatienceSeconds)) == std::future_status::ready)
            return underWay_.get();
        problem = "no answer";
    } catch (const std::exception& error) {
        problem = error.what();
    }
    Log::Warning("There is no key ring, so secrets are kept for this run only: {}", problem);
    SetKeyRing(nullptr);
    return std::nullopt;
}

std::string Secrets::Get(const std::string& name) {
    const auto held = held_.find(name);
    if (held != held_.end()) return held->second;
    return held_[name] = Ask([name](KeyRing& keyRing) { return keyRing.Find(name); }).value_or("");
}

void Secrets::Set(const std::string& name, const std::string& secret) {
    if (secret.empty()) return Remove(name);
    std::string& held = held_[name];
    if (held == secret) return;
    held = secret;
    Ask([name, secret](KeyRing& keyRing) {
        keyRing.Store(name, secret);
        return std::string();
    });
}

void Secrets::Remove(const std::string& name) {
    held_[name].clear();
    Ask([name](KeyRing& keyRing) {
        keyRing.Erase(name);
        return std::string();
    });
}

}  // namespace engine
