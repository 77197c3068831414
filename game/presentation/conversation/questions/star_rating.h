#pragma once

#include "engine/widgets/slider.h"

namespace game {

/// A slider that shows its value as stars. With the keyboard, arrows choose a number of them and Enter gives it.
class StarRating : public engine::Slider {
public:
    /// From the first to the last; those up to the value can be seen.
    std::vector<engine::Ref<engine::Widget>> stars;
    /// What was given can still be changed, until a button takes it: what the arrows choose is given at once.
    bool canChange = false;

    void OnKey(engine::Key key) override;
    void OnPress(bool pressed) override;
    void OnSelect(bool selected) override;

    static constexpr auto Fields() {
        return CombinedFields(Slider::Fields(), ListFields(engine::Field("stars", &StarRating::stars),
                                                              engine::Field("canChange", &StarRating::canChange)));
    }

protected:
    void Follow(float along, bool justPressed) override;
    void LateFrame() override;

private:
    int Shown() const;

    /// With the keyboard, and not given yet; 0 for none.
    int chosen_ = 0;
};

}  // namespace game
