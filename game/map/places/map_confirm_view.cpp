/*
 * Fills the page before an activity with its texts, words, pictures and results, and either starts
 * the activity or closes. SetParams must come before Start, which throws without an activity;
 * Start then runs init, which fills the page once. Afterwards LateFrame keeps page and words
 * within the screen, and Frame fades in the loading image. The exit and the ways to start share
 * isAnswered_, so the first choice wins. A start goes through Launch, which closes the page and
 * then hands the activity's id to the map model.
 */
#include "game/map/places/map_confirm_view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/ui_root.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/objectives_model.h"
#include "game/map/map_model.h"
#include "game/ui/texts/ui_word_cloud.h"
#include "game/ui/i_config_data_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Ref;

namespace {

/// Between the page and the screen's edges, in units.
constexpr int kMargin = 28;

std::string TextOf(const std::string& id) { return id.empty() ? "" : StringTable::TextOf(id); }
std::string Handled(const std::string& text, engine::Label& label, int maxCharactersInLine = -1, float multiplier = 1) {
    return Provided<ILanguageService>::Instance().HandleText(text, label, maxCharactersInLine, multiplier);
}

/// Empty for an activity that has no place on the map.
std::string ChapterOf(const ActivityVO& activity) {
    // The first objective that holds the activity gives the name. The number counts from 1: the
    // third activity of "Arriving" has an offset of 2 and gives "Arriving · 3", or "name: 3" if
    // the name has Arabic letters.
    for (const auto& [id, objective] : ObjectivesModel::Instance().objectives) {
        const auto place = std::ranges::find(objective->activities, activity.id(), &ActivityVO::id);
        if (place == objective->activities.end()) continue;
        const std::string name = Globals::Instance().Get<std::string>("sheet.objectives." + id + ".name");
        // Beside Arabic letters a dot is a zero.
        const bool isDotClear = !Provided<ILanguageService>::Instance().HasArabicCharacters(name);
        return engine::Format("{}{} {}", name, isDotClear ? " ·" : ":", place - objective->activities.begin() + 1);
    }
    return "";
}

void SetActive(const Ref<engine::Object>& object, bool active) {
    if (object) object->SetActive(active);
}
/// So many of three.
void Enable(const std::array<Ref<engine::Sprite>, 3>& sprites, int count) {
    // Only sprites that are there use up the count: with 2 and the middle one missing, the first
    // and the third are on. A count of 0 or less turns them off.
    for (const auto& sprite : sprites)
        if (sprite) sprite->SetEnabled(count-- > 0);
}

/// Without a text its caption, beside it on one object, goes as well.
void ShowResult(const engine::Ref<engine::Label>& label, const std::string& text) {
    if (!label) return;
    label->SetText(text);
    if (engine::Object* result = label->object().Parent()) result->SetActive(!text.empty());
}

}  // namespace

// Throws before it changes a field, so a failed call leaves the page as it was. The paths come
// from the id: "a1" gives "sheet.activities.a1" for the sheet and "progress.activities.a1_pronun"
// for the lesson.
void MapConfirmView::SetParams(const engine::Value& parameters) {
    const auto params = parameters.Object<MapConfirmParams>();
    if (!params || !params->activity) throw std::invalid_argument("the page before an activity needs one");
    activity = params->activity;
    previous_played = params->previous_played;
    activityState = std::make_shared<ActivityState>(activity);
    const std::string& id = activity->id();
    Util::SetDataProviderParent(
        object(), Dictionary<std::string, std::string>{{"sheet", "sheet.activities." + id},
                                                       {"state", "state.activities." + id},
                                                       {"progress", "progress.activities." + id},
                                                       {"lesson", "progress.activities." + id + "_pronun"},
                                                       {"lesson_sheet", "sheet.activities." + id + "_pronun"},
                                                       {"runtime", "runtime.activities." + id}});
}

void MapConfirmView::Start() {
    if (!activity) throw std::logic_error("the page before an activity has none");
    Util::InjectProvider(*this);
    // Reads activity and activityState without testing them, hence the check above.
    init();
    Dispatcher::Instance().AddListener(CONTINUE_ADV, Bind<&MapConfirmView::OnContinue>(this));
    Dispatcher::Instance().AddListener(RESTART_ADV, Bind<&MapConfirmView::OnPlay>(this));
    Globals::Instance().AddListener(Vars::Adventure::IN_ADVENTURE, Bind<&MapConfirmView::OnAdventure>(this), false);
    LogScreen();
}

