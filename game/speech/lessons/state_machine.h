#pragma once

#include <array>

#include "engine/core/enums.h"
#include "engine/core/instances.h"

namespace game::pronunciation {

/// The way of a lesson, from its introduction over the lines, see `ContentStateMachine`, to its end.
class StateMachine {
public:
    enum class State { Intro, Gameplay, Complete, ChangeFocus, Error, MicInactive, SelectMic };

    static StateMachine& Instance() { return engine::Single<StateMachine>(); }
    void Begin();
    void Reset();
    static State Now();

    void OnIntroComplete();
    void OnInactiveMicAck();
    void OnFocusedPhonemeChanged();
    void OnChangeFocusConfirm();
    void OnGameplayComplete();
    void OnRecognizerError();

private:
    /// False, and logged, in any other state.
    static bool IsIn(State state, const char* event);
    static void ChangeBasedOnData();
    static void MoveToGamePlay();
    static void Complete();
};

constexpr auto EnumMembers(StateMachine::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"Intro", 0},       EnumMember{"Gameplay", 1}, EnumMember{"Complete", 2},
                      EnumMember{"ChangeFocus", 3}, EnumMember{"Error", 4},    EnumMember{"MicInactive", 5},
                      EnumMember{"SelectMic", 6}};
}

}  // namespace game::pronunciation
