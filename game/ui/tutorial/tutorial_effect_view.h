#pragma once

#include <map>
#include <optional>

#include "engine/widgets/panel.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

/// The base of the views that draw one highlight style. Each widget of the style has an effect object, which is made in
/// the frame after its event, placed anew in every frame, hidden while the widget is, and gone once the style's event no
/// longer lists the widget.
///
/// An effect that fails takes all highlights of its widget away, and so does a widget that was destroyed.
///
/// All children are destroyed at the start: templates belong elsewhere.
class TutorialEffectView : public engine::Component {
public:
    using Widget = TutorialService::Widget;

    void init();
    void SetButton(const Widget& widget, const HighlightSettings& settings);
    void RemoveExcludedButtons(const Set<Widget>& widgets);
    void RegisterObject(const Widget& widget, engine::Object& effect);
    /// Puts an effect just in front of its widget, or of the mask round it: all of one level share a panel.
    void SetPanelDepth(const engine::Widget& widget, engine::Object& effect);

    /// Where a way first crosses the edge of a widget, seen along z; none when it doesn't.
    static std::optional<engine::Vec3> GetIntersection(const engine::Widget& widget, engine::Vec3 start, engine::Vec3 end);
    /// Where it crosses the edge between two corners.
    static std::optional<engine::Vec3> EdgePoint(engine::Vec3 center, engine::Vec3 endPoint, engine::Vec3 corner1,
                                                 engine::Vec3 corner2);

protected:
    /// Throws when it can't be made.
    virtual engine::Object& CreateEffect(const Widget& widget, const HighlightSettings& settings) = 0;
    virtual void ReconfigureEffect(const Widget& widget, engine::Object& effect, const HighlightSettings& settings) = 0;

    void Frame() override;

    /// Takes over a style's widgets. Settings of another kind than the view's count as none.
    template <class Record>
    void Follow(HighlightStyle style) {
        Set<Widget> present;
        for (const auto& [widget, settings] : TutorialService::Instance().highlights(style)) {
            SetButton(widget, std::holds_alternative<Record>(settings) ? settings : HighlightSettings());
            present.Add(widget);
        }
        RemoveExcludedButtons(present);
    }
    template <class Record>
    static Record SettingsOr(const HighlightSettings& settings, const Record& otherwise) {
        const Record* own = std::get_if<Record>(&settings);
        return own ? *own : otherwise;
    }
    /// A copy of a template as a child of `parent`. Throws when the template isn't set.
    static engine::Object& AddCopy(engine::Object& parent, const engine::Ref<engine::Object>& original);

private:
    void ShowEffect(const Widget& widget, const HighlightSettings& settings);
    void Drop(const Widget& widget);

    Dictionary<Widget, engine::Ref<engine::Object>> effects;
    Dictionary<Widget, HighlightSettings> configs;
    std::map<std::pair<engine::Band, int>, engine::Ref<engine::Object>> panels;
};

/// What shows where a widget lies: a button made of several pictures has one of them as its face.
const engine::Widget& FaceOf(const engine::Widget& widget);
/// A length in the world as a widget's size below something of this scale, rounded up.
int ToUnits(float length, float scale);
/// The turn about the depth axis that brings an object's up onto a direction.
engine::Quat TurnUpTo(engine::Vec3 direction);

}  // namespace game