void MapConfirmView::init() {
    BaseMenuView::init();
    WireButtons();
    if (background) background->SetColor(activity->backgroundColor);
    FitPage();
    ShowTexts();
    LoadPictures();
    if (activity->totalQuests == 0) SetActive(progressDisplay, false);
    SetVocab(activity->words_learned);
    // No more than a warning: the page opens and can start the activity all the same.
    if (!previous_played) Log::Warning("Player is trying to enter a level before playing the previous one");
    // Any network other than a local one brings up the warning, not just a missing connection.
    SetActive(connectionWarning, engine::Device::Instance().Network() != engine::Reachability::LocalArea);
    UpdateUI();
    Show();
    // The loading image starts out transparent; Frame brings it in once it has a texture.
    SetBGFade(1);
}

void MapConfirmView::WireButtons() {
    const auto wire = [](const Ref<engine::Button>& button, const Callback& onClick) {
        if (button) button->onClick.AddOnce(onClick);
    };
    // Without an exit button the page still works, as wire passes over missing ones. A BackKey
    // that the template brought along is kept, so that the button doesn't get a second.
    if (!exitButton)
        Log::Error("Must provide an exit button to {}", Name());
    else if (!exitButton->Get<engine::BackKey>())
        exitButton->object().Add<engine::BackKey>();
    wire(exitButton, Bind<&MapConfirmView::OnExit>(this));
    wire(playButton, Bind<&MapConfirmView::OnPlay>(this));
    wire(replayButton, Bind<&MapConfirmView::OnPlay>(this));
    wire(SpeedMod, Bind<&MapConfirmView::OnPlaySpeed>(this));
    wire(AccuracyMod, Bind<&MapConfirmView::OnPlayAccuracy>(this));
    wire(dualMod, Bind<&MapConfirmView::OnPlayDual>(this));
}

void MapConfirmView::ShowTexts() {
    chapterText_.Show(chapter.Get(), ChapterOf(*activity));
    titleText_.Show(title.Get(), TextOf(activity->name));
    descriptionText_.Show(description.Get(), TextOf(activity->description));
    grammarText_.Show(grammarConcept.Get(), TextOf(activity->grammarConcept));
}

// The first call keeps the template's width, with 0 for not measured yet. Later widths come from
// that one and not from the current one, so the page can grow again. With a template of 600, a
// screen of 500 gives 500 - 56 = 444, and one of 800 gives 600 again.
void MapConfirmView::FitPage() {
    const auto* screen = object().GetAbove<engine::UiRoot>();
    if (!page || !screen) return;
    if (widthOfPage_ == 0) widthOfPage_ = page->Width();
    page->SetWidth(std::min(widthOfPage_, int(screen->Width()) - 2 * kMargin));
}

void MapConfirmView::LateFrame() {
    // Comes before FitWords, so that the words are measured after the page has this frame's width.
    FitPage();
    for (LabelText* text : {&chapterText_, &titleText_, &descriptionText_, &grammarText_}) text->Update();
    FitWords();
}

// Tries sizes from large to small and stops at the first whose height fits the room. If the
// heights are 260, 220 and 190 in a room of 200, the words stay at 0.85. When none fits they keep
// 0.7. Each size is taken from the template's scale, so repeated calls don't shrink the words
// further.
void MapConfirmView::FitWords() {
    const auto* cloud = vocabGrid ? vocabGrid->Get<UIWordCloud>() : nullptr;
    if (!cloud || !vocabRoom || cloud->Sorted().empty()) return;
    const engine::Object& first = *cloud->Sorted().front();
    // Has to be a copy taken before the loop, which passes through 1.0 in every call. Comparing
    // the end with the start asks for a new layout only when the size really changed.
    const engine::Vec3 before = first.LocalScale();
    for (const float size : {1.0f, 0.92f, 0.85f, 0.78f, 0.7f}) {
        for (engine::Object* word : cloud->Sorted()) word->SetLocalScale(vocabLabel->LocalScale() * size);
        if (cloud->HeightAt(1) <= float(vocabRoom->Height())) break;
    }
    if (!(first.LocalScale() == before)) vocabGrid->RepositionSoon();
}

