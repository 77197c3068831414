#pragma once

#include "engine/core/callback.h"
#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

/// What may be typed. A user name is letters and digits, letters become small; a name has letters, spaces, apostrophes
/// and hyphens, and its words begin with capitals.
enum class InputKind { Any, Integer, Float, Alphanumeric, Username, Name };
constexpr auto EnumMembers(InputKind) {
    return std::array{EnumMember{"Any", 0},          EnumMember{"Integer", 1},  EnumMember{"Float", 2},
                      EnumMember{"Alphanumeric", 3}, EnumMember{"Username", 4}, EnumMember{"Name", 5}};
}

/// A field to type in. Its object takes the touches and has the focus while it is the selected one; a label, on the
/// object or below it, shows the text, caret and selection. Text that is too long scrolls so that the caret stays in
/// sight.
///
/// The text is kept as it is written and read; right-to-left text is only shown in display order. Indexes are places in
/// the text, in bytes.
class InputField : public Component, public TouchTarget {
public:
    const std::string& Text() const { return text_; }
    /// What the field doesn't take is left out. Raises `onChange` when the text is another one then.
    void SetText(std::string_view text);
    /// After each change of the text, by the player or by code.
    CallbackList<void()> onChange;
    /// Enter, unless the field takes several lines.
    CallbackList<void()> onSubmit;

    /// The first label on the object or below it, when none is set.
    Ref<Label> label;
    InputKind kind = InputKind::Any;
    /// Most characters; 0 for any number.
    int limit = 0;
    /// Shows dots. What it holds can't be copied.
    bool isPassword = false;
    bool isMultiline = false;
    Color placeholderColor = Color::Hex(0x4C6074);
    Color selectionColor = Color::Hex(0x4496B8, 0.4f);
    /// Takes the focus colour while the player types here; may be none.
    Ref<Widget> line;
    Color focusColor = Color::Hex(0x22698A);
    /// Shown while the text is empty.
    const std::string& Placeholder() const { return placeholder_; }
    void SetPlaceholder(std::string_view placeholder);

    bool IsFocused() const;
    void SetFocused(bool focused);
    /// The one that the player types in; may be none.
    static InputField* Focused();

    int Caret() const { return caret_; }
    /// Both ends; equal ones select nothing, and the caret stands at the second.
    void Select(int from, int to);
    std::string Selection() const;

    // What the player does.
    void OnPress(bool pressed) override;
    void OnDoubleClick() override;
    void OnDragStart() override {}
    void OnDrag(Vec2 delta) override;
    void OnSelect(bool selected) override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }
    void OnText(const std::string& typed) override;

    static constexpr auto Fields() {
        return ListFields(Field("text", &InputField::text_), Field("label", &InputField::label),
                          Field("placeholder", &InputField::placeholder_), Field("kind", &InputField::kind),
                          Field("limit", &InputField::limit), Field("password", &InputField::isPassword),
                          Field("multiline", &InputField::isMultiline),
                          Field("placeholderColor", &InputField::placeholderColor),
                          Field("selectionColor", &InputField::selectionColor), Field("line", &InputField::line),
                          Field("focusColor", &InputField::focusColor));
    }

protected:
    void Created() override;
    void Disabled() override;
    void LateFrame() override;

private:
    /// A line of what is shown, and how far its text goes.
    struct Row {
        int begin = 0, end = 0;
        bool isRightToLeft = false;
    };

    /// What the field takes of a text that comes between two others.
    std::string Accepted(std::string_view typed, std::string_view before, std::string_view after) const;
    void Replace(int from, int to, std::string_view with);
    void Delete(int otherwiseTo);
    void Changed();
    void MoveCaret(int to, bool selects);
    void CaretToTouch(bool selects);
    /// The next places at which a caret can stand.
    int Before(int index) const;
    int After(int index) const;
    int WordBefore(int index) const;
    int WordAfter(int index) const;

    /// Brings the label up to date with text, caret and selection.
    void Show();
    void ShowLine(bool focused);
    void ShowMarks();
    /// A password is shown as other characters: from an index in the text to one in what is shown, and back.
    int ToShown(int index) const;
    int FromShown(int index) const;
    void FindRows(const Label& in);
    std::string RowText(const Row& row) const;
    int RowOf(int shownIndex) const;
    /// How much room a part of what is shown takes.
    float Length(int from, int to, bool isRightToLeft) const;
    /// The place of a row that is so far from where its text begins.
    int PlaceAt(const Row& row, float length) const;
    /// Where a caret stands in a row that is in sight, in the label's space.
    Rect CaretRect(int row, int shownIndex) const;

    std::string text_;
    std::string placeholder_;
    /// A selection reaches from one to the other.
    int caret_ = 0, anchor_ = 0;

    std::string shown_;
    std::vector<Row> rows_{Row{}};
    /// What is in sight: a line from this place on, or several lines from this row on.
    int firstPlace_ = 0, firstRow_ = 0, rowsInSight_ = 1;
    int shownWidth_ = 0, shownHeight_ = 0;
    double blinksSince_ = 0;
    std::optional<Color> lineColor_;
    int notices_ = 0;
};

}  // namespace engine
