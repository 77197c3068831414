/*
 * Puts records made in code into the model and starts the builders that fill them. The ID methods
 * go through Begin, which creates a record, names it and stores it; store then hands all records
 * of that type to a Mirror overload. Builder and model share the record, so what is filled in
 * after ID shows in the model too.
 */
#include "game/adventure/records/record_registry.h"

#include "game/adventure/records/test_builders.h"

namespace game {

void RecordRegistry::Mirror(const List<std::shared_ptr<ConfigDataVO>>& records) {
    AdvModel::Instance().configs = records;
}
void RecordRegistry::Mirror(const List<std::shared_ptr<ActorVO>>& records) { AdvModel::Instance().actors = records; }
void RecordRegistry::Mirror(const List<std::shared_ptr<GoalVO>>& records) { AdvModel::Instance().goals = records; }
void RecordRegistry::Mirror(const List<std::shared_ptr<ScriptElementVO>>& records) {
    AdvModel::Instance().scriptElements = records;
}
void RecordRegistry::Mirror(const List<std::shared_ptr<AmbientAnimationVO>>& records) {
    AdvModel::Instance().ambientAnimations = records;
}
// The model keeps lines by id, so there is room for only one of each. The dictionary is built
// aside and moved in at the end: after a throw the model still has its former lines.
void RecordRegistry::Mirror(const List<std::shared_ptr<ScriptContentVO>>& records) {
    Dictionary<std::string, std::shared_ptr<ScriptContentVO>> lines;
    for (const auto& line : records) {
        if (lines.Has(line->id()))
            throw std::invalid_argument(engine::Format("Two lines have the id {}", line->id()));
        lines[line->id()] = line;
    }
    AdvModel::Instance().scriptContent = std::move(lines);
}

namespace {

template <class Builder, class Record>
Builder Begin(std::string id) {
    Builder builder{{std::make_shared<Record>()}};
    // Must come before store, as the Mirror for lines reads the id.
    builder.record->SetId(std::move(id));
    RecordRegistry::Instance().store(builder.record);
    return builder;
}

}  // namespace

// A second call with the same id isn't refused; it makes another actor.
ITestActorVO ActorVO::ID(std::string id) { return Begin<ITestActorVO, ActorVO>(std::move(id)); }
ITestAmbientAnimationVO AmbientAnimationVO::ID(std::string id) {
    return Begin<ITestAmbientAnimationVO, AmbientAnimationVO>(std::move(id));
}
ITestConfigDataVO ConfigDataVO::ID(std::string id) { return Begin<ITestConfigDataVO, ConfigDataVO>(std::move(id)); }
ITestGoalVO GoalVO::ID(std::string id) { return Begin<ITestGoalVO, GoalVO>(std::move(id)); }
ITestScriptContentVO ScriptContentVO::ID(std::string id) {
    return Begin<ITestScriptContentVO, ScriptContentVO>(std::move(id));
}

}  // namespace game
