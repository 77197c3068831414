/*
 * Turns a list of new words into labels that wait, rise and are counted. When the state becomes
 * PLAY, PublishList spawns the labels, empties the stored list and has the state moved on to
 * ADDING. A routine then waits before it lets Frame lift the grid and take out each label that has
 * passed the target. When none is left, the grid goes back to its place and a check of the counter
 * is asked for.
 */
#include "game/presentation/displays/words/word_meter_word_list_view.h"

#include "engine/core/clock.h"
#include "engine/widgets/label.h"
#include "engine/widgets/touch/activation.h"
#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/learning/activities/progress.h"
#include "game/learning/prefs.h"

namespace game {

using engine::Object;
using Words = Progress::Words;

namespace {
void EmptyList() { Globals::Instance().Set(Words::list, Share(List<std::string>())); }
}  // namespace

void WordMeterWordListView::Start() {
    // If one of these is missing, the listener isn't added and PLAY goes unanswered here.
    if (!wordTemplate || !wordGrid || !tweenTarget)
        return engine::Log::Error("{} has no template, grid or target for words", Name());
    // Frame moves the grid, so its first place is kept for StopTween to put it back.
    gridOrigPos_ = wordGrid->object().LocalPosition();
    Globals::Instance().AddListener(Words::state, engine::Bind<&WordMeterWordListView::PublishList>(this));
}

void WordMeterWordListView::PublishList(WordMeter::State state) {
    if (state != WordMeter::State::PLAY) return;
    const auto words = Globals::Instance().Get<List<std::string>>(Words::list);
    SpawnWords(*words);
    EmptyList();
    // The state can't be set while it is being heard of.
    EventTimerService::RunOnce(engine::Callback<void()>::Of([] { FinishPlaying(); }), 0);
}

void WordMeterWordListView::FinishPlaying() { Globals::Instance().Set(Words::state, WordMeter::State::ADDING); }

void WordMeterWordListView::SpawnWords(const List<std::string>& words) {
    // Who answers fast doesn't wait for the words of the last answer: they are counted now.
    for (const auto& word : std::exchange(spawnedWords_, {}))
        if (word) Count(*word);
    // A grid that was halfway up has to be back at its start before new labels are laid out in it,
    // and a pause that still runs must not set them floating too early.
    StopTween();
    for (const std::string& word : words) {
        Object& label = engine::widgets::AddChild(wordGrid->object(), *wordTemplate);
        label.SetName(word);
        if (auto* text = label.GetBelow<engine::Label>(true)) text->SetText(word);
        label.SetActive(true);
        spawnedWords_.emplace_back(&label);
    }
    wordGrid->Reposition();
    // No pause is begun while the object is off; the next SpawnWords then counts these words at
    // once.
    if (object().IsActive()) pause_ = Run(PauseBeforeTween());
}

void WordMeterWordListView::StopTween() {
    pause_.Stop();
    // The grid leaves its place only while isTweening_ is set, so only then does it have to be put
    // back.
    if (std::exchange(isTweening_, false)) wordGrid->object().SetLocalPosition(gridOrigPos_);
}

engine::Routine WordMeterWordListView::PauseBeforeTween() {
    co_await engine::Seconds{pauseTime};
    isTweening_ = true;
}

void WordMeterWordListView::Frame() {
    if (!isTweening_ || !wordGrid || !tweenTarget) return;
    Object& grid = wordGrid->object();
    // Moves the grid and not the single labels, so they keep their spacing. With a tweenSpeed of
    // 0.5, a frame of 0.02 seconds lifts it by 0.01.
    grid.SetPosition(grid.Position() + grid.Up() * (tweenSpeed * engine::Clock::Instance().Frame()));
    const float goal = tweenTarget->Position().y;
    // The loop walks over a copy, because it erases from spawnedWords_ as it goes.
    const auto words = spawnedWords_;
    for (const auto& word : words)
        if (!word || word->Position().y > goal) {
            // A label that was destroyed elsewhere is dropped too, though not counted; if it
            // stayed, the list would never get empty and the run would never end.
            std::erase(spawnedWords_, word);
            if (word) Absorb(*word);
        }
    if (!spawnedWords_.empty()) return;
    Clear();
    StopTween();
    // Comes last, when the labels taken in this run have sent their increments, so the counter
    // isn't compared with the store too early.
    Dispatcher::Instance().Dispatch(AdvEvent::CHECK_WORD_METER);
}

void WordMeterWordListView::Absorb(Object& word) {
    if (wordFX) {
        // The effect hangs beside the target and not below the word, which is destroyed at the end
        // of this method.
        Object& effect = engine::Instantiate(*wordFX, tweenTarget->Parent());
        effect.SetPosition(tweenTarget->Position());
        effect.SetRotation({});
        effect.SetActive(true);
    }
    if (audioSource && Globals::Instance().Get<bool>(Prefs::sfxEnabled)) audioSource->PlayOnce(audioSource->Clip());
    Count(word);
}

void WordMeterWordListView::Count(Object& word) {
    engine::Destroy(&word);
    Dispatcher::Instance().Dispatch(AdvEvent::INCREMENT_WORD_METER);
}

void WordMeterWordListView::Clear() {
    EmptyList();
    spawnedWords_.clear();
    if (!wordGrid) return;
    // The loop reads the child count afresh each time, so a child has to leave the grid at once;
    // one that stayed would keep it going forever.
    const Object& grid = wordGrid->object();
    while (grid.ChildCount() > 0) engine::DestroyNow(grid.Children().front());
}

void WordMeterWordListView::SetChime(std::shared_ptr<engine::AudioClip> chime) {
    DestroyChime();
    if (audioSource) audioSource->SetClip(std::move(chime));
}

void WordMeterWordListView::DestroyChime() {
    if (audioSource) audioSource->SetClip(nullptr);
}

}  // namespace game
