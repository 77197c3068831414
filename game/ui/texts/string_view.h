#pragma once

#include "game/ui/data/ui_data_provider.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Shows the text of a key on the label beside it. "Title?text=menu_title" as the object's name does without fields.
class StringView : public engine::Component, public IDataListener {
public:
    /// A key, or the id of a text in the string table, which has no dot.
    std::string variable;
    /// Of a right-to-left text; below 0 the label's width decides.
    int maxCharactersInLine = -1;
    /// Set it to show the key's text again if it has changed without a notice.
    bool ResetText = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("variable", &StringView::variable),
                          engine::Field("maxCharactersInLine", &StringView::maxCharactersInLine),
                          engine::Field("ResetText", &StringView::ResetText));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void Listener(const std::string& text);

    /// None at first, so that an empty text empties the label.
    std::optional<std::string> previousValue_;
    LabelText text_;
};

}  // namespace game
