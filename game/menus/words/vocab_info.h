#pragma once

#include "engine/audio/audio_source.h"
#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/ui/pictures/ui_track_3d_position.h"

namespace game {

/// A picture that stands in a scene, and has a word: a tap shows it on the `VocabInfoLabel`, and says it.
class VocabInfo : public engine::Component, public engine::TouchTarget {
public:
    /// Of the word in the word book.
    std::string infoId, description;
    float width = 0;

    /// From the place of the tap, in the world.
    static constexpr engine::Vec3 labelOffset{0, 0.075f, 0};

    void OnClick() override;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("infoId", &VocabInfo::infoId), Field("description", &VocabInfo::description),
                          Field("width", &VocabInfo::width));
    }
};

/// The one label that all of them share. It hangs where the picture was tapped, by the `UITrack3DPosition` beside it,
/// and goes again after a while.
class VocabInfoLabel : public engine::Component {
public:
    engine::Ref<engine::Label> uiTextLabel;

    void Show(const VocabInfo& info);

    static constexpr auto Fields() { return ListFields(engine::Field("uiTextLabel", &VocabInfoLabel::uiTextLabel)); }

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;

private:
    engine::Ref<const VocabInfo> current_;
    /// On the picture.
    engine::Vec2 tapped_;
    engine::Ref<UITrack3DPosition> track3DPosition_;
    engine::Ref<engine::AudioSource> voice_;
    double until_ = 0;
};

}  // namespace game
