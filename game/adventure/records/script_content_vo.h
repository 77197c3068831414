#pragma once

#include <array>

#include "game/adventure/records/actor_vo.h"

namespace game {

struct ITestScriptContentVO;

enum class ScriptContentMediaType {
    TEXT_INSTRUCTED,
    TEXT_NATIVE_TRANSLATION,
    AUDIO_URL_INSTRUCTED,
    AUDIO_URL_NATIVE_TRANSLATION,
    FACE_ANIM_URL_INSTRUCTED,
    FACE_ANIM_URL_NATIVE_TRANSLATION
};

/// One line of dialogue: what it says in the language of the course and in the player's, its recordings and the faces
/// to them, each for a man or a woman who speaks to a man or a woman. Empty where there is none.
class ScriptContentVO : public Adv::BaseVO {
public:
    using Media = ScriptContentMediaType;
    /// For SMAM, SMAF, SFAM, SFAF: speaker male or female, addressee male or female.
    using Variants = std::array<std::string, 4>;

    Variants text_IL, audio_IL, faceAnim_IL, text_L1, audio_L1, faceAnim_L1;
    bool isPunctuation = false;
    /// Said to the player by the game, in the player's language.
    bool isInstructions = false;
    std::string targetActorStr;
    std::shared_ptr<ActorVO> targetActor;

    /// See `test_builders.h`.
    static ITestScriptContentVO ID(std::string id);

    std::string getContent(Media type, bool speakerMale, bool addresseeMale) const;
    /// The first variant that isn't empty.
    std::string getContent(Media type) const;
    /// The native translation of instructions, the text in the language of the course of everything else.
    std::string textByKind(bool speakerMale, bool addresseeMale) const;

    std::string textInstructed(bool sm, bool am) const { return getContent(Media::TEXT_INSTRUCTED, sm, am); }
    std::string textNative(bool sm, bool am) const { return getContent(Media::TEXT_NATIVE_TRANSLATION, sm, am); }
    std::string audioURLInstructed(bool sm, bool am) const { return getContent(Media::AUDIO_URL_INSTRUCTED, sm, am); }
    std::string audioURLNative(bool sm, bool am) const {
        return getContent(Media::AUDIO_URL_NATIVE_TRANSLATION, sm, am);
    }
    /// A line's face is found under the name of its recording.
    std::string faceAnimURLInstructed(bool sm, bool am) const { return audioURLInstructed(sm, am); }
    std::string faceAnimURLNative(bool sm, bool am) const { return audioURLNative(sm, am); }
    std::string textInstructed() const { return getContent(Media::TEXT_INSTRUCTED); }
    std::string textNative() const { return getContent(Media::TEXT_NATIVE_TRANSLATION); }
    std::string audioURLInstructed() const { return getContent(Media::AUDIO_URL_INSTRUCTED); }
    std::string audioURLNative() const { return getContent(Media::AUDIO_URL_NATIVE_TRANSLATION); }
    std::string faceAnimURLInstructed() const { return getContent(Media::FACE_ANIM_URL_INSTRUCTED); }
    std::string faceAnimURLNative() const { return getContent(Media::FACE_ANIM_URL_NATIVE_TRANSLATION); }

    /// Fills names in brackets into the texts, with the values that they have now.
    void ResolveData() override;
    std::string ToString() const override;

    static constexpr auto Fields();

private:
    /// One of a line's variants as a column of its own.
    struct VariantField {
        using Type = std::string;
        std::string_view name;
        Variants ScriptContentVO::* member;
        size_t place;
        engine::FieldMarks marks = {};
        void (*converter)(const engine::Json&, std::string&) = nullptr;

        template <class Line>
        constexpr auto& In(Line& line) const {
            return (line.*member)[place];
        }
        constexpr std::string_view JsonName() const { return name; }
    };
    static constexpr auto VariantFields(Variants ScriptContentVO::* member, std::string_view smam, std::string_view smaf,
                                        std::string_view sfam, std::string_view sfaf) {
        return engine::ListFields(VariantField{smam, member, 0}, VariantField{smaf, member, 1},
                                  VariantField{sfam, member, 2}, VariantField{sfaf, member, 3});
    }
};

}  // namespace game
