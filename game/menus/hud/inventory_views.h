#pragma once

#include <deque>

#include "engine/widgets/label.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/tween.h"
#include "game/learning/resources/inventory_doober_data.h"
#include "game/ui/menus/flag_menu_view.h"

/// The player's bag: its button, what flies into it, and the panel from which a thing is handed over.
namespace game {

/// The parts of something that flies into the bag. Both tweens end where the template says.
class DooberViewMembers : public engine::Component {
public:
    engine::Ref<engine::Label> lable;
    engine::Ref<engine::TextureView> texture;
    engine::Ref<engine::TweenPosition> tweenX, tweenY;

    static constexpr auto Fields() {
        using engine::Field;
        using V = DooberViewMembers;
        return ListFields(Field("lable", &V::lable), Field("texture", &V::texture), Field("tweenX", &V::tweenX),
                          Field("tweenY", &V::tweenY));
    }
};

/// Marks the place in the scene.
class BramUIInventoryButtonDoober : public engine::Component {
public:
    static constexpr auto Fields() { return engine::ListFields(); }
};

/// While something flies in, it is seen whatever its flag says.
class BramUIInventoryButtonView : public FlagMenuView {
public:
    static constexpr std::string_view PRESSED_INVENTORY = "BramUIInventoryButtonView.PRESSED_INVENTORY";
    engine::Ref<engine::Button> invButton;
    engine::Ref<engine::Object> dooberContainer, doober_template;

    void init() override;
    void OnInv();
    /// One after another.
    void CreateDoober(const std::shared_ptr<InventoryDooberData>& data);

    static constexpr auto Fields() {
        using engine::Field;
        using V = BramUIInventoryButtonView;
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(Field("invButton", &V::invButton), Field("dooberContainer", &V::dooberContainer),
                                         Field("doober_template", &V::doober_template)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::INV_BUTTON_VISIBLE; }
    void Start() override;
    void OnVisibilityChange(bool visible) override;

private:
    void Play(const InventoryDooberData& data);
    void OnAnimFinishedHandler();

    std::deque<std::shared_ptr<InventoryDooberData>> _doobers;
    engine::Ref<engine::Tween> _activeDoober;
};

/// Says which thing was tapped in "runtime.inventory.added_item"; the adventure listens while it asks for one, and until
/// then there is no button that would close the bag.
class BramUIInventoryView : public FlagMenuView {
public:
    static constexpr std::string_view INVENTORY_VIEW_SELECTED = "BramUIInventoryView.INVENTORY_SELECTED";
    engine::Ref<engine::Grid> stepListGrid;
    /// With a label for the number, a texture and a `UIClickIndex`. A second label shows the name.
    engine::Ref<engine::Object> InvItemTemplate;
    /// Shown while nothing is in the bag. May be missing.
    engine::Ref<engine::Object> nothing;

    void init() override;
    void ShowById(bool isShown) override;
    void drawInv();

    static constexpr auto Fields() {
        return CombinedFields(FlagMenuView::Fields(),
                              ListFields(engine::Field("stepListGrid", &BramUIInventoryView::stepListGrid),
                                         engine::Field("InvItemTemplate", &BramUIInventoryView::InvItemTemplate),
                                         engine::Field("nothing", &BramUIInventoryView::nothing)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::INV_PANEL_VISIBLE; }
    void Start() override;
    void Frame() override;
    void OnVisibilityChange(bool visible) override;

private:
    void OnCountChanged(const std::string& id);
    void OnLanguageApplied();
    void OnExploring(bool isExploring);
    void ShowLock(bool isLocked);
    void ShowUse(engine::Object& item) const;
    void _handleClick(const std::string& id);

    engine::Ref<engine::ScrollView> stepScrollView;
    bool isLocked_ = false;
};

/// On a button that opens the bag: how many things are in it.
class BagCountView : public engine::Component {
public:
    /// Hidden while the bag is empty.
    engine::Ref<engine::Object> badge;
    engine::Ref<engine::Label> label;

    void Refresh();

    static constexpr auto Fields() {
        return ListFields(engine::Field("badge", &BagCountView::badge), engine::Field("label", &BagCountView::label));
    }

protected:
    void Start() override;
};

}  // namespace game
