/*
 * Points out a widget through the tutorial service, or blocks touches and lets them through. Kinds
 * other than "modal" end the element within the same call. "modal" listens for changes of the
 * press highlights and ends once its widget is no longer among them. `Abort` stops that listening,
 * and `LetGo` takes back what a run may have left on the screen.
 */
#include "game/adventure/actions/script_action_highlight.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/store/conversion.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/tutorial/tutorial_service_event.h"
#include "game/ui/widget_service.h"

namespace game {

using engine::Bind;
using engine::Log;

ScriptActionHighlight::ScriptActionHighlight(const ScriptActionArguments& arguments)
    : name(arguments.params[0].String), highlight(engine::text::Lower(arguments.params[1].String)),
      param3(arguments.params[2].String), param4(arguments.params[3].String),
      param5(arguments.params[4].ScriptContent()), targetActor(arguments.actor) {}

bool ScriptActionHighlight::Execute() {
    // Stays true if `Point` throws, so a mistake in the content ends the element instead of
    // stopping the script.
    bool isDone = true;
    try {
        isDone = Point();
    } catch (const std::invalid_argument& error) {
        const auto element = scriptElement.lock();
        Log::Warning("CONTENT WARNING: {} ({})", error.what(), element ? element->PlaceOf() : "");
    }
    if (isDone) Finish();
    return true;
}

bool ScriptActionHighlight::Point() {
    TutorialService& tutorial = TutorialService::Instance();
    if (highlight == "block") {
        // Without a third cell the block is switched over; a word that can't be read as a bool
        // lifts it.
        tutorial.SetBlockClicks(param3.empty() ? !tutorial.blockClicks() : ParseBool(param3).value_or(false));
        return true;
    }
    widget = WidgetService::Instance().Get(name);
    if (highlight == "clear") {
        tutorial.RemoveHighlight(widget);
        return true;
    }

    // Empty words are left out and later ones move up: with no `param3`, `param4` comes right
    // behind the name.
    TutorialService::Args args{"highlight", name};
    for (const std::string& word : {param3, param4, Text()})
        if (!word.empty()) args.push_back(word);
    if (highlight == "arrow") {
        tutorial.Arrow(args);
    } else if (highlight == "particles") {
        tutorial.Particles(args);
    } else if (highlight == "label") {
        tutorial.Text(args);
    } else if (highlight == "modal") {
        if (!widget || widget->IsShown()) tutorial.ClearOnPress(name);
        // Without a press highlight on the widget no press would ever end the wait, so the script
        // goes on.
        if (!tutorial.highlights(HighlightStyle::PRESS).Has(widget)) {
            Log::Warning("ScriptActionHighlight: Nobody could press {}, so the script doesn't wait for it", name);
            return true;
        }
        Listen(TutorialServiceEvent::PRESS, Bind<&ScriptActionHighlight::OnPressChanged>(Shared()));
        tutorial.Modal(args);
        return false;
    } else if (highlight != "press") {
        Log::Warning("ScriptActionHighlight: There is no highlight \"{}\"", highlight);
    }
    return true;
}

std::string ScriptActionHighlight::Text() const {
    if (!param5) return {};
    // A speaker or addressee who isn't known counts as male when the text is chosen.
    const bool speakerMale = !targetActor || targetActor->isMale();
    const bool targetMale = !param5->targetActor || param5->targetActor->isMale();
    return param5->textByKind(speakerMale, targetMale);
}

void ScriptActionHighlight::OnPressChanged() {
    // The event doesn't say whose highlight changed, so it may be about another widget.
    if (TutorialService::Instance().highlights(HighlightStyle::PRESS).Has(widget)) return;
    StopListening(TutorialServiceEvent::PRESS, Bind<&ScriptActionHighlight::OnPressChanged>(Shared()));
    // Not within the event: the next element may highlight something too.
    EventTimerService::RunOnce(DuringThisRun(Bind<&ScriptActionBase::Finish>(shared_from_this())), 0);
}

void ScriptActionHighlight::Abort() {
    // Comes first, so that a finish already waiting in a timer does nothing.
    ScriptActionBase::Abort();
    StopListening(TutorialServiceEvent::PRESS, Bind<&ScriptActionHighlight::OnPressChanged>(Shared()));
}

void ScriptActionHighlight::LetGo() {
    // One that never ran must not lift a block or remove a highlight that another action has set.
    if (!hasRun()) return;
    if (highlight == "block")
        TutorialService::Instance().SetBlockClicks(false);
    else if (widget)
        TutorialService::Instance().RemoveHighlight(widget);
}

}  // namespace game
