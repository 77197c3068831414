#pragma once

#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/scene/object.h"
#include "game/core/console/shell_command.h"

namespace game::pronunciation {

/// The module "Pronunciation": a lesson in which the player says what others said before. Start here.
///
/// Who launches it sets "runtime.pronunciation.activity" and "runtime.pronunciation.sheet" first. `AssetLoader` brings
/// the content, `StateMachine` leads through the lesson and `ContentStateMachine` through each line, `Recorder`
/// listens, and the screen follows their keys.
class Pronunciation {
public:
    static constexpr const char* kModule = "Pronunciation";

    static Pronunciation& Instance() { return engine::Single<Pronunciation>(); }

    void Start(engine::Object& root);
    /// At any moment. Nothing of the lesson stays behind.
    void Quit();
    /// As if the last line had been said.
    void Victory();
    /// For the dashboard. Each line is in it once.
    engine::Json GatherPronunciationStats(bool completed);

    engine::Object* context() const { return context_.Get(); }

private:
    void ReportExit();

    engine::Ref<engine::Object> context_;
};

/// Leaves the lesson. No table of commands holds it.
class PronunciationQuitCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// At the root of the scene "Pronunciation": starts the module.
class PronunciationRoot : public engine::Component {
protected:
    void Created() override;
};

}  // namespace game::pronunciation
