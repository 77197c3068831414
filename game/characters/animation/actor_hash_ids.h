/*
 * Turns the animator's names for states, parameters, tags and transitions into numbers at compile
 * time, so that no text has to be hashed while the game asks for them. `Fields` pairs the same
 * constants with their names; `GenerateNames` walks that list to fill a table, and `GetNameByHash`
 * searches it, finding nothing before the table is filled. The texts must match the animator's own
 * names exactly: a misspelt one still compiles, but gives a number that belongs to something else
 * or to nothing.
 */
#pragma once

#include <string>

#include "engine/animation/name_hash.h"
#include "engine/core/fields.h"

namespace game {

/// The names by which code asks the animator of a person, see `assets/characters/Person.json`.
struct ActorHashIDs {
    // States go by their full path, with the part before the dot included, because the log looks
    // up the animator's `fullPath` here. "Locomotion" alone would give another number than
    // "Base.Locomotion".
    static constexpr int raiseHandState = engine::NameHash("RaiseHand.Wave_Left");
    static constexpr int jumpState = engine::NameHash("AirTree.JumpTree");
    static constexpr int landState = engine::NameHash("AirTree.LandM");
    static constexpr int locomotionState = engine::NameHash("Base.Locomotion");
    static constexpr int customTriggerState = engine::NameHash("Base.CustomTriggeredAnimState");
    static constexpr int customAmbientState = engine::NameHash("Base.CustomAmbientAnimState");

    // Parameters have no path: "RaiseHand" is the flag, while "RaiseHand.Wave_Left" above is a
    // state. The end of each constant's name tells which call it goes with, such as `SetBool` for
    // `jumpBool` or `SetFloat` for `spinFloat`.
    static constexpr int raiseHandBool = engine::NameHash("RaiseHand");
    static constexpr int jumpBool = engine::NameHash("Jump");
    static constexpr int groundedBool = engine::NameHash("Grounded");
    static constexpr int flyBool = engine::NameHash("Fly");
    static constexpr int sitOnGroundBool = engine::NameHash("SitOnGround");
    static constexpr int sitOnChairBool = engine::NameHash("SitOnChair");
    static constexpr int moveXFloat = engine::NameHash("MoveX");
    static constexpr int moveYFloat = engine::NameHash("MoveY");
    static constexpr int spinFloat = engine::NameHash("Spin");
    static constexpr int footStepFloat = engine::NameHash("FootStep");
    static constexpr int customAnimTrigger = engine::NameHash("CustomAnimTrigger");
    static constexpr int customAnimAmbientBool = engine::NameHash("CustomAnimAmbient");

    static constexpr int aerialTag = engine::NameHash("Aerial");
    static constexpr int sittingTag = engine::NameHash("Sitting");

    // Goes by a name of its own, unlike the transitions below, which are named by their two ends.
    static constexpr int jumpTransition = engine::NameHash("JumpTransition");
    // The text is the full path of the state that is left, an arrow with one space on either side,
    // and the full path of the state that is entered. Each direction needs its own constant, since
    // swapping the ends gives another number.
    static constexpr int locomotionToAmbientTransition =
        engine::NameHash("Base.Locomotion -> Base.CustomAmbientAnimState");
    static constexpr int ambientToLocomotionTransition =
        engine::NameHash("Base.CustomAmbientAnimState -> Base.Locomotion");
    static constexpr int locomotionToTriggeredTransition =
        engine::NameHash("Base.Locomotion -> Base.CustomTriggeredAnimState");
    static constexpr int triggeredToLocomotionTransition =
        engine::NameHash("Base.CustomTriggeredAnimState -> Base.Locomotion");
    static constexpr int ambientToTriggeredTransition =
        engine::NameHash("Base.CustomAmbientAnimState -> Base.CustomTriggeredAnimState");

    /// Fills the table behind `GetNameByHash`, once for the whole run.
    static void GenerateNames();
    /// The constant's name here, as in "locomotionState"; "[Unknown name]" for any other number.
    static std::string GetNameByHash(int hash);

    // A new constant has to be added here as well. The compiler doesn't notice if it is left out;
    // the constant still works with the animator, but the log shows "[Unknown name]" for it. The
    // text given here is what the log prints, so it should follow the constant when that is
    // renamed.
    static constexpr auto Fields() {
        using engine::Field;
        using Ids = ActorHashIDs;
        return ListFields(
            Field("raiseHandState", &Ids::raiseHandState), Field("jumpState", &Ids::jumpState),
            Field("landState", &Ids::landState), Field("locomotionState", &Ids::locomotionState),
            Field("customTriggerState", &Ids::customTriggerState),
            Field("customAmbientState", &Ids::customAmbientState), Field("raiseHandBool", &Ids::raiseHandBool),
            Field("jumpBool", &Ids::jumpBool), Field("groundedBool", &Ids::groundedBool),
            Field("flyBool", &Ids::flyBool), Field("sitOnGroundBool", &Ids::sitOnGroundBool),
            Field("sitOnChairBool", &Ids::sitOnChairBool), Field("moveXFloat", &Ids::moveXFloat),
            Field("moveYFloat", &Ids::moveYFloat), Field("spinFloat", &Ids::spinFloat),
            Field("footStepFloat", &Ids::footStepFloat), Field("customAnimTrigger", &Ids::customAnimTrigger),
            Field("customAnimAmbientBool", &Ids::customAnimAmbientBool), Field("aerialTag", &Ids::aerialTag),
            Field("sittingTag", &Ids::sittingTag), Field("jumpTransition", &Ids::jumpTransition),
            Field("locomotionToAmbientTransition", &Ids::locomotionToAmbientTransition),
            Field("ambientToLocomotionTransition", &Ids::ambientToLocomotionTransition),
            Field("locomotionToTriggeredTransition", &Ids::locomotionToTriggeredTransition),
            Field("triggeredToLocomotionTransition", &Ids::triggeredToLocomotionTransition),
            Field("ambientToTriggeredTransition", &Ids::ambientToTriggeredTransition));
    }
};

}  // namespace game
