#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "game/speech/adv_voice_recorder.h"

namespace game {

/// Shows on the microphone's button what the recorder does, with a word beside it. It can be pressed only when
/// something comes of it.
class MicrophoneView : public engine::Component {
public:
    /// How it looks in a state.
    struct Look {
        /// The id of the word.
        std::string text;
        std::string sign;
        engine::Color face, signColor;
        bool canBePressed = false;

        static constexpr auto Fields() {
            using engine::Field;
            return ListFields(Field("text", &Look::text), Field("sign", &Look::sign), Field("face", &Look::face),
                              Field("signColor", &Look::signColor), Field("canBePressed", &Look::canBePressed));
        }
    };
    Look ready, listening, thinking, heard, error, disabled;
    /// Who speaks holds it for too long, or has done so.
    Look tooLong;
    /// There is no microphone that works.
    Look missing;

    engine::Ref<engine::Button> button;
    engine::Ref<engine::Sprite> sign;
    engine::Ref<engine::Label> word;
    /// Round the word. It stands beside the button, and above it where `page` leaves no room for that.
    engine::Ref<engine::Widget> wordFrame, page;
    /// Round the button while it listens; the outer one grows with the voice.
    engine::Ref<engine::Object> rings, level;

    static constexpr auto Fields() {
        using engine::Field;
        using M = MicrophoneView;
        return ListFields(Field("ready", &M::ready), Field("listening", &M::listening), Field("thinking", &M::thinking),
                          Field("heard", &M::heard), Field("error", &M::error), Field("disabled", &M::disabled),
                          Field("tooLong", &M::tooLong), Field("missing", &M::missing),
                          Field("button", &M::button), Field("sign", &M::sign), Field("word", &M::word),
                          Field("wordFrame", &M::wordFrame), Field("page", &M::page), Field("rings", &M::rings),
                          Field("level", &M::level));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnResult(bool isDelivered);
    void OnNextQuestion(bool isOpen);
    void Update();
    const Look& LookNow() const;
    void PlaceWord();

    /// A spoken answer has come, and the next question hasn't.
    bool isHeard_ = false;
};

}  // namespace game
