/*
 * Deals the activities of a skill level out to the children of its object, in order, and keeps a
 * table from activity to button. A change of the skill level looks up the list and runs
 * `UpdateData`, which rebuilds the table. The table is shared by all instances, and `GetButton`
 * and `SetButton` work on it directly.
 */
#include "game/map/places/map_adventures_data.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/core/store/globals.h"
#include "game/learning/prefs.h"
#include "game/map/places/adventure_button_view.h"
#include "game/ui/util.h"

namespace game {

using engine::Object;

namespace {

struct Buttons {
    Dictionary<std::string, engine::Ref<Object>> byId;
    // The first button for an id stays; later ones are ignored.
    void Add(const std::string& id, Object& button) {
        if (!byId.Has(id)) byId[id] = &button;
    }
};

// Searches the whole tree under a button, but an inactive object hides everything below it from
// the search.
void AddLessons(Buttons& buttons, const std::string& id, Object& object) {
    if (!object.IsActive()) return;
    if (object.Name() == "Pronunciation") buttons.Add(id + "_pronun", object);
    for (Object* child : object.Children()) AddLessons(buttons, id, *child);
}

}  // namespace

// An unknown id, or a button that is gone, yields a new nameless object, so the caller always has
// something to refer to.
Object& MapAdventuresData::GetButton(const std::string& id) {
    const auto* known = engine::Single<Buttons>().byId.Find(id);
    return known && *known ? **known : Object::New("");
}

void MapAdventuresData::SetButton(const std::string& id, Object& button) {
    Buttons& buttons = engine::Single<Buttons>();
    // `Add` doesn't overwrite, so the old entries have to go first, the lesson's too.
    buttons.byId.Remove(id);
    buttons.byId.Remove(id + "_pronun");
    buttons.Add(id, button);
    AddLessons(buttons, id, button);
}

void MapAdventuresData::Start() {
    Globals::Instance().AddListener(Prefs::skillLevel, engine::Bind<&MapAdventuresData::OnSkillLevel>(this));
}

void MapAdventuresData::OnSkillLevel(const std::string& level) { UpdateData(*ActivitiesOf(level)); }

std::shared_ptr<List<std::string>> MapAdventuresData::ActivitiesOf(const std::string& skillLevel) {
    Globals& globals = Globals::Instance();
    // A level's whole list of objectives, such as "friends,work", is the id of a row that has the activities of all.
    const auto objectives = globals.Get<std::string>("sheet.skill_level." + skillLevel + ".objectives");
    return globals.Get<List<std::string>>("sheet.objectives." + objectives + ".@activities");
}

void MapAdventuresData::UpdateData(const List<std::string>& activities) {
    Buttons& buttons = engine::Single<Buttons>();
    buttons.byId.clear();
    const auto children = object().Children();
    // Stops at the shorter of the two lists. With five activities and three children, places 0 to
    // 2 are filled and the last loop warns of activities 3 and 4; with two activities, child 2 is
    // emptied instead.
    for (size_t i = 0; i < std::min(activities.size(), children.size()); ++i) {
        const std::string& id = activities[i];
        Util::SetDataProviderParent(*children[i],
                                    Dictionary<std::string, std::string>{{"sheet", "sheet.activities." + id},
                                                                         {"state", "state.activities." + id},
                                                                         {"progress", "progress.activities." + id}});
        if (auto* view = children[i]->Get<AdventureButtonView>()) view->SetAdventure(id);
        buttons.Add(id, *children[i]);
        AddLessons(buttons, id, *children[i]);
    }
    // They may show the places of the skill level before.
    for (size_t i = activities.size(); i < children.size(); ++i)
        if (auto* view = children[i]->Get<AdventureButtonView>()) view->SetAdventure("");
    for (size_t i = children.size(); i < activities.size(); ++i)
        engine::Log::Warning("{} has no room for {}: it has {} places for {} activities", Name(), activities[i],
                             children.size(), activities.size());
}

}  // namespace game
