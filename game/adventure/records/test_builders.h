/*
 * Fills adventure records through chained setters, one builder for each kind of record. A setter
 * passes a pointer to the record's field and the new value to Set, which writes it, hands the
 * record to the registry and returns the builder for the next call. The registry therefore gets
 * the record after every step of the chain, also while later columns are still empty. Setting a
 * column again overwrites its earlier value.
 */
#pragma once

#include "game/adventure/records/ambient_animation_vo.h"
#include "game/adventure/records/record_registry.h"
#include "game/adventure/records/script_content_vo.h"
#include "game/adventure/records/sheet_records.h"

/// Adventures put together in code instead of a sheet. The model has each record as soon as it is begun:
///
///     ActorVO::ID("tom").Position("cafe_host").Gender("male");
///     GoalVO::ID("order").Location("cafe").Cast("PLAYER(cafe_player),tom");
namespace game {

/// Each setter fills one column and stores the record again.
template <class Builder, class Record>
struct RecordBuilder {
    // Shared with whoever else holds the record, so a copied builder goes on filling the same one.
    std::shared_ptr<Record> record;

protected:
    // The type of the value is taken from the column alone; type_identity_t keeps the argument out
    // of the deduction, so a braced list, as in SetAll, converts to the column's type.
    template <class Value>
    Builder& Set(Value Record::* column, std::type_identity_t<Value> value) {
        // The raw pointer is needed because shared_ptr has no ->* operator.
        record.get()->*column = std::move(value);
        RecordRegistry::Instance().store(record);
        // The cast gives back the derived builder, without which the next setter in the chain
        // would not be found. It holds as long as a builder names itself as the first template
        // argument.
        return static_cast<Builder&>(*this);
    }
};

struct ITestActorVO : RecordBuilder<ITestActorVO, ActorVO> {
    auto& Position(std::string spot) { return Set(&ActorVO::position, std::move(spot)); }
    auto& Name(std::string name) { return Set(&ActorVO::name, std::move(name)); }
    auto& Gender(std::string gender) { return Set(&ActorVO::gender, std::move(gender)); }
    auto& Appearance(std::string look) { return Set(&ActorVO::appearance, std::move(look)); }
    auto& AppearanceAlternative(std::string look) { return Set(&ActorVO::appearanceAlternative, std::move(look)); }
};

struct ITestAmbientAnimationVO : RecordBuilder<ITestAmbientAnimationVO, AmbientAnimationVO> {
    auto& Goal(std::string id) { return Set(&AmbientAnimationVO::goalStr, std::move(id)); }
    auto& AnimationName(std::string name) { return Set(&AmbientAnimationVO::animation, std::move(name)); }
    auto& Actor(std::string id) { return Set(&AmbientAnimationVO::actorStr, std::move(id)); }
    auto& Conditional(std::string condition) { return Set(&AmbientAnimationVO::conditional, std::move(condition)); }
    auto& OnLoopActions(std::string actions) { return Set(&AmbientAnimationVO::onLoopActionExpr, std::move(actions)); }
    auto& ActorLocation(std::string spot) { return Set(&AmbientAnimationVO::actorLocation, std::move(spot)); }
    auto& NextAnimation(std::string id) { return Set(&AmbientAnimationVO::nextAnimStr, std::move(id)); }
};

struct ITestConfigDataVO : RecordBuilder<ITestConfigDataVO, ConfigDataVO> {
    auto& Value(std::string value) { return Set(&ConfigDataVO::value, std::move(value)); }
    // Takes exactly bool. With a plain bool parameter a text literal would land here, since a
    // pointer turns into bool more readily than into std::string, and Value("5") would store
    // "True". The inner call passes a std::string and so reaches the first overload.
    auto& Value(std::same_as<bool> auto value) { return Value(std::string(value ? "True" : "False")); }
    auto& Value(int value) { return Value(std::to_string(value)); }
};

struct ITestGoalVO : RecordBuilder<ITestGoalVO, GoalVO> {
    auto& Location(std::string spot) { return Set(&GoalVO::location, std::move(spot)); }
    auto& NameNative(std::string name) { return Set(&GoalVO::name_native, std::move(name)); }
    auto& NameForeign(std::string name) { return Set(&GoalVO::name_foreign, std::move(name)); }
    auto& Cast(std::string list) { return Set(&GoalVO::castList, std::move(list)); }
    auto& OnCompleteActions(std::string actions) { return Set(&GoalVO::onCompleteActions, std::move(actions)); }
    auto& DisableOnComplete(bool disable) { return Set(&GoalVO::disableOnComplete, disable); }
    auto& NextGoal(std::string id) { return Set(&GoalVO::nextGoalStr, std::move(id)); }
};

struct ITestScriptContentVO : RecordBuilder<ITestScriptContentVO, ScriptContentVO> {
    auto& IsPunctuation(bool is) { return Set(&ScriptContentVO::isPunctuation, is); }
    auto& IsInstructions(bool is) { return Set(&ScriptContentVO::isInstructions, is); }
    auto& AddresseeActor(std::string id) { return Set(&ScriptContentVO::targetActorStr, std::move(id)); }
    // For every speaker and addressee.
    auto& TextIL(const std::string& text) { return SetAll(&ScriptContentVO::text_IL, text); }
    auto& TextL1(const std::string& text) { return SetAll(&ScriptContentVO::text_L1, text); }
    auto& AudioIL(const std::string& file) { return SetAll(&ScriptContentVO::audio_IL, file); }
    auto& AudioL1(const std::string& file) { return SetAll(&ScriptContentVO::audio_L1, file); }
    auto& FaceAnimIL(const std::string& file) { return SetAll(&ScriptContentVO::faceAnim_IL, file); }
    auto& FaceAnimL1(const std::string& file) { return SetAll(&ScriptContentVO::faceAnim_L1, file); }

private:
    ITestScriptContentVO& SetAll(ScriptContentVO::Variants ScriptContentVO::* column, const std::string& value) {
        // The four variants of the column get the same text, so whichever one is picked at run
        // time reads alike.
        return Set(column, {value, value, value, value});
    }
};

}  // namespace game
