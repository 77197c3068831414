#pragma once

#include "engine/widgets/input_field.h"

namespace game {

/// The button beside it shows what was typed into a password field, until the next press or until the field is left by
/// its page.
class PasswordEye : public engine::Component {
public:
    engine::Ref<engine::InputField> input;

    static constexpr auto Fields() { return ListFields(engine::Field("input", &PasswordEye::input)); }

protected:
    void Start() override;
    void Disabled() override;

private:
    void OnClick();
};

}  // namespace game
