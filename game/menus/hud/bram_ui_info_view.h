/*
 * Declares a menu view that checks its labels in init, fills them through SetupInfo and later
 * refreshes the server label alone through UpdateServerText.
 */
#pragma once

#include "engine/widgets/label.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// For support: the session, the version, and how the save's remote copy is.
class BramUIInfoView : public BaseMenuView {
public:
    engine::Ref<engine::Label> idLabel, versionLabel, serverLabel;

    void init() override;
    void SetupInfo(const std::string& deviceId, const std::string& versionString);
    void UpdateServerText();

    static constexpr auto Fields() {
        using engine::Field;
        using V = BramUIInfoView;
        // The base view's fields are joined in; a list of these three alone would leave them out.
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(Field("idLabel", &V::idLabel), Field("versionLabel", &V::versionLabel),
                                         Field("serverLabel", &V::serverLabel)));
    }

protected:
    void Start() override;
};

}  // namespace game
