#pragma once

#include "engine/render/light.h"

namespace game {

/// Beside a sun of its own, below what moves the camera: lights who speaks from the camera's side, whatever stands
/// between them and the day's sun. The light comes and goes softly, but is there at once where the picture is cut.
class FaceLight : public engine::Component {
public:
    /// After the rigs.
    static constexpr int kLateOrder = 20;

    /// Seconds.
    float fadeTime = 0.6f;

    /// None for nobody.
    void Show(engine::Object* speaker) { shown_ = speaker; }

    static constexpr auto Fields() { return ListFields(engine::Field("fadeTime", &FaceLight::fadeTime)); }

protected:
    void Start() override;
    void LateFrame() override;
    void Disabled() override { Release(); }

private:
    /// What shines on the face without this light; black in the shade.
    struct Daylight {
        engine::Quat rotation;
        engine::Color color;
    };

    void Take(engine::Object& speaker);
    void Release();
    Daylight DaylightOn(engine::Vec3 face) const;

    engine::Ref<engine::Light> light_;
    engine::Color color_;
    engine::Ref<engine::Object> shown_;
    /// Who is still lit.
    engine::Ref<engine::Object> speaker_;
    /// What is drawn of the speaker, with the layer that it belongs on.
    std::vector<std::pair<engine::Ref<engine::Object>, int>> drawn_;
    engine::Quat front_;
    float part_ = 0;
    engine::Vec3 eye_;
};

}  // namespace game
