#pragma once

#include "engine/widgets/layout/layout.h"

namespace game {

/// The answers below each other, as wide as its own widget. They are `most` high, and lower when the widget has less
/// room for all of them.
class AnswerColumn : public engine::Layout {
public:
    int least = 72, most = 94;
    float gap = 14;
    /// So many answers have room, whether they are there or not, so that those that are don't depend on it.
    int places = 4;

    static constexpr auto Fields() {
        using C = AnswerColumn;
        return CombinedFields(Layout::Fields(),
                              ListFields(engine::Field("least", &C::least), engine::Field("most", &C::most),
                                         engine::Field("gap", &C::gap), engine::Field("places", &C::places)));
    }

protected:
    void Arrange(const std::vector<engine::Object*>& children) override;
    void LateFrame() override;

private:
    engine::Rect arrangedIn_;
};

}  // namespace game
