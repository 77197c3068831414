#include "game/devtools/leaks/leak_finder.h"

#include <algorithm>

#include "engine/scene/measured_types.h"
#include "engine/scene/world.h"
#include "game/core/console/qrt_log.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/quest/quest_model.h"

namespace game {

using engine::HeldSize;

namespace {

int64_t SizeOfStore(HeldSize& held) {
    int64_t size = 0;
    Globals& globals = Globals::Instance();
    for (const std::string& key : globals.List()) {
        const engine::Value value = globals.GetRaw(key);
        const std::string* text = value.If<std::string>();
        size += held.Of(key) + (text ? held.Of(*text) : HeldSize::kReference);
    }
    return size;
}

int64_t SizeOfLog(HeldSize& held) {
    int64_t size = 0;
    for (const LogVO& record : QRTLog::Instance().getLogs())
        size += held.Of(record.message) + held.Of(record.data);
    return size;
}

int64_t SizeOfCourse(HeldSize& held) {
    const ObjectivesModel& course = ObjectivesModel::Instance();
    return held.Of(course.activities) + held.Of(course.objectives) + held.Of(course.vocab) +
        held.Of(course.wordMeterWords) + held.Of(course.json());
}

int64_t SizeOfQuests(HeldSize& held) {
    const QuestModel& quests = QuestModel::Instance();
    return held.Of(quests.Quests) + held.Of(quests.QuestSteps);
}

}  // namespace

LeakFinder::Sizes LeakFinder::FindStaticFieldSizes(HeldSize& held) {
    return {{"Globals", SizeOfStore(held)},
            {"QRTLog", SizeOfLog(held)},
            {"ObjectivesModel", SizeOfCourse(held)},
            {"QuestModel", SizeOfQuests(held)}};
}

LeakFinder::Sizes LeakFinder::FindComponentFieldSizes(HeldSize& held) {
    Sizes sizes;
    for (const engine::Component* component : engine::World::Instance().FindAll<engine::Component>())
        sizes[component->Type().name] += engine::MeasuredTypes::SizeOf(*component, held);
    return sizes;
}

void LeakFinder::FindLeaks() {
    HeldSize held;
    const Sizes statics = FindStaticFieldSizes(held);
    const Sizes components = FindComponentFieldSizes(held);
    engine::Log::Info("{}", GetTop(statics, 20));
    engine::Log::Info("{}", GetTop(components, 20));
}

std::string LeakFinder::GetTop(const Sizes& sizes, int count) {
    std::vector<std::pair<int64_t, std::string_view>> sorted;
    for (const auto& [type, size] : sizes) sorted.emplace_back(size, type);
    std::ranges::sort(sorted, std::greater());
    std::string text;
    for (const auto& [size, type] : sorted | std::views::take(count)) text += engine::Format("{}\t{}\n", type, size);
    return text;
}

}  // namespace game
