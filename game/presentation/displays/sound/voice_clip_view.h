#pragma once

#include "engine/audio/audio_source.h"

namespace game {

/// Says the adventure's last line, and tells with "ADV.RESPONSE_AUDIO_COMPLETE" when it is over; at once when there is
/// nothing to hear.
class VoiceClipView : public engine::Component {
public:
    void PlayClip();
    void onReplay();
    /// Somebody else is to be heard.
    void StopPlaying();

protected:
    void Start() override;
    void Frame() override;

private:
    static void Complete();

    engine::Ref<engine::AudioSource> asrc_;
    bool playing_ = false;
};

}  // namespace game
