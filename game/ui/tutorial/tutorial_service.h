#pragma once

#include <vector>

#include "engine/widgets/widget.h"
#include "game/core/store/collections.h"
#include "game/ui/tutorial/tutorial_settings.h"

namespace game {

/// What the tutorial points at. It draws nothing: the effect views follow its events, see `TutorialServiceEvent`, and have
/// reacted when a call returns. Changing a style inside a listener of its own event throws.
///
/// Widgets are held by their identity, so a destroyed one can still be removed.
///
/// The operations that take a list are for scripts and the console. The list's first word names the command; angles are in
/// degrees. A wrong number of words is logged, a word that doesn't convert throws `std::invalid_argument`, and nothing is
/// highlighted then.
class TutorialService {
public:
    using Widget = engine::Ref<engine::Widget>;
    using Highlights = Dictionary<Widget, HighlightSettings>;
    using Args = std::vector<std::string>;

    static TutorialService& Instance();
    TutorialService();

    /// Again for a widget of the style, it replaces the settings.
    void AddHighlight(HighlightStyle style, const Widget& widget, HighlightSettings settings = {});
    /// From every style.
    void Remove(const Widget& widget);
    void RemoveHighlight(const Widget& widget) { Remove(widget); }
    /// All highlights, and the blocking of clicks.
    void Clear();

    /// By style; the widgets in the order in which they were added.
    const Dictionary<HighlightStyle, Highlights>& highlights() const { return highlights_; }
    const Highlights& highlights(HighlightStyle style) const;

    /// Stops all touches, those on highlighted widgets too.
    bool blockClicks() const { return blockClicks_; }
    void SetBlockClicks(bool block);
    void BlockClicks() { SetBlockClicks(true); }
    void UnblockClicks() { SetBlockClicks(false); }

    // Widgets by their id in `WidgetService`.
    void Arrow(std::string_view id, const ArrowVO& settings);
    void Particles(std::string_view id, const ParticlesVO& settings);
    void Text(std::string_view id, const TextBoxVO& settings);
    void Modal(std::string_view id);
    void Clear(std::string_view id);
    void ButtonPress(std::string_view id) { Clear(id); }
    /// The widget's first press removes all its highlights. It needs a `TouchArea`.
    void ClearOnPress(std::string_view id);

    void ShowMenu(std::string_view id);
    void HideMenu(std::string_view id);

    void Arrow(const Args& args);
    void Particles(const Args& args);
    void Text(const Args& args);
    void Modal(const Args& args);
    void Clear(const Args& args);
    void ClearOnPress(const Args& args);
    void ShowMenu(const Args& args);
    void HideMenu(const Args& args);

private:
    Dictionary<HighlightStyle, Highlights> highlights_;
    bool blockClicks_ = false;
};

}  // namespace game
