#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/layout/scroll_bar.h"

namespace game {

/// Lets two arrow buttons move the first scroll bar on its object or below it.
class ScrollBarHelper : public engine::Component {
public:
    // Either may be none.
    engine::Ref<engine::Button> upArrow;
    engine::Ref<engine::Button> downArrow;

    void ScrollUpArrow();
    void ScrollDownArrow();

    static constexpr auto Fields() {
        return ListFields(engine::Field("upArrow", &ScrollBarHelper::upArrow),
                          engine::Field("downArrow", &ScrollBarHelper::downArrow));
    }

protected:
    void Start() override;

private:
    engine::Ref<engine::ScrollBar> scrollbar_;
};

}  // namespace game
