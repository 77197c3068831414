/*
 * Binds the columns of the adventure records to their members. The record headers declare Fields()
 * with a deduced return type, so code that calls it must see the definition here first, or it
 * doesn't compile. Each definition joins the columns that BaseVO gives with the record's own. A
 * column name is plain text to the compiler: a misspelt one still compiles.
 */
#pragma once

#include "game/adventure/records/ambient_animation_vo.h"
#include "game/adventure/records/script_content_vo.h"
#include "game/adventure/records/script_element_vo.h"
#include "game/adventure/records/script_item_vo.h"
#include "game/adventure/records/sheet_records.h"
#include "game/core/store/bool_converter.h"

/// The columns of the records. They stand apart for who reads sheets: long lists take the compiler long.
namespace game {

// currentPosition has no column: ActorVO::ResolveData copies it from position, so the cells must
// be read before that call.
constexpr auto ActorVO::Fields() {
    using engine::Field;
    return CombinedFields(
        BaseVO::Fields(),
        ListFields(Field("position", &ActorVO::position), Field("name", &ActorVO::name),
                   Field("gender", &ActorVO::gender), Field("appearance", &ActorVO::appearance),
                   Field("appearance_alternative", &ActorVO::appearanceAlternative),
                   Field("save3DPosition", &ActorVO::save3DPosition)));
}

// Goal, actor and next animation arrive as ids, which AmbientAnimationVO::ResolveData turns into
// records. The names conditional_expr and on_loop_actions are spelt out again where the record
// calls Evaluate; rename them in both places, or warnings will point to a column that the sheet
// doesn't have.
constexpr auto AmbientAnimationVO::Fields() {
    using engine::Field;
    using Animation = AmbientAnimationVO;
    return CombinedFields(
        BaseVO::Fields(),
        ListFields(Field("goal@Goals", &Animation::goalStr), Field("animation", &Animation::animation),
                   Field("actor@Actors", &Animation::actorStr), Field("conditional_expr", &Animation::conditional),
                   Field("on_loop_actions", &Animation::onLoopActionExpr),
                   Field("animate_location", &Animation::actorLocation),
                   Field("next_anim", &Animation::nextAnimStr)));
}

// The cast is read as one string and taken apart in GoalVO::ResolveData. GoalVO also spells out
// cast@Actors and on_complete_actions for its messages, so those names must be kept alike.
constexpr auto GoalVO::Fields() {
    using engine::Field;
    return CombinedFields(
        BaseVO::Fields(),
        ListFields(Field("name_foreign", &GoalVO::name_foreign), Field("name_native", &GoalVO::name_native),
                   Field("location", &GoalVO::location), Field("cast@Actors", &GoalVO::castList),
                   Field("on_complete_actions", &GoalVO::onCompleteActions),
                   Field("on_complete_disable", &GoalVO::disableOnComplete, {}, &BoolConverter::ReadJson),
                   Field("on_complete_next_goal", &GoalVO::nextGoalStr), Field("boundary", &GoalVO::boundary)));
}

// Six kinds of content with four variants each make 24 columns, besides the id and the three
// listed last. ScriptContentVO::ResolveData finds the texts by the prefix "text_", so no other
// variant column may begin with it.
constexpr auto ScriptContentVO::Fields() {
    using engine::Field;
    using Line = ScriptContentVO;
    // The names in each group must follow the order SMAM, SMAF, SFAM, SFAF: VariantFields gives
    // them the places 0 to 3, and getContent computes the same places. A woman speaking to a man
    // is place 2, so that column stands third. Swapped names would still compile and give the
    // wrong variant.
    return CombinedFields(
        BaseVO::Fields(),
        VariantFields(&Line::text_IL, "text_IL_spkr_male_to_addressee_male",
                      "text_IL_spkr_male_to_addressee_female", "text_IL_spkr_female_to_addressee_male",
                      "text_IL_spkr_female_to_addressee_female"),
        VariantFields(&Line::audio_IL, "audio_IL_spkr_male_to_addressee_male",
                      "audio_IL_spkr_male_to_addressee_female", "audio_IL_spkr_female_to_addressee_male",
                      "audio_IL_spkr_female_to_addressee_female"),
        VariantFields(&Line::faceAnim_IL, "face_anim_IL_spkr_male_to_addressee_male",
                      "face_anim_IL_spkr_male_to_addressee_female", "face_anim_IL_spkr_female_to_addressee_male",
                      "face_anim_IL_spkr_female_to_addressee_female"),
        VariantFields(&Line::text_L1, "text_L1_translation_spkr_male_to_addressee_male",
                      "text_L1_translation_spkr_male_to_addressee_female",
                      "text_L1_translation_spkr_female_to_addressee_male",
                      "text_L1_translation_spkr_female_to_addressee_female"),
        VariantFields(&Line::audio_L1, "audio_L1_translation_spkr_male_to_addressee_male",
                      "audio_L1_translation_spkr_male_to_addressee_female",
                      "audio_L1_translation_spkr_female_to_addressee_male",
                      "audio_L1_translation_spkr_female_to_addressee_female"),
        VariantFields(&Line::faceAnim_L1, "face_anim_L1_translation_spkr_male_to_addressee_male",
                      "face_anim_L1_translation_spkr_male_to_addressee_female",
                      "face_anim_L1_translation_spkr_female_to_addressee_male",
                      "face_anim_L1_translation_spkr_female_to_addressee_female"),
        ListFields(Field("is_punctuation_only", &Line::isPunctuation, {}, &BoolConverter::ReadJson),
                   Field("is_instructions", &Line::isInstructions, {}, &BoolConverter::ReadJson),
                   Field("addressee@Actors", &Line::targetActorStr)));
}

// The id read here doesn't last for an element of a goal: GoalVO::ResolveData replaces it with one
// made from the goal's id and the element's number.
constexpr auto ScriptElementVO::Fields() {
    using engine::Field;
    using Element = ScriptElementVO;
    return CombinedFields(
        BaseVO::Fields(),
        ListFields(Field("goal@Goals", &Element::goalStr), Field("camera_position", &Element::cameraPosition),
                   Field("camera_type", &Element::cameraType), Field("actor@Actors", &Element::actorStr),
                   Field("action_name", &Element::actionStr),
                   Field("conditional_expr", &Element::actionConditional),
                   Field("param1", &Element::actionParam1Str), Field("param2", &Element::actionParam2Str),
                   Field("param3", &Element::actionParam3Str), Field("param4", &Element::actionParam4Str),
                   Field("param5", &Element::actionParam5Str),
                   Field("on_complete_actions", &Element::onCompleteActionExpr),
                   Field("disable_speakup", &Element::disableSpeakup)));
}

// Unlike a line of dialogue, an item has one text and one recording per language, so these are
// plain fields without variants for speaker and addressee.
constexpr auto ScriptItemVO::Fields() {
    using engine::Field;
    using Item = ScriptItemVO;
    return CombinedFields(
        BaseVO::Fields(),
        ListFields(Field("item_label", &Item::itemLabel), Field("spawn_location", &Item::spawnLocation),
                   Field("animation_name", &Item::spawnAnimationName), Field("pack_url", &Item::objectPackURL),
                   Field("text_IL", &Item::text_IL), Field("audio_IL", &Item::audio_IL),
                   Field("text_L1", &Item::text_L1), Field("audio_L1", &Item::audio_L1)));
}

// The three records from here on add a single column to those of BaseVO.
constexpr auto ConfigDataVO::Fields() {
    return CombinedFields(BaseVO::Fields(), ListFields(engine::Field("value", &ConfigDataVO::value)));
}

constexpr auto LabelVO::Fields() {
    return CombinedFields(BaseVO::Fields(), ListFields(engine::Field("translation", &LabelVO::translation)));
}

constexpr auto ScreenDataVO::Fields() {
    return CombinedFields(BaseVO::Fields(), ListFields(engine::Field("media", &ScreenDataVO::media)));
}

}  // namespace game
