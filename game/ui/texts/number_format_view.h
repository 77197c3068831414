#pragma once

#include "game/ui/data/ui_data_provider.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Shows the number of a key on the label beside it, written by a format string; see `FormatNumber`.
class NumberFormatView : public engine::Component, public IDataListener {
public:
    /// A key, or the id of a text in the string table, which has no dot.
    std::string variable;
    std::string format;
    /// `format` is the key that holds the format string.
    bool formatFromVariable = false;
    /// The number counts seconds and is written as a time; see `FormatInterval`.
    bool isTimeValue = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("variable", &NumberFormatView::variable),
                          engine::Field("format", &NumberFormatView::format),
                          engine::Field("formatFromVariable", &NumberFormatView::formatFromVariable),
                          engine::Field("isTimeValue", &NumberFormatView::isTimeValue));
    }

protected:
    void Start() override;
    void LateFrame() override { text_.Update(); }

private:
    void Listener();

    std::string valueKey_;
    LabelText text_;
};

}  // namespace game
