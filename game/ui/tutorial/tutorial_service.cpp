/*
 * Keeps, for each style, the highlighted widgets with their settings, and raises an event after
 * each change. A list of words is checked and converted first, then goes to the overload that
 * takes an id, which looks up the widget and ends in AddHighlight or Remove. The store is changed
 * before its event is raised, so a listener that reads it back sees the new state. Remove and
 * Clear let every announcement run and only then throw the first failure.
 */
#include "game/ui/tutorial/tutorial_service.h"

#include <stdexcept>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/core/math.h"
#include "engine/text/number.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/core/events/dispatcher.h"
#include "game/ui/input/button_press_view.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/tutorial/tutorial_service_event.h"
#include "game/ui/widget_service.h"

namespace game {

namespace {

// The constructor makes the entries from this list and Clear announces by it. A new style needs a
// place here as well as a case in Announce, or Clear would empty it without telling the views.
constexpr HighlightStyle kStyles[] = {HighlightStyle::ARROW, HighlightStyle::PARTICLES, HighlightStyle::MODAL,
                                      HighlightStyle::LABEL, HighlightStyle::PRESS};

void Announce(HighlightStyle style) {
    using Event = TutorialServiceEvent;
    const auto raise = [](std::string_view event) { Dispatcher::Instance().Dispatch(event); };
    switch (style) {
        case HighlightStyle::ARROW: return raise(Event::ARROW);
        case HighlightStyle::PARTICLES: return raise(Event::PARTICLES);
        case HighlightStyle::MODAL: return raise(Event::MODAL);
        case HighlightStyle::LABEL: return raise(Event::LABEL);
        case HighlightStyle::PRESS: return raise(Event::PRESS);
    }
}

/// One listener that fails must not keep the others from hearing: its failure is thrown at the end.
class Announcements {
public:
    template <class Step>
    void Run(Step&& step) {
        try {
            step();
        } catch (...) {
            // Only the first failure is kept; later ones are dropped.
            if (!failure_) failure_ = std::current_exception();
        }
    }
    // Has to be called after the last Run, since a failure that was caught there is otherwise lost
    // without a trace.
    void Finish() const {
        if (failure_) std::rethrow_exception(failure_);
    }

private:
    std::exception_ptr failure_;
};

constexpr std::string_view kNoArgs = "Must provide args to TARN.QRT.Tutorial.TutorialService";

/// Logs what is wrong with the number of words.
bool HasArgs(const TutorialService::Args& args, size_t least, size_t most, std::string_view noArgs, std::string_view usage) {
    // This comes first because the usage message below reads args[0]. Both limits count the
    // command's own word, so 2 and 2 mean exactly one word after it.
    if (args.empty()) {
        engine::Log::Error("{}", noArgs);
        return false;
    }
    if (args.size() >= least && args.size() <= most) return true;
    engine::Log::Error("Incorrect number of args\nUsage: {}{}", args[0], usage);
    return false;
}

float ToNumber(const std::string& word) {
    const std::optional<float> number = engine::text::ParseFloat(word);
    // Infinity and NaN are refused like plain text, so an angle or offset from a script is always
    // finite.
    if (!number || !std::isfinite(*number)) throw std::invalid_argument("\"" + word + "\" is no number");
    return *number;
}

// "90" becomes about 1.571.
float ToRadians(const std::string& degrees) { return ToNumber(degrees) * engine::kDegreesToRadians; }

/// Letter case counts.
template <class E>
E ToMember(const std::string& word) {
    const engine::EnumInfo& info = engine::EnumInfoOf<E>();
    const std::optional<int64_t> number = info.NumberOf(word);
    // The number is turned back into its name and compared with the word. This way "fill" is
    // refused for FILL even if the lookup accepts it.
    if (!number || info.NameOf(*number) != word) throw std::invalid_argument("there is no \"" + word + "\"");
    return E(*number);
}

TutorialService::Widget FindWidget(std::string_view id) { return WidgetService::Instance().Get(id); }

}  // namespace

TutorialService& TutorialService::Instance() { return engine::Single<TutorialService>(); }

TutorialService::TutorialService() {
    // Indexing creates the empty entry. As all styles exist from the start, a listener that adds a
    // highlight while Remove loops over highlights_ doesn't add a style to it.
    for (const HighlightStyle style : kStyles) highlights_[style];
}

const TutorialService::Highlights& TutorialService::highlights(HighlightStyle style) const {
    // Static, because the method returns a reference that must outlive the call. The const lookup
    // also creates no entry for a style that has none.
    static const Highlights none;
    const Highlights* found = highlights_.Find(style);
    return found ? *found : none;
}

void TutorialService::AddHighlight(HighlightStyle style, const Widget& widget, HighlightSettings settings) {
    if (!widget) {
        engine::Log::Error("Trying to highlight null widget");
        return;
    }
    // Stored before the event. If a listener throws, the exception goes to the caller and the
    // highlight stays.
    highlights_[style].insert_or_assign(widget, std::move(settings));
    Announce(style);
}

void TutorialService::Remove(const Widget& given) {
    // The caller may have it from the very entry that goes.
    const Widget widget = given;
    // AddHighlight tests the widget itself, this tests only whether the reference was ever set: a
    // destroyed widget has to get through here to be taken out.
    if (!widget.IsSet()) return;
    Announcements announcements;
    // Only styles that held the widget are announced, each right after its own removal. For a
    // widget in ARROW and LABEL, the listener of the first event can still find it under the other
    // style.
    for (auto& [style, widgets] : highlights_)
        if (widgets.Remove(widget)) announcements.Run([&] { Announce(style); });
    announcements.Finish();
}

void TutorialService::Clear() {
    // Unlike in Remove, all styles are emptied before the first event, so no listener sees a
    // half-cleared store.
    for (auto& [style, widgets] : highlights_) widgets.clear();
    Announcements announcements;
    // Styles that were empty already are announced too.
    for (const HighlightStyle style : kStyles) announcements.Run([&] { Announce(style); });
    announcements.Run([&] { SetBlockClicks(false); });
    announcements.Finish();
}

void TutorialService::SetBlockClicks(bool block) {
    // There is no comparison with the old value, so setting the same one again raises the event
    // again.
    blockClicks_ = block;
    Dispatcher::Instance().Dispatch(TutorialServiceEvent::BLOCK_CLICKS_CHANGED);
}

// By id

void TutorialService::Arrow(std::string_view id, const ArrowVO& settings) {
    // An empty reference is left to AddHighlight, which logs it without the id and stores nothing.
    AddHighlight(HighlightStyle::ARROW, FindWidget(id), settings);
}
void TutorialService::Particles(std::string_view id, const ParticlesVO& settings) {
    AddHighlight(HighlightStyle::PARTICLES, FindWidget(id), settings);
}
void TutorialService::Text(std::string_view id, const TextBoxVO& settings) {
    AddHighlight(HighlightStyle::LABEL, FindWidget(id), settings);
}

void TutorialService::Modal(std::string_view id) {
    const Widget widget = FindWidget(id);
    if (!widget) {
        engine::Log::Warning("Could not find widget: {}", id);
        return;
    }
    // Without settings the entry holds std::monostate.
    AddHighlight(HighlightStyle::MODAL, widget);
}

// For an unset reference Remove returns at once, with neither an event nor a log entry.
void TutorialService::Clear(std::string_view id) { Remove(FindWidget(id)); }

void TutorialService::ClearOnPress(std::string_view id) {
    const Widget widget = FindWidget(id);
    if (!widget) {
        engine::Log::Warning("Could not find widget: {}", id);
        return;
    }
    engine::Object& object = widget->object();
    if (!object.Get<engine::TouchArea>()) {
        engine::Log::Error("There is no collider on the widget: {} we can't listen for a press on it!!!", id);
        return;
    }
    // The component itself is the mark that the widget is being listened to, so a second call adds
    // no second one.
    if (object.Get<ButtonPressView>()) {
        engine::Log::Warning("Already added the button listener to: {}", id);
        return;
    }
    object.Add<ButtonPressView>().widget = widget;
    // All refusals lie above, so a refused widget gets neither the component nor the PRESS entry.
    AddHighlight(HighlightStyle::PRESS, widget);
}

void TutorialService::ShowMenu(std::string_view id) { MenuService::Instance().Show(id); }
void TutorialService::HideMenu(std::string_view id) { MenuService::Instance().Hide(id); }

// For scripts

void TutorialService::Arrow(const Args& args) {
    if (!HasArgs(args, 2, 4, "TutorialService: Must provide args for arrow", " [widget name] [angle degrees] [offset]")) return;
    ArrowVO settings;
    // All words are converted before the call at the end, so one that throws leaves the store as
    // it was. Left-out words keep the record's defaults: with only a widget name, angle and offset
    // are 0 and are still passed on as an ArrowVO. The words "arrow", "shop", "90", "1" give about
    // 1.571 radians and offset 1, the widget's edge.
    if (args.size() > 2) settings.angle = ToRadians(args[2]);
    if (args.size() > 3) settings.offset = ToNumber(args[3]);
    Arrow(args[1], settings);
}

void TutorialService::Particles(const Args& args) {
    if (!HasArgs(args, 2, 4, kNoArgs, " [widget name] [fill: FILL EDGE] [shape: RECT CIRCLE]")) return;
    ParticlesVO settings;
    if (args.size() > 2) settings.fill = ToMember<ParticleFill>(args[2]);
    if (args.size() > 3) settings.shape = ToMember<ParticleShape>(args[3]);
    Particles(args[1], settings);
}

void TutorialService::Text(const Args& args) {
    // There is no upper limit, because all words from the fifth on belong to the text.
    if (!HasArgs(args, 2, args.max_size(), kNoArgs, " [widget name] [angle degrees] [offset] [string]")) return;
    TextBoxVO settings;
    if (args.size() > 2) settings.angle = ToRadians(args[2]);
    if (args.size() > 3) settings.offset = ToNumber(args[3]);
    // Each word is followed by a space, the last one too: "Tap" and "here" give "Tap here ".
    for (size_t i = 4; i < args.size(); ++i) settings.text += args[i] + " ";
    // Five words are the least that contain a text: command, widget, angle, offset and one word of
    // it.
    if (args.size() < 5) settings.text = "<Empty>";
    Text(args[1], settings);
}

void TutorialService::Modal(const Args& args) {
    if (HasArgs(args, 2, 2, "TutorialService: Must provide args for modal", " [widget name]")) Modal(args[1]);
}
void TutorialService::Clear(const Args& args) {
    if (HasArgs(args, 2, 2, "TutorialService: Must provide args to clear", " [widget name]")) Clear(args[1]);
}
void TutorialService::ClearOnPress(const Args& args) {
    if (HasArgs(args, 2, 2, kNoArgs, " [widget name]")) ClearOnPress(args[1]);
}
void TutorialService::ShowMenu(const Args& args) {
    if (HasArgs(args, 2, 2, "Must provide args to show menu", " [menu name]")) ShowMenu(args[1]);
}
void TutorialService::HideMenu(const Args& args) {
    if (HasArgs(args, 2, 2, "Must provide args to hide menu", " [menu name]")) HideMenu(args[1]);
}

}  // namespace game
