#pragma once

#include "engine/widgets/texture_view.h"
#include "game/learning/resources/resource_requirement.h"
#include "game/ui/popups/confirm_view.h"

namespace game {

struct ResultPopupParameters : ConfirmParameters {
    std::shared_ptr<ResourceRequirement> reward;
};

/// A dialog that shows what the player gets, and goes by itself after a while.
class ResultPopupView : public ConfirmView {
public:
    engine::Ref<engine::TextureView> icon;
    engine::Ref<engine::Label> count;
    /// In seconds.
    float lifetime = 3;

    void init() override;
    /// Takes `ResultPopupParameters`, and without a reward any `ConfirmParameters`.
    void SetParams(const engine::Value& parameters) override;

    static constexpr auto Fields() {
        using engine::Field;
        return CombinedFields(ConfirmView::Fields(),
                              ListFields(Field("icon", &ResultPopupView::icon), Field("count", &ResultPopupView::count),
                                         Field("lifetime", &ResultPopupView::lifetime)));
    }

protected:
    void Frame() override;

private:
    float timer_ = 0;
    std::string iconUrl_;
};

}  // namespace game
