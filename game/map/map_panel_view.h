#pragma once

#include "engine/widgets/layout/scroll_view.h"
#include "game/map/map_elements.h"
#include "game/map/places/adventure_button_view.h"

namespace game {

/// A page of the map: lays the activities of the player's skill level on the places of its paths, calls the player to
/// the next one of each, and moves to the place that the map's model asks for. When the player is back, or was brought to
/// a place at once, it goes on to the call to the next page if that isn't in sight.
class MapPanelView : public BaseMenuView {
public:
    using Ids = List<std::string>;

    void init() override;

    void OnAdventuresChanged();
    /// One list for each path, and the activity of the place beside them.
    void SetData(const List<Ids>& adventures, const std::string& rootAdventure);
    void SetHighlight();

    /// Both do nothing for an activity that isn't on this page. They go sideways only, and not past the paper's ends.
    void CenterOn(const std::string& adventure);
    void ForceCenter(const std::string& adventure);
    void ShowTransition(const std::string& from, const std::string& to);
    /// Whether the whole button of an activity's place is on the screen.
    bool IsInSight(const std::string& adventure) const;
    static bool IsInSight(const engine::Widget& widget);

    /// Seconds that `CenterOn` takes.
    float tweenTime = 1;

    const Dictionary<std::string, engine::Ref<AdventureButtonView>>& buttonMap() const { return buttonMap_; }

protected:
    void Start() override;
    void Enabled() override;
    void Frame() override;

private:
    using Button = engine::Ref<AdventureButtonView>;
    struct Path {
        engine::Ref<MapDifficultyPath> path;
        List<Button> buttons;
    };

    /// The picture covers the screen.
    void FitPaper();
    void FindButtons();
    void SetButtons(const List<Ids>& adventures, const std::string& rootAdventure);
    void Register(AdventureButtonView& button, const std::string& adventure);
    AdventureButtonView* Find(const std::string& adventure) const;
    /// The way that brings a thing on the paper to the screen's middle, in the world.
    engine::Vec2 CurrentOffset(const engine::Object& thing) const;
    void MoveBy(float way);
    void Center(const engine::Object& thing);
    void GlideTo(const engine::Object& thing);
    void Glide();
    void FindTheWayOn();
    void OnTransition(const std::shared_ptr<Array<std::string>>& ids);

    Button root_;
    /// In the order of the scene.
    List<Path> paths_;
    Dictionary<std::string, Button> buttonMap_;
    engine::Ref<engine::ScrollView> scrollView_;

    /// What was brought to the middle last, and for which screen.
    engine::Ref<const engine::Object> center_;
    uint32_t screen_ = 0;
    uint32_t paperFor_ = 0;
    bool isLaid_ = true;

    bool tweening_ = false;
    float tweenTimer_ = 0;
    engine::Vec2 tweenFrom_, currentPos_;
    engine::Ref<const engine::Object> tweenTo_;
    /// Seconds until it looks for the way on; 0 when it doesn't.
    float wayOnIn_ = 0;
};

}  // namespace game