void MapConfirmView::LoadPictures() {
    if (icon && !activity->iconURL.empty() &&
        Provided<IConfigDataService>::Instance().GetBool("use_activity_icon_for_screens"))
        DownloadImage(activity->iconURL, icon.Get());
    if (backgroundImage && !activity->loadingImage.empty())
        DownloadImage(activity->LoadingImage(), backgroundImage.Get());
    // Says that the downloads were asked for, not that a picture has arrived; Frame also waits for
    // the texture.
    bgDownloadStarted_ = true;
}

void MapConfirmView::UpdateUI() {
    SetActive(Mods, activityState->IsComplete() && activity->AllowMods());
    if (playButton)
        if (engine::Object* frame = playButton->object().Parent()) frame->SetActive(true);
    UpdateStars();
}

// Accuracy fills up its stars: 2 shows the first two. The trophies show one at most: 2 turns on
// the second alone, and 0 none. The place moves on past a missing accuracy star too, so the others
// keep their meaning.
void MapConfirmView::UpdateStars() {
    int place = 0;
    const int accuracy = activityState->GetAchievementAcc(), both = activityState->GetAchievementTotal();
    for (const auto& star : {accStar1, accStar2, accStar3}) {
        if (star) star->object().SetActive(accuracy > place);
        ++place;
    }
    if (dualTrophy1 && dualTrophy2 && dualTrophy3) {
        place = 0;
        for (const auto& trophy : {dualTrophy1, dualTrophy2, dualTrophy3}) trophy->SetEnabled(both == ++place);
    }
    if (speedStar1 && speedStar2 && speedStar3)
        Enable({speedStar1, speedStar2, speedStar3}, activityState->GetAchievementSpeed());
    const int percent = activityState->GetAccuracyPerc(), seconds = activityState->GetRecordedTime();
    // Zero stands for no result yet, here and for the time, and hides the caption with the number.
    ShowResult(accPercentage, percent == 0 ? "" : engine::Format("{}%", percent));
    ShowResult(speedResult, seconds == 0 ? "" : ActivityState::GetTimeFormat(seconds));
}

// Words are shown until the activity is complete. Without them the main panel moves to x = 0 and
// keeps its height and depth. It adds to the grid without clearing it, so it should run once for a
// page.
void MapConfirmView::SetVocab(const Dictionary<std::string, WordsLearned>& words) {
    const bool hasWords = !words.empty() && !activityState->IsComplete();
    SetActive(vocabBox, hasWords);
    SetActive(vocabPanel, hasWords);
    if (!hasWords) {
        if (!mainPanel) return;
        const engine::Vec3 place = mainPanel->Position();
        return mainPanel->SetPosition({0, place.y, place.z});
    }
    if (!vocabGrid || !vocabLabel) return;
    // Names the form that the words appear in first; ShowTranslation switches between "foreign"
    // and "native".
    const auto shown = Globals::Instance().Get<std::string>("sheet.config.vocab_default.value");
    for (const auto& [name, word] : words) {
        engine::Object& child = engine::widgets::AddChild(vocabGrid->object(), *vocabLabel);
        child.SetActive(true);
        if (auto* label = child.GetBelow<engine::Label>(true)) label->SetText(Handled(word.In(shown), *label));
        // The callback keeps its own copy of the word, and tests the page and the tag when
        // pressed, as either may be gone by then.
        if (auto* button = child.GetBelow<engine::Button>(true))
            button->onClick.Add(Callback::Of([view = Ref<MapConfirmView>(this), tag = Ref<engine::Object>(&child),
                                              word = word] {
                if (view && tag) view->ShowTranslation(*tag, word);
            }));
    }
    vocabGrid->RepositionSoon();
}

