#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/state_machine.h"
#include "game/ui/texts/label_text.h"

namespace game::pronunciation {

/// Shows the part of the screen that belongs to the lesson's state, and says what to do now.
class LessonScreen : public engine::Component {
public:
    engine::Ref<engine::Object> intro, microphone, sound, practice, end;
    /// What belongs to the practice: the microphone's button, what follows a result, and the worst word's sounds.
    engine::Ref<engine::Object> speak, retry, next, sounds;
    /// Says for a moment how a line is said.
    engine::Ref<engine::Object> howToSpeak;
    /// The list of microphones and how loud it is, which say nothing where there is none.
    engine::Ref<engine::Object> microphoneChoice, microphoneLevel;
    /// Where the speaker's face shows, measured anew when the screen changes its shape.
    engine::Ref<engine::Object> face;
    engine::Ref<engine::Label> count, introText, instruction, translation, microphoneText, endText, worstWord;
    /// Words that have the new sound.
    engine::Ref<engine::Label> soundWords, soundTranslation;

    static constexpr auto Fields() {
        using engine::Field;
        using S = LessonScreen;
        return ListFields(Field("intro", &S::intro), Field("microphone", &S::microphone), Field("sound", &S::sound),
                          Field("practice", &S::practice), Field("end", &S::end), Field("speak", &S::speak),
                          Field("retry", &S::retry), Field("next", &S::next), Field("sounds", &S::sounds),
                          Field("howToSpeak", &S::howToSpeak), Field("face", &S::face), Field("count", &S::count),
                          Field("introText", &S::introText), Field("instruction", &S::instruction),
                          Field("translation", &S::translation), Field("microphoneText", &S::microphoneText),
                          Field("microphoneChoice", &S::microphoneChoice),
                          Field("microphoneLevel", &S::microphoneLevel), Field("endText", &S::endText),
                          Field("worstWord", &S::worstWord), Field("soundWords", &S::soundWords),
                          Field("soundTranslation", &S::soundTranslation));
    }

protected:
    void Start() override;
    void Enabled() override { SetIsShown(true); }
    void Disabled() override { SetIsShown(false); }
    void LateFrame() override;

private:
    /// The menus' buttons keep off a page.
    static void SetIsShown(bool isShown);
    /// There the keys begin with each line.
    void LeadToMicrophone();
    void Update();
    void UpdatePractice();
    void TellHowToSpeak();
    void UpdateMicrophone();
    /// The line in the player's language; empty when that is English.
    static std::string Translation();

    LabelText introLine_, instructionText_, translationText_, soundTranslation_, microphoneLine_, endLine_;
    engine::Rect screen_;
    bool isMicrophoneThere_ = false;
    /// The line that the player is asked to say; -1 for none.
    int askedFor_ = -1;
    /// Of the line that the player was told how to say.
    int toldAt_ = -1;
    double nextLook_ = 0;
};

}  // namespace game::pronunciation
