#include "game/devtools/leaks/leak_finder.h"

#include <algorithm>

#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/texture_view.h"
#include "game/core/qrt_log.h"
#include "game/learning/objectives_model.h"
#include "game/learning/quest/quest_model.h"
#include "game/ui/command_view.h"
#include "game/ui/string_view.h"

namespace game {

namespace {

int64_t SizeOfStore(LeakFinder& finder) {
    int64_t size = 0;
    Globals& globals = Globals::Instance();
    for (const std::string& key : globals.List()) {
        const engine::Value value = globals.GetRaw(key);
        const std::string* text = value.If<std::string>();
        size += finder.ReportFieldRecursively(key) + (text ? finder.ReportFieldRecursively(*text) : LeakFinder::PTR);
    }
    return size;
}

int64_t SizeOfLog(LeakFinder& finder) {
    int64_t size = 0;
    for (const LogVO& record : QRTLog::Instance().getLogs())
        size += finder.ReportFieldRecursively(record.message) + finder.ReportFieldRecursively(record.data);
    return size;
}

int64_t SizeOfCourse(LeakFinder& finder) {
    const ObjectivesModel& course = ObjectivesModel::Instance();
    return finder.ReportFieldRecursively(course.activities) + finder.ReportFieldRecursively(course.objectives) +
        finder.ReportFieldRecursively(course.vocab) + finder.ReportFieldRecursively(course.wordMeterWords) +
        finder.ReportFieldRecursively(course.json());
}

int64_t SizeOfQuests(LeakFinder& finder) {
    const QuestModel& quests = QuestModel::Instance();
    return finder.ReportFieldRecursively(quests.Quests) + finder.ReportFieldRecursively(quests.QuestSteps);
}

/// The component as one of these kinds, which tell their fields; any other counts as a reference.
template <class... Kinds>
int64_t SizeAs(LeakFinder& finder, const engine::Component& component) {
    std::optional<int64_t> size;
    ((size || !dynamic_cast<const Kinds*>(&component)
          ? void()
          : void(size = finder.ReportFieldRecursively(dynamic_cast<const Kinds&>(component)))),
     ...);
    return size.value_or(LeakFinder::PTR);
}

}  // namespace

LeakFinder::Sizes LeakFinder::FindStaticFieldSizes() {
    return {{"Globals", SizeOfStore(*this)},
            {"QRTLog", SizeOfLog(*this)},
            {"ObjectivesModel", SizeOfCourse(*this)},
            {"QuestModel", SizeOfQuests(*this)}};
}

LeakFinder::Sizes LeakFinder::FindComponentFieldSizes() {
    using namespace engine;
    Sizes sizes;
    for (const Component* component : World::Instance().FindAll<Component>())
        sizes[component->Type().name] +=
            SizeAs<Label, Sprite, TextureView, Widget, Button, InputField, StringView, CommandView>(*this, *component);
    return sizes;
}

void LeakFinder::FindLeaks() {
    LeakFinder finder;
    const Sizes statics = finder.FindStaticFieldSizes();
    const Sizes components = finder.FindComponentFieldSizes();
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
