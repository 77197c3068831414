#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The hidden menu "secret_qa", where testers unlock their tools with a password. It closes whatever was typed.
class SecrectQaMenuView : public BaseMenuView {
public:
    engine::Ref<engine::InputField> input;
    engine::Ref<engine::Button> backgroundClose;

    void init() override;
    void OnPasswordSubmit();
    void OnBackgroundClose() { Hide(); }

    static constexpr auto Fields() {
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(engine::Field("input", &SecrectQaMenuView::input),
                                         engine::Field("backgroundClose", &SecrectQaMenuView::backgroundClose)));
    }

protected:
    void Start() override;
};

}  // namespace game