// The label's own text tells which side is showing; there is no flag for it. With foreign "casa"
// and native "house", the first press turns "casa" into "house" and the second turns it back, and
// the colors change along with each.
void MapConfirmView::ShowTranslation(engine::Object& vocab, const WordsLearned& word) {
    auto* label = vocab.GetBelow<engine::Label>(true);
    if (!label) return;
    const std::string foreign = word.In("foreign"), native = word.In("native");
    if (label->Text() == foreign) {
        // The label and its colors stay as they are when there is nothing to turn to.
        if (native.empty()) return Log::Warning("No native translation supplied - {}", foreign);
        const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
        label->SetText(Handled(native, *label, -1, multiplier));
    } else {
        // The translation may have been broken into lines when it was set, so the comparison goes
        // without line breaks. It has to happen before the label gets its new text.
        const std::string inOneLine = engine::text::Replace(label->Text(), "\n", "");
        const bool isTranslation = inOneLine == Handled(native, *label, 0);
        label->SetText(Handled(foreign, *label));
        if (!isTranslation) return Log::Warning("Practice Translation broken - {}", foreign);
    }
    if (auto* button = vocab.GetBelow<engine::Button>(true)) SwitchColors(*button);
    if (vocabGrid) vocabGrid->RepositionSoon();
}

// Swapping twice restores the colors, so the same call serves both directions. The new colors need
// ShowState to appear.
void MapConfirmView::SwitchColors(engine::Button& button) {
    std::swap(button.normal, button.pressed);
    std::swap(button.contentNormal, button.contentPressed);
    button.ShowState();
}

void MapConfirmView::SetBGFade(float fade) {
    if (backgroundImage) backgroundImage->SetAlpha(1 - fade);
}

void MapConfirmView::Frame() {
    if (!bgDownloadStarted_ || !backgroundImage || !backgroundImage->GetTexture()) return;
    // These frames count from when the texture is there, not from when the page opened.
    if (fadeDelayFrames > 0) {
        --fadeDelayFrames;
        return;
    }
    // With a fadeTime of 0.3, a timer at 0.15 gives half the way and so an alpha of 0.5. The limit
    // of 1 keeps a long last frame from overshooting, and the timer stops there.
    const float way = std::min(fadeTimer_ / fadeTime, 1.0f);
    SetBGFade(1 - way);
    if (way < 1) fadeTimer_ += engine::Clock::Instance().Frame();
}

void MapConfirmView::OnExit() {
    // The exchange sets the flag and tells what it was, so a second call doesn't close again. This
    // also covers OnAdventure after the page's own Launch.
    if (!std::exchange(isAnswered_, true)) Close();
}

void MapConfirmView::OnPlay() { PlayMod(std::string(ActivityState::ACCURACY)); }

void MapConfirmView::PlayMod(const std::string& modType) {
    if (isAnswered_) return;
    // The mode must be set before the start, which closes the page and launches at once.
    activityState->SetActiveMod(modType);
    startAdventure();
}

void MapConfirmView::OnContinue() {
    if (isAnswered_) return;
    // What was reached is kept with the mode that it was reached in.
    if (!activityState->IsModActive()) activityState->SetActiveMod(std::string(ActivityState::ACCURACY));
    Launch(false);
}

// Does nothing when the variable turns false.
void MapConfirmView::OnAdventure() {
    // A message may have started one behind the page.
    if (Globals::Instance().Get<bool>(Vars::Adventure::IN_ADVENTURE)) OnExit();
}

void MapConfirmView::Launch(bool resetOnStart) {
    // Set before anything else, so that whatever closing or launching sets off can't answer a
    // second time.
    isAnswered_ = true;
    dataProvider->Set("this.runtime.reset_on_start", resetOnStart);
    activity->reset_on_start = resetOnStart;
    // What waits for the page to go may take a while, or fail.
    engine::Guarded("closing the page before an adventure", [this] { Close(); });
    MapModel::Instance().LaunchAdventure(activity->id());
}

void MapConfirmView::LogScreen() {
    const bool hasModes = activityState->IsComplete() && !activityState->IsNewUserAdv();
    // A new activity "a1" is recorded as "adv_prelaunch_a1_go". The spelling of the longer ending
    // is part of the recorded name, so changing it would start another name.
    Provided<IAnalyticsService>::Instance().LogScreen(engine::Format(
        "adv_prelaunch_{}{}", activity->id(), hasModes ? "_speed_acuracy_domninion_go" : "_go"));
}

}  // namespace game
