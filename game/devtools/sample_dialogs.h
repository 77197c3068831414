#pragma once

#include "engine/widgets/button.h"

namespace game {

/// The button beside it shows one popup after another, for scenes that show what they look like.
class SampleDialogs : public engine::Component {
public:
    struct Dialog {
        std::string popup, message, yes, no;

        static constexpr auto Fields() {
            return ListFields(engine::Field("popup", &Dialog::popup), engine::Field("message", &Dialog::message),
                              engine::Field("yes", &Dialog::yes), engine::Field("no", &Dialog::no));
        }
    };
    std::vector<Dialog> dialogs;

    static constexpr auto Fields() { return ListFields(engine::Field("dialogs", &SampleDialogs::dialogs)); }

protected:
    void Start() override;

private:
    void ShowNext();

    size_t next_ = 0;
};

}  // namespace game
