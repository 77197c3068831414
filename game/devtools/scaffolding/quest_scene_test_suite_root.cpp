/*
 * Starts the quest model in Created, then fills it in Start: quests and their steps go in first,
 * the data is resolved, and only then are quests granted.
 */
#include "game/devtools/scaffolding/quest_scene_test_suite_root.h"

#include "game/adventure/quest/quest_model.h"

namespace game {

namespace {

constexpr int kSteps = 17;

std::shared_ptr<QuestStepVO> SampleQuestStep(const std::string& name, const std::string& questId) {
    const auto step = std::make_shared<QuestStepVO>(name);
    step->descriptionStr = engine::Format("Sample Description for {}.", name);
    step->questId = questId;
    return step;
}

std::shared_ptr<QuestVO> SampleQuest(const std::string& name) {
    const auto quest = std::make_shared<QuestVO>(name);
    quest->title = name;
    quest->iconURL = "https://www.example.com/icons/marker.png";
    quest->description =
        engine::Format("Sample Description for {}of the quest created by the quest quest test suite. Good Luck!", name);
    // The steps go into the model's common list, not into the quest. All four quests use the names
    // "sample step 0" to "sample step 16", so only `questId`, which is the quest's name, tells the
    // 68 steps apart.
    for (int i = 0; i < kSteps; ++i)
        QuestModel::Instance().QuestSteps.push_back(SampleQuestStep(engine::Format("sample step {}", i), name));
    return quest;
}

}  // namespace

void QuestSceneTestSuiteRoot::Created() { QuestModel::Instance().Start(); }

void QuestSceneTestSuiteRoot::Start() {
    QuestModel& quests = QuestModel::Instance();
    for (const char* name : {"Sample Quest One", "Sample Quest Two", "Sample Quest Three", "Sample Quest Four"})
        quests.AddQuestVO(SampleQuest(name));
    // Comes after the last quest is added and before the first is granted.
    quests.ResolveAllData();
    // The fourth stays ungranted.
    for (const char* name : {"Sample Quest One", "Sample Quest Two", "Sample Quest Three"}) quests.grantQuest(name);
    quests.SetQuestStatusVisible(false);
    quests.SetQuestIconVisible(true);
}

}  // namespace game
