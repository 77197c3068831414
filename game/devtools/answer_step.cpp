/*
 * Plays an adventure through the screen, for script steps and for other automatic players. Asked
 * remembers the question that was announced last, and OpenQuestion hands it out once its page can
 * be used. Answer then picks the taps or drags by the question's mode, while Walk looks for a
 * goal's mark or crosses the ground towards a thing. Nearly all waiting goes through Await, which
 * taps prompts away between two looks. Targets are mostly checked with Reach, so that something
 * lying over them counts as an obstacle. Whatever can't be done ends in a Script::Error.
 */
#include "game/devtools/answer_step.h"

#include "engine/app/script.h"
#include "engine/core/format.h"
#include "engine/device/screen.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/world.h"
#include "engine/text/number.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/adventure/actions/script_action_inventory.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/actions/script_action_menu.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_icon.h"
#include "game/adventure/quest/quest_status_view.h"
#include "game/menus/hud/inventory_views.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/conversation/conversation_ui_helper.h"
#include "game/presentation/conversation/conversation_ui_params.h"
#include "game/presentation/conversation/questions/star_rating.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/words/touch_tag_list_view.h"
#include "game/ui/menus/flag_menu_view.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/ui_click_index.h"

namespace game {

using engine::Label;
using engine::Object;
using engine::Script;
using Lines = ConversationUIParams::Lines;

namespace {

// In frames: 30 * 60 = 1800, which is half a minute at 60 frames a second.
constexpr int kPatience = 30 * 60;

/// Hears what is asked, so that the answers are known.
class Asked {
public:
    static Asked& Instance() { return engine::Single<Asked>(); }
    void Begin() {
        Dispatcher::Instance().AddListener(AdvEvent::SHOW_CONVERSATION_UI, engine::Bind<&Asked::OnQuestion>(this));
        Dispatcher::Instance().AddListener(AdvEvent::HIDE_CONVERSATION_UI, engine::Bind<&Asked::OnHidden>(this));
    }
    // Null while nothing is asked. Answer compares this pointer to tell whether a question is
    // still the same one, and clears it when done.
    std::shared_ptr<ConversationUIParams> question;

private:
    void OnQuestion(const std::shared_ptr<ConversationUIParams>& asked) { question = asked; }
    void OnHidden() { question = nullptr; }
};

/// Waits until a finger gets there.
void Tap(Script& script, const engine::Ref<const Object>& object) {
    // The name is taken first, because the object may go while the frames pass and the error still
    // has to name it.
    const std::string name = object ? object->Name() : "it";
    for (int i = 0; i < 120 && object && !Reach(*object); ++i) script.Frames(1);
    // Asked again, since the loop ends just as well when the object is gone or the 120 frames are
    // over.
    const auto place = object ? Reach(*object) : std::nullopt;
    if (!place) throw Script::Error(engine::Format("\"{}\" can't be tapped", name));
    script.Tap(*place);
}

/// The page of the question. It may go between any two taps.
class Page {
public:
    // Looked up once, when the answering starts. The Ref is checked at each use, so a page that
    // closes between two taps ends in an error and not in a dead pointer.
    Page() : page_(engine::World::Instance().FindFirst<ConversationUIHelper>()) {}
    const ConversationUIHelper* operator->() const {
        if (!page_) throw Script::Error("the question's page has gone");
        return page_.Get();
    }

private:
    engine::Ref<ConversationUIHelper> page_;
};

/// The word's tile or the answer's card: whatever below takes a finger and reads so.
Object* Reading(const Object& holder, const std::string& text) {
    // Gives the direct child that holds the label, not the label, since the child is what gets
    // tapped or dragged. Doomed children are passed over, as they are about to go, and the text
    // must match as a whole.
    for (Object* child : holder.Children()) {
        const Label* label = child->IsDoomed() ? nullptr : child->GetBelow<Label>();
        if (label && label->Text() == text) return child;
    }
    return nullptr;
}

Object& Find(const Object& holder, const std::string& text) {
    if (Object* found = Reading(holder, text)) return *found;
    throw Script::Error(engine::Format("there is no \"{}\"", text));
}

/// The player's own words as the page shows them.
struct Speaker {
    const ConversationUIParams& question;
    std::string operator()(const ScriptContentVO& line) const {
        // A question without a speaker is worded as if the speaker were male. The same rule stands
        // in Choose, so that the text matches what the page shows.
        return line.textInstructed(question.playerIsMale, !question.speaker || question.speaker->isMale());
    }
};

// Looks for the first answer of the right or the wrong list by its text, because the question
// doesn't tell which button it ended up on. Inactive buttons are skipped, for they may still carry
// a text.
void Choose(Script& script, const Page& page, const ConversationUIParams& question, bool isRight) {
    const Lines& answers = isRight ? question.correctAnswers : question.incorrectAnswers;
    const std::string text =
        answers.front()->textByKind(question.playerIsMale, !question.speaker || question.speaker->isMale());
    for (const auto& [button, label] :
         {std::pair(page->button1, page->button1Label), {page->button2, page->button2Label},
          {page->button3, page->button3Label}, {page->button4, page->button4Label}})
        if (button->object().IsActive() && label->Text() == text) return Tap(script, button->object());
    throw Script::Error(engine::Format("no answer reads \"{}\"", text));
}

void BuildSentence(Script& script, const Page& page, const ConversationUIParams& question, bool isRight) {
    // Words from an earlier attempt would stand before the new ones, so the sentence is cleared
    // first.
    if (!page->wordScrambleSentenceTable->object().Children().empty())
        Tap(script, page->wordScrambleClearButton->object());
    const Speaker text{question};
    for (const auto& word : question.correctAnswers) {
        // Looked up anew for each word, because the table may change with every tap.
        Tap(script, Find(page->wordScrambleAvailableTable->object(), text(*word)));
        script.Frames(10);
        // One word is enough for a wrong answer: of a sentence of four words, only the first is
        // placed and then submitted.
        if (!isRight) break;
    }
    Tap(script, page->wordScrambleSubmitButton->object());
}

/// A list of words may go on to the side.
void BringInReach(Script& script, const Object& word) {
    constexpr int kMostDrags = 20;
    // Gives up quietly after twenty drags, or when the word is in no visible list; the caller asks
    // Reach again and reports it.
    for (int i = 0; i < kMostDrags && !Reach(word); ++i) {
        const auto* list = word.GetAbove<engine::DropContainer>();
        const auto middle = list ? Script::Shown(list->object()) : std::nullopt;
        if (!middle) return;
        // A word to the right of the list's middle needs the content to move left, so the finger
        // goes from right to left. On a screen 1000 wide it starts 200 to the right of the middle
        // and ends 200 to the left; for a word on the left it is the other way round.
        const float side = word.Position().x > list->Get<engine::Widget>()->WorldCenter().x ? 1.0f : -1.0f;
        const engine::Vec2 way{side * float(engine::Screen::Instance().Width()) / 5, 0};
        script.Drag(*middle + way, *middle - way, 0.3);
        script.Frames(30);
    }
}

void Sort(Script& script, const Page& page, const ConversationUIParams& question, bool isRight) {
    const Speaker text{question};
    for (const auto& [title, words] : question.sortingAnswers) {
        // These words belong to no category, so there is nowhere to drag them and they stay where
        // they are.
        if (title == "distractors") continue;
        for (const auto& word : words) {
            const Object* tile = Reading(page->sortingAvailableTable->object(), text(*word));
            // It lies there since the last attempt.
            if (!tile) continue;
            BringInReach(script, *tile);
            // Measured after the list was moved, as the tile's place has changed by then. The
            // category only has to be visible, while the tile must take the finger itself.
            const auto from = Reach(*tile), to = Script::Shown(Find(page->sortingCategoryGrid->object(), title));
            if (!from || !to) throw Script::Error(engine::Format("\"{}\" can't be taken", text(*word)));
            script.Drag(*from, *to, 0.3);
            script.Frames(15);
            // For a wrong answer a single tile is sorted and the rest is left lying, which makes
            // the sorting incomplete.
            if (!isRight) return Tap(script, page->sortingSubmitButton->object());
        }
    }
    Tap(script, page->sortingSubmitButton->object());
}

void Rate(Script& script, const Page& page, int stars) {
    if (stars == 0) return Tap(script, page->ratingNAButton->object());
    const auto* row = page->ratingSlider->Get<StarRating>();
    // Stars count from one and the row from zero, so 4 taps the star at index 3. Zero was dealt
    // with above and never gets here.
    const auto place = row ? Script::Shown(row->stars.at(size_t(stars - 1))->object()) : std::nullopt;
    if (!place) throw Script::Error(engine::Format("there are no {} stars", stars));
    script.Tap(*place);
}

/// The thing that somebody asks for, which the player takes out of the bag; empty when nobody does.
std::string WantedThing() {
    const auto& element = AdvModel::Instance().activeScriptElement();
    return element && element->actionStr == ScriptActionInventory::ActionKey ? element->actionParam3Str : "";
}

/// The wanted thing in the open bag, or another one.
const Object* InBag(const std::string& wanted, bool isRight) {
    const auto* bag = engine::World::Instance().FindFirst<BramUIInventoryView>();
    if (!bag || !bag->stepListGrid) return nullptr;
    for (const Object* item : bag->stepListGrid->object().Children()) {
        const auto* click = item->IsDoomed() ? nullptr : item->GetBelow<UIClickIndex>();
        if (click && (click->stringId == wanted) == isRight && Reach(click->object())) return &click->object();
    }
    return nullptr;
}

/// Plays on until a call gives something, half a minute at most.
template <class Call>
auto Await(Script& script, const std::string& otherwise, const Call& call) {
    for (int i = 0; i < kPatience; ++i) {
        if (auto found = call()) return found;
        TapPromptsAway(script);
        script.Frames(1);
    }
    throw Script::Error(otherwise);
}

/// The question that can be answered now, if there is one.
std::shared_ptr<ConversationUIParams> OpenQuestion() {
    const auto* page = engine::World::Instance().FindFirst<ConversationUIHelper>();
    const auto& question = Asked::Instance().question;
    // A known question isn't enough: the page must exist and its first button be enabled. That
    // button is the sign of readiness for every mode, not just for CHOICE.
    return question && page && page->button1->IsEnabled() && !question->correctAnswers.empty() ? question : nullptr;
}

/// Waits for a question that can be answered; none when somebody wants something from the bag.
std::shared_ptr<ConversationUIParams> NextQuestion(Script& script) {
    // The wait also ends for a thing in the bag. In that case there is no open question, and the
    // null returned below tells Answer to look into the bag.
    Await(script, "nobody asks anything", [] { return OpenQuestion() || InBag(WantedThing(), true); });
    return OpenQuestion();
}

// Takes "right", "wrong" or a number and handles whichever comes first, a question or a request
// for a thing. A number leaves isRight false, so it has its meaning only on a FEEDBACK page; there
// "right" and "wrong" both give five stars.
void Answer(Script& script, const std::string& how) {
    const auto stars = engine::text::ParseInt(how);
    const bool isRight = how == "right";
    if (!stars && !isRight && how != "wrong") throw Script::Error("expected \"right\", \"wrong\" or stars");
    const auto question = NextQuestion(script);
    if (!question) {
        const Object* thing = InBag(WantedThing(), isRight);
        if (!thing) throw Script::Error("there is nothing else in the bag");
        return Tap(script, *thing);
    }
    // The page comes in, or goes when somebody leaves the talk.
    script.Frames(40);
    // Compared by pointer, so a question that was closed or replaced during the pause is left
    // alone without an error.
    if (OpenQuestion() != question) return;
    const Page page;
    switch (question->mode) {
        case ConversationUIMode::CHOICE: Choose(script, page, *question, isRight); break;
        case ConversationUIMode::WORDSCRAMBLE: BuildSentence(script, page, *question, isRight); break;
        case ConversationUIMode::SORTING: Sort(script, page, *question, isRight); break;
        case ConversationUIMode::FEEDBACK: Rate(script, page, int(stars.value_or(5))); break;
    }
    // Forgotten at once, so that it isn't answered a second time before the page hides. If another
    // question has come in the meantime, that one is kept.
    if (Asked::Instance().question == question) Asked::Instance().question = nullptr;
}

/// What begins a goal here and now: its mark, or its line in the list of the quest's steps, which the flag opens.
const Object* WayTo(const GoalVO& goal) {
    engine::World& world = engine::World::Instance();
    for (const auto* mark : world.FindAll<GoalIndicatorView>())
        for (const auto* button : mark->object().GetAllBelow<engine::Button>())
            if (mark->goalID == goal.id() && Reach(button->object())) return &button->object();
    for (const auto* list : world.FindAll<QuestStatusView>())
        for (const auto* line : list->object().GetAllBelow<engine::Button>())
            if (line->object().Name().ends_with("=" + goal.id() + "_button") && Reach(line->object()))
                return &line->object();
    const auto* flag = world.FindFirst<QuestIcon>();
    return flag && Reach(flag->object()) ? &flag->object() : nullptr;
}

/// Another goal may have been on its way to begin; `takesAny` goes on with that.
void WalkToGoal(Script& script, const GoalVO& goal, bool takesAny = false) {
    const AdvModel& adventure = AdvModel::Instance();
    Await(script, engine::Format("the goal \"{}\" doesn't begin", goal.id()), [&] {
        const GoalVO* active = adventure.activeGoal().get();
        if (active == &goal || (takesAny && active)) return true;
        // Nothing is tapped while a goal is active or about to begin; a second tap could disturb
        // it.
        const Object* way = adventure.nextGoal() || adventure.activeGoal() ? nullptr : WayTo(goal);
        if (way) {
            // WayTo has just checked this with Reach and no frame has passed since, so there is a
            // place to read.
            script.Tap(*Reach(*way));
            // The list needs a moment to come.
            script.Wait(0.7);
        }
        // A tap alone is no success. The next round looks whether the goal has really begun.
        return false;
    });
}

/// Where the way over the ground leads after so many metres.
engine::Vec3 Ahead(const Object& walker, const Object& target, float left) {
    engine::Vec3 place = walker.Position();
    for (const engine::Vec3 corner : engine::Navigation::Instance().Path(place, target.Position(), &walker)) {
        const float distance = engine::Distance(place, corner);
        if (distance > left) return engine::Lerp(place, corner, left / distance);
        left -= distance;
        place = corner;
    }
    return place;
}

/// Where a tap meets the ground there, with nothing before it.
std::optional<engine::Vec2> OnGround(engine::Vec3 place) {
    const engine::Camera* camera = engine::Camera::Main();
    // Without a camera the depth is -1, the same as for a place behind it, so the next line
    // returns before the camera is used.
    const engine::Vec3 seen = camera ? camera->WorldToScreen(place) : engine::Vec3{0, 0, -1};
    if (seen.z < 0 || !camera->PixelRect().Contains(seen.XY()) || engine::TouchEvents::Instance().At(seen.XY()))
        return std::nullopt;
    constexpr float kNear = 0.5f;
    const auto hit = Sight::First(camera->ScreenRay(seen.XY()));
    // The ray must meet something within half a metre of the place. If it hits farther away,
    // something else stands before the ground and the tap would lead elsewhere.
    return hit && engine::Distance(hit->point, place) < kNear ? std::optional(seen.XY()) : std::nullopt;
}

/// Turns the view, with a finger that comes down beside all buttons and marks.
void LookRound(Script& script) {
    const engine::Vec2 screen{float(engine::Screen::Instance().Width()), float(engine::Screen::Instance().Height())};
    for (const float y : {0.5f, 0.6f, 0.35f})
        for (const float x : {0.5f, 0.35f, 0.65f, 0.8f}) {
            const engine::Vec2 from{x * screen.x, y * screen.y};
            if (!engine::TouchEvents::Instance().At(from))
                return script.Drag(from, {from.x - 0.2f * screen.x, from.y}, 0.2);
        }
}

// Goes in short stretches, each with one tap, and looks anew after every one. The thing counts as
// reached when its sceneObject is gone, so that is also what ends the loop.
void WalkToThing(Script& script, const ScriptItemVO& thing) {
    Await(script, engine::Format("\"{}\" doesn't lie anywhere", thing.id()), [&] { return bool(thing.sceneObject); });
    const AdvModel& adventure = AdvModel::Instance();
    const auto player = adventure.getActorByID(adventure.playerActorId);
    constexpr int kTries = 100;
    for (int i = 0; i < kTries && thing.sceneObject; ++i) {
        TapPromptsAway(script);
        // Tapping prompts can let time pass, in which the thing may have been picked up.
        if (!thing.sceneObject) break;
        const engine::Vec3 before = player->sceneObject->Position();
        std::optional<engine::Vec2> place;
        // The farthest place wins, as it needs the fewest taps; the nearer ones help when the way
        // bends out of sight.
        for (const float distance : {5.0f, 2.5f, 1.2f})
            if (!place) place = OnGround(Ahead(*player->sceneObject, *thing.sceneObject, distance));
        if (place) {
            script.Tap(*place);
            script.Wait(1);
        }
        constexpr float kStep = 0.3f;
        // Whoever moved less than this is stuck or found no ground to tap, and another view may
        // show some.
        if (engine::Distance(before, player->sceneObject->Position()) < kStep) LookRound(script);
    }
    if (thing.sceneObject) throw Script::Error(engine::Format("nobody gets to \"{}\"", thing.id()));
}

void Listen(Script& script, const std::string&) {
    Await(script, "the talk doesn't end", [] { return !AdvModel::Instance().activeGoal(); });
}

void Walk(Script& script, const std::string& where) {
    const AdvModel& adventure = AdvModel::Instance();
    // Goals go before things, so an id that both have leads to the goal.
    if (const auto goal = adventure.getGoalByID(where)) return WalkToGoal(script, *goal);
    if (const auto thing = adventure.getScriptItemByID(where)) return WalkToThing(script, *thing);
    throw Script::Error(engine::Format("there is no goal and no thing \"{}\"", where));
}

/// The thing on the ground that the script waits for, if it does.
std::shared_ptr<ScriptItemVO> WantedOnTheGround() {
    // Must come first: the active script element is read below without a check of its own.
    if (!ScriptActionItemPickupTrigger::IsSearchOn()) return nullptr;
    const AdvModel& adventure = AdvModel::Instance();
    const auto thing = adventure.getScriptItemByID(adventure.activeScriptElement()->actionParam1Str);
    return thing && thing->sceneObject ? thing : nullptr;
}

}  // namespace

std::optional<engine::Vec2> Reach(const Object& object) {
    const auto place = Script::Shown(object);
    const auto hit = place ? engine::TouchEvents::Instance().At(*place) : std::nullopt;
    // The topmost thing at that point must be this very object. A child that takes the touch
    // itself, or anything lying over the object, makes it unreachable.
    return hit && hit->object.Get() == &object ? place : std::nullopt;
}

bool TapPromptsAway(Script& script) {
    const auto tap = [&](const engine::Button* button) {
        const auto place = button ? Reach(button->object()) : std::nullopt;
        if (place) script.Tap(*place);
        return place.has_value();
    };
    for (const auto* prompt : engine::World::Instance().FindAll<ConfirmView>())
        if (tap(prompt->confirmButton.Get())) return true;
    // In between the player looks for words, and doesn't walk.
    const auto* tags = engine::World::Instance().FindFirst<TouchTagListView>();
    const bool looksForWords = Globals::Instance().Get<bool>("runtime.touchtag.enabled");
    // Goes on after this tap, which doesn't count for the result: without a prompt or a menu it is
    // still false.
    if (looksForWords && tags && tags->button && Reach(*tags->button)) Tap(script, *tags->button);
    // A menu that the adventure shows and waits for.
    const auto& element = AdvModel::Instance().activeScriptElement();
    if (!element || element->actionStr != ScriptActionMenu::ActionKey) return false;
    const auto* menu = dynamic_cast<const FlagMenuView*>(MenuService::Instance().Get(element->actionParam1Str));
    return menu && tap(menu->close.Get());
}

void FinishAdventure(Script& script) {
    const AdvModel& adventure = AdvModel::Instance();
    // Counts the frames in which nothing could be done. Every deed sets the count back, so the
    // limit is for standing still and not for the whole adventure.
    for (int idle = 0; !adventure.complete; ++idle) {
        if (idle > kPatience) {
            const auto name = [](const auto& goal) { return goal ? goal->id() : "-"; };
            throw Script::Error(engine::Format("the adventure doesn't go on (goals: current {}, next {}, active {})",
                                               name(adventure.currentGoal), name(adventure.nextGoal()),
                                               name(adventure.activeGoal())));
        }
        const bool isExploring = !adventure.activeGoal() && !adventure.nextGoal();
        // Questions and requests come before walking, because they hold up the adventure until
        // they are answered.
        if (OpenQuestion() || InBag(WantedThing(), true)) {
            Answer(script, "right");
        } else if (const auto thing = WantedOnTheGround()) {
            WalkToThing(script, *thing);
        } else if (const auto goal = adventure.currentGoal; isExploring && goal && !goal->isComplete()) {
            // Accepts any goal that begins, since a long adventure may start another one by itself
            // while this one is being looked for.
            WalkToGoal(script, *goal, true);
        } else {
            TapPromptsAway(script);
            script.Frames(1);
            continue;
        }
        idle = 0;
    }
}

void AddAnswerStep(Script& script) {
    // Made before any step runs, for a question that is announced earlier than its listener exists
    // would go unheard.
    Asked::Instance();
    script.Add("answer", &Answer);
    script.Add("walk", &Walk);
    script.Add("listen", &Listen);
    script.Add("finish", [](Script& player, const std::string&) { FinishAdventure(player); });
    script.Add("question", [](Script& player, const std::string&) { NextQuestion(player); });
}

}  // namespace game
