/*
 * Picks the variant of a line that fits speaker and addressee, and fills names into its texts.
 * Both getContent methods reach the variants through kMedia. ResolveData goes over the columns
 * from record_fields.h instead and writes the filled texts back, so it has to run before a text is
 * shown.
 */
#include "game/adventure/records/script_content_vo.h"

#include "game/adventure/adv_model.h"
#include "game/adventure/records/record_fields.h"

namespace game {

namespace {

// Indexed by ScriptContentMediaType, so the order must be that of the enum.
constexpr ScriptContentVO::Variants ScriptContentVO::* kMedia[] = {
    &ScriptContentVO::text_IL,  &ScriptContentVO::text_L1,     &ScriptContentVO::audio_IL,
    &ScriptContentVO::audio_L1, &ScriptContentVO::faceAnim_IL, &ScriptContentVO::faceAnim_L1};

}  // namespace

// A woman speaking to a man gives 2 + 0, the third variant. There is no fallback: a missing
// variant comes back empty.
std::string ScriptContentVO::getContent(Media type, bool speakerMale, bool addresseeMale) const {
    return (this->*kMedia[size_t(type)])[(speakerMale ? 0 : 2) + (addresseeMale ? 0 : 1)];
}

std::string ScriptContentVO::getContent(Media type) const {
    for (const std::string& variant : this->*kMedia[size_t(type)])
        if (!variant.empty()) return variant;
    return {};
}

std::string ScriptContentVO::textByKind(bool speakerMale, bool addresseeMale) const {
    return isInstructions ? textNative(speakerMale, addresseeMale) : textInstructed(speakerMale, addresseeMale);
}

void ScriptContentVO::ResolveData() {
    targetActor = AdvModel::Instance().getActorByID(targetActorStr);
    engine::ForEachField<ScriptContentVO>([&](const auto& field) {
        // Of the columns only the variants have a place, so the id, the flags and the addressee
        // are passed over.
        if constexpr (requires { field.place; }) {
            // A reference into the line: the result replaces the source text, whose bracketed form
            // is then gone. A text that can't be evaluated stays as it is.
            std::string& text = field.In(*this);
            if (!field.name.starts_with("text_") || !text.contains('[')) return;
            // Other characters may make it something else than a text with a name in it, which says nothing.
            if (const auto result = Evaluate(field.name, text)) text = result->stringResult.value_or(text);
        }
    });
}

std::string ScriptContentVO::ToString() const {
    return engine::Format("[ScriptContent id={}, targetActor = {}, text_IL_SMAM = {}]", id(), targetActorStr,
                          text_IL[0]);
}

}  // namespace game
