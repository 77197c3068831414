#pragma once

#include "engine/scene/object.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Tells what the player is looking for, as long as a goal waits for a thing to be found.
class SearchView : public engine::Component {
public:
    /// What is sought, in words; empty or unset for nothing.
    static constexpr std::string_view SOUGHT = "runtime.adv.ui.sought";

    engine::Ref<engine::Object> card;
    engine::Ref<engine::Label> label;

    static constexpr auto Fields() {
        return ListFields(engine::Field("card", &SearchView::card), engine::Field("label", &SearchView::label));
    }

protected:
    void Start() override;
    void LateFrame() override { text_.Update(); }

private:
    void OnSought(const std::string& text);

    LabelText text_;
};

}  // namespace game
