#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// Makes the label beside it behave like text in a document: dragging selects, a double click selects a word, the copy
/// keys copy what was dragged over, a click ends the selection and opens a link.
///
/// Places in the text are in bytes, as the label counts them.
class URL_Check : public engine::Component, public engine::TouchTarget {
public:
    engine::Color caretColor{1, 1, 1, 0.8f};
    engine::Color selectionColor{1, 0.5f, 0.5f, 0.5f};
    /// What the copy keys copy.
    std::string selection;

    /// Shows caret and selection.
    void HighlightText();
    /// Forgets the selection and hides both.
    virtual void Cleanup();
    /// True for C, with or without the copy key.
    bool ProcessEvent(engine::Key key);

    int SelectionStart() const { return selectionStart_; }
    int SelectionEnd() const { return selectionEnd_; }

    void OnPress(bool pressed) override;
    void OnClick() override;
    void OnDoubleClick() override;
    void OnDragStart() override;
    void OnDrag(engine::Vec2 delta) override;
    void OnDragEnd() override;
    void OnKey(engine::Key key) override { ProcessEvent(key); }

    static constexpr auto Fields() {
        return ListFields(engine::Field("caretColor", &URL_Check::caretColor),
                          engine::Field("selectionColor", &URL_Check::selectionColor));
    }

protected:
    void Created() override { label_ = Get<engine::Label>(); }
    void Start() override { label_ = Get<engine::Label>(); }
    void LateFrame() override;

private:
    void Mark();
    /// The place under the finger at which a caret can stand.
    int Touched() const;

    engine::Ref<engine::Label> label_;
    int selectionStart_ = 0;
    int selectionEnd_ = 0;
    /// Where the finger was put down: a drag begins a little later.
    int pressedAt_ = 0;

    /// What the marks on the label were made for; none while there are no marks.
    struct Marked {
        int start = 0, end = 0;
        engine::Rect box;
        std::string text;
    };
    std::optional<Marked> marked_;
};

}  // namespace game
