#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/popup_list.h"
#include "engine/widgets/progress_bar.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"

namespace game {

/// Lets the player choose the microphone, in the popup list beside it.
class MicrophoneDevices : public engine::Component {
protected:
    void Start() override;

private:
    void OnDevices();
    void OnSelect();

    engine::Ref<engine::PopupList> popup_;
};

/// Shows on the label beside it which microphone is chosen, or that there is none.
class MicrophoneLabel : public engine::Component {
public:
    /// The store's key of the text that says so.
    std::string messageKey = StringTable::KeyOf(TextIds::noMicDetected);

    static constexpr auto Fields() { return ListFields(engine::Field("messageKey", &MicrophoneLabel::messageKey)); }

protected:
    void Start() override;

private:
    void Update();

    engine::Ref<engine::Label> label_;
};

/// Shows on the bar beside it how loud it is.
class MicrophoneVolume : public engine::Component {
protected:
    void Start() override;

private:
    void OnVolume(float volume);

    engine::Ref<engine::ProgressBar> bar_;
};

/// Asks the player for the microphone, where the system wants that.
class PermissionHelper : public engine::Component {
protected:
    void Start() override { Run(Ask()); }

private:
    engine::Routine Ask();
};

}  // namespace game
