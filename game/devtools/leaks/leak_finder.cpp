#include "game/devtools/leaks/leak_finder.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/scene/measured_types.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/content/bundles/texture_pool_service.h"
#include "game/core/console/qrt_log.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/collections.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/resources/resource_model.h"
#include "game/map/map_model.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/widget_service.h"

namespace game {

using engine::HeldSize;

namespace {

/// What a value holds by reference, if it is of one of these kinds.
template <class... Kinds>
int64_t SizeOfObject(const engine::Value& value, HeldSize& held) {
    int64_t size = HeldSize::kReference;
    const auto measure = [&](const auto& object) {
        if (object) size = held.Of(object);
        return object != nullptr;
    };
    (void)(measure(value.Object<Kinds>()) || ...);
    return size;
}

/// With the lists and maps that the game puts into the store.
int64_t SizeOfValue(const engine::Value& value, HeldSize& held) {
    using std::string;
    if (const string* text = value.If<string>()) return held.Of(*text);
    return SizeOfObject<List<string>, List<engine::Json>, Set<string>, Dictionary<string, int>,
                        Dictionary<string, string>, Dictionary<string, List<string>>, Dictionary<string, Set<string>>,
                        Array<string>, Array<float>, Array<int>>(value, held);
}

int64_t SizeOfStore(HeldSize& held) {
    int64_t size = 0;
    Globals& globals = Globals::Instance();
    for (const std::string& key : globals.List()) size += held.Of(key) + SizeOfValue(globals.GetRaw(key), held);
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

int64_t SizeOfResources(HeldSize& held) {
    const ResourceModel& model = ResourceModel::Instance();
    return held.Of(model.resources) + held.Of(model.progressions) + held.Of(model.purchasables);
}

int64_t SizeOfAdventure(HeldSize& held) {
    // Asked before the first adventure, it would come to be.
    if (!engine::Instances::Exists<AdvModel>()) return HeldSize::kReference;
    const AdvModel& model = AdvModel::Instance();
    return held.Of(model.configs) + held.Of(model.labels) + held.Of(model.labelValues) + held.Of(model.screens) +
        held.Of(model.actors) + held.Of(model.goals) + held.Of(model.scriptElements) + held.Of(model.scriptContent) +
        held.Of(model.scriptItems) + held.Of(model.ambientAnimations);
}

/// Of what its fields name.
template <class Model>
int64_t SizeOfModel(HeldSize& held) {
    return engine::Instances::Exists<Model>() ? held.Of(Model::Instance()) : HeldSize::kReference;
}

}  // namespace

LeakFinder::Sizes LeakFinder::FindStaticFieldSizes(HeldSize& held) {
    return {{"Globals", SizeOfStore(held)},
            {"QRTLog", SizeOfLog(held)},
            {"ObjectivesModel", SizeOfCourse(held)},
            {"QuestModel", SizeOfQuests(held)},
            {"ResourceModel", SizeOfResources(held)},
            {"PersistenceModel", held.Of(PersistenceModel::main()._scalars)},
            {"AdvModel", SizeOfAdventure(held)},
            {"MapModel", SizeOfModel<MapModel>(held)},
            {"TexturePoolService", SizeOfModel<TexturePoolService>(held)},
            {"TutorialService", held.Of(TutorialService::Instance().highlights())},
            {"WidgetService", SizeOfModel<WidgetService>(held)}};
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
