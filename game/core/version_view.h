#pragma once

#include "engine/widgets/label.h"

namespace game {

struct VersionEvents {
    static constexpr std::string_view COLOR_CHANGED = "Version.COLOR_CHANGED";
};

/// Shows the environment's name and the version on a label, if the setting "env.showVersion" is on.
class VersionView : public engine::Component {
public:
    engine::Ref<engine::Label> label_version;

    void OnVersionSet();
    void SetVersion(const std::string& text, bool visible);

    static constexpr auto Fields() { return ListFields(engine::Field("label_version", &VersionView::label_version)); }

protected:
    void Start() override;
};

}  // namespace game
