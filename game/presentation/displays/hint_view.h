#pragma once

#include "engine/scene/object.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Tells players who go about, for a moment, why what they tried did nothing. In a narrow window the card gives way to
/// what lies beside it.
class HintView : public engine::Component {
public:
    /// The text's id in the string table; empty for none.
    static constexpr std::string_view HINT = "runtime.adv.ui.hint";

    static void Show(const std::string& textId);
    /// What this one says is no longer so. Another one stays.
    static void End(const std::string& textId);

    engine::Ref<engine::Object> card;
    engine::Ref<engine::Label> label;

    static constexpr auto Fields() {
        return ListFields(engine::Field("card", &HintView::card), engine::Field("label", &HintView::label));
    }

protected:
    void Start() override;
    void LateFrame() override;
    void Destroyed() override { Show(""); }

private:
    void OnHint(const std::string& textId);

    LabelText text_;
    engine::LaterCall end_;
};

}  // namespace game
