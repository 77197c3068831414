#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/speech/adv_recording_button.h"

namespace game::pronunciation {

/// What the lesson's buttons do. Each stands beside its `Button`.
class LessonButton : public engine::Component {
protected:
    void Created() override;
    virtual void OnTap() = 0;
};

/// Goes on after a result, or past a line. Right after a line has come a tap passes none over: it was meant for what
/// was there before.
class AckButton : public LessonButton {
protected:
    void Created() override;

private:
    void OnTap() override;
    void OnChange();

    double lastChange_ = 0;
};
class RetryButton : public LessonButton {
    void OnTap() override;
};
class IntroCompleteButton : public LessonButton {
    void OnTap() override;
};
class AcknowledgeInactiveMicButton : public LessonButton {
    void OnTap() override;
};
class ConfirmChangeFocusButton : public LessonButton {
    void OnTap() override;
};
class PlayPromptButton : public LessonButton {
    void OnTap() override;
};
class PlayFocusedPhonemeButton : public LessonButton {
    void OnTap() override;
};
/// Of the worst word's sounds, plays the one that went wrong first, and shows a word that has it.
class PlayExampleButton : public LessonButton {
public:
    engine::Ref<engine::Label> word;
    /// Of the letters that stand for the sound.
    engine::Color color;

    static constexpr auto Fields() {
        return ListFields(engine::Field("word", &PlayExampleButton::word),
                          engine::Field("color", &PlayExampleButton::color));
    }

protected:
    void Created() override;

private:
    void OnTap() override;
    void OnSounds();

    std::string sound_;
};
/// Leaves the lesson.
class LeaveLessonButton : public LessonButton {
    void OnTap() override;
};

/// Off until there is a recording.
class RecordingReplayButton : public LessonButton {
protected:
    void Created() override;

private:
    void OnRecording();
};
class PlayRepeatButton : public RecordingReplayButton {
    void OnTap() override;
};
class PlayRepeatWordButton : public RecordingReplayButton {
    void OnTap() override;
};

/// To hold while speaking: "START_RECORDING" when it goes down, "STOP_RECORDING" when it comes up, is hidden or goes.
class RecordingButton : public HoldToSpeak {
    void OnHold(bool pressed) override;
};

}  // namespace game::pronunciation
