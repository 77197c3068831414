#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"

namespace game {

/// The buttons of a page: beside each other at the end of its own widget, each as wide as its words. When they don't
/// fit they lie below each other, the last one lowest. Its widget takes their height.
///
/// A child is a button, or a frame that its button fills. Give it the row's width in the template: right-to-left words
/// break at the width that they find.
class ButtonRow : public engine::Layout {
public:
    float gap = 16;
    /// Between rows.
    float rowGap = 12;

    static constexpr auto Fields() {
        return CombinedFields(Layout::Fields(), ListFields(engine::Field("gap", &ButtonRow::gap),
                                                           engine::Field("rowGap", &ButtonRow::rowGap)));
    }

protected:
    void Arrange(const std::vector<engine::Object*>& children) override;
    void LateFrame() override;

private:
    /// What the widths follow from.
    std::vector<std::string> Words() const;

    std::vector<std::string> arranged_;
    int width_ = 0;
};

}  // namespace game
