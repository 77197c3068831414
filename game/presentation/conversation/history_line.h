#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// A line of the conversation's history, as large as its text: what others said at the left, what the player said at
/// the right, with a check mark. A tap turns it into the player's language, a second one back.
class HistoryLine : public engine::Component, public engine::TouchTarget {
public:
    void OnClick() override;

    /// Comes with its speaker's name in the speaker's colour.
    engine::Ref<engine::Label> label;
    engine::Ref<engine::Widget> bubble;
    engine::Ref<engine::Object> check;
    /// Of the player's bubble.
    engine::Color own;
    /// Of its own width; longer lines break.
    float mostShare = 0.8f;

    static constexpr auto Fields() {
        using L = HistoryLine;
        return ListFields(engine::Field("label", &L::label), engine::Field("bubble", &L::bubble),
                          engine::Field("check", &L::check), engine::Field("own", &L::own),
                          engine::Field("mostShare", &L::mostShare));
    }

protected:
    void Start() override;
    /// Lines break elsewhere in a list of another width.
    void LateFrame() override;

private:
    void Show();

    std::string said_;
    int width_ = 0;
    bool isTranslated_ = false;
};

}  // namespace game
