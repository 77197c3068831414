/*
 * Connects a goal with its cast, its next goal and its script elements, and passes completion on
 * to them. ResolveData does the linking and needs the actors, goals and script elements to be in
 * AdvModel already. The goal has no completion flag of its own: isComplete, SetIsComplete and
 * reset work on the elements, so they have nothing to work on until ResolveData has fetched them.
 */
#include "game/adventure/records/goal_vo.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/adventure/adv_model.h"

namespace game {

using engine::Format;
using engine::Log;
using engine::text::Empty;

// Compares the record itself, not its id. The result points into cast, so it is good only until
// ResolveData rebuilds the list.
const GoalVO::CastMember* GoalVO::FindCast(const ActorVO& actor) const {
    const auto found = std::ranges::find(cast, &actor, [](const CastMember& member) { return member.actor.get(); });
    return found == cast.end() ? nullptr : &*found;
}

bool GoalVO::isComplete() const {
    return std::ranges::all_of(scriptElements, [](const auto& element) { return element->isComplete(); });
}
void GoalVO::SetIsComplete(bool complete) {
    for (const auto& element : scriptElements) element->SetIsComplete(complete);
}

// Without clearAccuracyScore the elements keep their scores while the goal starts over.
void GoalVO::reset(bool clearAccuracyScore) {
    SetIsComplete(false);
    if (clearAccuracyScore)
        for (const auto& element : scriptElements) element->ClearAccuracyScore();
    SetCurrentScriptElementIndex(0);
    lastAnswer.reset();
}

void GoalVO::performOnCompleteActions() {
    if (onCompleteActions.empty()) return;
    // The lambda holds a bare pointer to the goal, which must live until it has run.
    AdvModel::Instance().FillBag([this] { Evaluate("on_complete_actions", onCompleteActions); });
}

void GoalVO::ResolveData() {
    const AdvModel& model = AdvModel::Instance();
    // Set before the saved index is read below, since the prefix is part of what it is saved
    // under.
    scalar.statePrefix = model.ActiveMod() + model.id;

    cast.clear();
    // "anna(door), ben" gives anna the spot door and ben none. A space separates too, so none may
    // stand before the bracket. Unknown actors are logged and left out; of an actor named twice
    // the first entry stays.
    for (const std::string& piece : engine::text::SplitAtAny(castList, ", ;", Empty::Drop)) {
        const auto parts = engine::text::SplitAtAny(piece, "()", Empty::Drop);
        const std::string actorId = parts.empty() ? piece : parts[0];
        const auto actor = model.getActorByID(actorId);
        if (!actor)
            Log::Warning("Could not find ActorVO for ID: {} - were Actors parsed before Goals? ({})", actorId,
                         PlaceOf("cast@Actors"));
        else if (!FindCast(*actor))
            cast.push_back({actor, parts.size() > 1 ? parts[1] : ""});
    }

    if (!nextGoalStr.empty()) nextGoal = model.getGoalByID(nextGoalStr);
    if (id().empty()) Log::Error("GOAL MISSING ID. Is there a stray string in the data sheet? {}", ToString());

    scriptElements = model.getScriptElementsForGoal(id());
    for (size_t i = 0; i < scriptElements.size(); ++i) {
        // Numbered from 1 in script order, as in "greet_SE_1", so an element put in between shifts
        // the ids of those behind it.
        scriptElements[i]->SetId(Format("{}_SE_{}", id(), i + 1));
        scriptElements[i]->SetStatePrefix(scalar.statePrefix);
    }

    // The save may know another version of the script, also one without any elements.
    const int count = int(scriptElements.size());
    // With 5 elements a saved 7 becomes 4, the last one.
    const int index = currentScriptElementIndex();
    if (index >= count)
        SetCurrentScriptElementIndex(count - 1);
    else if (index < 0)
        SetCurrentScriptElementIndex(0);
}

std::string GoalVO::ToString() const {
    return Format("[GoalVO id={}, name_foreign = {}, name_native = {}, location = {}, cast = {}, next = {}]", id(),
                  name_foreign, name_native, location, castList, nextGoalStr);
}

}  // namespace game
