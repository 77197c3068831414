/*
 * Keeps an actor's place and its leader in the player's save, under keys made from the adventure's
 * and the actor's ids. A place is one text of seven numbers, written by saveState and read back by
 * restoreState into pos and quat. The flags and the leader have keys of their own and are read
 * from the save at each call, so pos and quat are the only values held here.
 */
#include "game/characters/actor_save_state.h"

#include <charconv>

#include "engine/core/format.h"
#include "engine/text/text.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

namespace {

PersistenceModel& Save() { return PersistenceModel::main(); }

/// Seven digits, the same text on every device. A zero has no sign.
std::string ToText(float number) { return engine::Format("{:.7G}", number == 0 ? 0.0f : number); }

/// None for what is no number, and for an endless one.
std::optional<float> ToNumber(std::string_view field) {
    std::string text = engine::text::Trim(field);
    // from_chars takes no leading plus, so "+1.5" is read as "1.5". "+-1" keeps its plus and is
    // refused, where cutting it would let it pass as -1.
    if (text.starts_with('+') && !text.starts_with("+-")) text.erase(0, 1);
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole field: "12abc" stops before its end and counts as none.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
    return number;
}

}  // namespace

ActorSaveState::ActorSaveState(const std::string& advId, const std::string& actorId) : id(advId + "_" + actorId) {}

void ActorSaveState::saveState(engine::Vec3 position, const engine::Quat& rotation) {
    std::string text;
    // restoreState relies on this order. The position (1, 0, 2.5) with no rotation becomes
    // "1,0,2.5,0,0,0,1".
    for (const float number : {position.x, position.y, position.z, rotation.x, rotation.y, rotation.z, rotation.w})
        text += (text.empty() ? "" : ",") + ToText(number);
    SetHasModifiedPosition(true);
    Save().setString(id, text);
}

void ActorSaveState::restoreState(engine::Vec3 defaultPosition, const engine::Quat& defaultRotation) {
    // The defaults go in first, so each early return below leaves them standing. The saved numbers
    // are taken over together at the end, never a part of them.
    pos = defaultPosition;
    quat = defaultRotation;
    const std::vector<std::string> fields = engine::text::Split(Save().getString(id), ",");
    std::array<float, 7> numbers{};
    if (fields.size() < numbers.size()) return;
    for (size_t i = 0; i < numbers.size(); ++i) {
        const std::optional<float> number = ToNumber(fields[i]);
        if (!number) return;
        numbers[i] = *number;
    }
    const auto [x, y, z, qx, qy, qz, qw] = numbers;
    // Four zeros are no rotation, and with them the saved position is dropped too.
    if (qx == 0 && qy == 0 && qz == 0 && qw == 0) return;
    pos = {x, y, z};
    quat = {qx, qy, qz, qw};
}

bool ActorSaveState::hasModifiedPosition() const { return Save().getBool(id + "_pos"); }

void ActorSaveState::SetHasModifiedPosition(bool has) {
    Save().setBool(id + "_pos", has);
    // Without this the old place would still be found by restoreState, which does not look at the
    // flag.
    if (!has) Save().setString(id, "");
}

std::string ActorSaveState::followTarget() const { return Save().getString(id + "_follow"); }
void ActorSaveState::SetFollowTarget(const std::string& actorId) { Save().setString(id + "_follow", actorId); }
bool ActorSaveState::hasFollowTarget() const { return Save().getBool(id + "_has_follow"); }
void ActorSaveState::SetHasFollowTarget(bool has) { Save().setBool(id + "_has_follow", has); }

void ActorSaveState::Clear() {
    SetHasModifiedPosition(false);
    SetFollowTarget("");
    SetHasFollowTarget(false);
}

}  // namespace game
