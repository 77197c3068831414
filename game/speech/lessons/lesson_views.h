#pragma once

#include "engine/particles/particles.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/speech/lessons/label_utils.h"
#include "game/ui/texts/label_text.h"

namespace game::pronunciation {

/// A text of pieces on the label beside it, each with something behind it.
class PiecesView : public engine::Component {
public:
    std::shared_ptr<engine::Template> background;
    engine::Color defaultTextColor;

protected:
    void Created() override { label_ = Get<engine::Label>(); }
    /// Lines break elsewhere when the label gets another size.
    void LateFrame() override;
    virtual void Listener() = 0;
    /// In the place of what was there.
    void Show(const std::string& text, const std::string& key, const List<std::string>& pieces,
              const List<engine::Color>& colors, const List<bool>& highlighted, const Data::Timing* timings);
    /// The resting colours of what stands behind the first pieces; a clear one leaves it as it is.
    void SetGrounds(const List<engine::Color>& colors);

    engine::Ref<engine::Label> label_;

private:
    void DestroyOldBackgrounds();

    List<engine::Ref<LabelBackground>> backgrounds_;
    int width_ = 0, height_ = 0;
};

/// The line to say. After an attempt its words tell how they were said, and they light up while somebody says them.
class Prompt : public PiecesView {
public:
    engine::Color correctWord{0, 1, 0, 1};
    engine::Color incorrectWord{1, 0.92156863f, 0.015686275f, 1};
    engine::Color worsttWord{1, 0, 0, 1};
    /// What stands behind them then; clear leaves it as it is.
    engine::Color correctGround = engine::Color::Clear(), incorrectGround = engine::Color::Clear(),
                  worstGround = engine::Color::Clear();

    List<engine::Color> GetColors(const Array<bool>& ratings, int worst) const {
        return Choose(ratings, worst, correctWord, incorrectWord, worsttWord);
    }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("background", &Prompt::background),
                          Field("defaultTextColor", &Prompt::defaultTextColor),
                          Field("correctWord", &Prompt::correctWord), Field("incorrectWord", &Prompt::incorrectWord),
                          Field("worsttWord", &Prompt::worsttWord), Field("correctGround", &Prompt::correctGround),
                          Field("incorrectGround", &Prompt::incorrectGround),
                          Field("worstGround", &Prompt::worstGround));
    }

protected:
    void Created() override;
    void Enabled() override { Listener(); }
    void Listener() override;

private:
    static List<engine::Color> Choose(const Array<bool>& ratings, int worst, const engine::Color& correct,
                                      const engine::Color& incorrect, const engine::Color& worstOne);
};

/// The worst word's sounds, coloured by how they were said.
class Phonemes : public PiecesView {
public:
    engine::Color correct{0, 1, 0, 1}, incorrect{1, 0, 0, 1};
    engine::Color correctGround = engine::Color::Clear(), incorrectGround = engine::Color::Clear();

    List<engine::Color> GetColors(const Array<float>& scores) const { return Blend(scores, incorrect, correct); }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("background", &Phonemes::background),
                          Field("defaultTextColor", &Phonemes::defaultTextColor), Field("correct", &Phonemes::correct),
                          Field("incorrect", &Phonemes::incorrect), Field("correctGround", &Phonemes::correctGround),
                          Field("incorrectGround", &Phonemes::incorrectGround));
    }

protected:
    void Created() override;
    void Listener() override;

private:
    static List<engine::Color> Blend(const Array<float>& scores, const engine::Color& worst, const engine::Color& best);
};

/// Beside the `LabelBackground` of one of those sounds: pressing it plays the sound as it should be.
class PlaySound : public engine::Component, public engine::TouchTarget {
public:
    void OnClick() override;
    KeyUse UseOfKeys() const override { return KeyUse::Press; }
};

/// Says how the microphone is used, for three seconds, the first few times of a lesson. On an object of its own, which
/// it switches off.
class Instructions : public engine::Component {
protected:
    void Enabled() override;
    void Frame() override;

private:
    LabelText text_;
    bool logSeen_ = false;
    double startTime_ = 0;
};

/// Marks where on the screen the speaker's face appears, and how large. It is measured once each time it is switched
/// on, and then switches itself off.
class Face : public engine::Component {
public:
    void SetPosition();

protected:
    void LateFrame() override;
};

/// Puts an effect over a widget.
class MatchFXToTransform : public engine::Component {
public:
    engine::Ref<engine::Widget> target;
    static constexpr auto Fields() { return ListFields(engine::Field("target", &MatchFXToTransform::target)); }

protected:
    void Enabled() override;
};

/// The reward for a right attempt. The lesson goes on when it is over, and nobody is heard any more.
class CorrectEffects : public engine::Component {
public:
    engine::Ref<engine::Object> parent;
    engine::Ref<engine::ParticleSystem> fx;

    static constexpr auto Fields() {
        return ListFields(engine::Field("parent", &CorrectEffects::parent), engine::Field("fx", &CorrectEffects::fx));
    }

protected:
    void Created() override;
    void Frame() override;

private:
    void OnCorrect();

    bool playing_ = false;
};

}  // namespace game::pronunciation
