/*
 * Checks the conversation page as a whole: when it is shown, how it deals with recording, its
 * history, its layout in windows of many shapes, and the keyboard. Most tests show a question on
 * the fixture's page, then tap, dispatch events or resize the screen, and read widgets, events or
 * globals. A resize needs a short app.Run before the layout is measured, unless a question is
 * shown after it. The tests at the end build their own small objects for an answer's effect, the
 * developers' keys and the bubble's tail. In world units the screen reaches from -1 to 1 in
 * height, and its half width is width divided by height.
 */
#include "game/presentation/conversation/conversation_page.h"

#include "engine/render/camera.h"
#include "game/devtools/devtools_types.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/conversation/bubble_tail.h"
#include "game/presentation/conversation/conversation_correct_answer_deactivate.h"
#include "game/presentation/conversation/history_line.h"
#include "game/presentation/conversation/questions/keyboard_input_view.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "tests/game/presentation/conversation/talk_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using Visibility = AdvVoiceRecorder::ButtonVisibility;

namespace {

// Holds a ButtonVisibility, of which error is just one value; enabled and disabled are kept under
// this key too.
constexpr auto kVoiceState = "runtime.adv.error";

TEST_F(TalkTest, ThePageIsThereForAQuestionOnly) {
    EXPECT_FALSE(view->visible());
    const auto record = Choice();
    // inputIndex counts from 0, so 2 of 5 is shown as "3/5".
    record->inputIndex = 2;
    record->inputCount = 5;
    Show(record);
    EXPECT_TRUE(view->visible());
    EXPECT_EQ(ui->questionProgressLabel->Text(), "3/5");
    dispatcher.Dispatch(AdvEvent::HIDE_CONVERSATION_UI);
    EXPECT_FALSE(view->visible());

    Show(Choice());
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
    EXPECT_FALSE(view->visible());
}

TEST_F(TalkTest, APageThatLacksAWidgetSaysSoAndStaysAway) {
    Object& page = Object::New("Page", &root);
    // This second page has button1 and nothing else, so the list of what it lacks begins with
    // button2. It logs one error for everything and switches itself off.
    page.Add<ConversationUIHelper>().button1 = ui->button1;
    page.Add<ConversationUIView>();
    app.Run(0.1);
    Show(Choice());
    EXPECT_FALSE(page.IsActive());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(testing::StartsWith("The conversation's page lacks button2, ")));
}

TEST_F(TalkTest, WithoutAnAnswerThereIsNothingToAsk) {
    const auto record = Choice();
    // An empty list of right answers means that the questions are used up. The progress label then
    // says so instead of counting, even though a mode is set.
    record->correctAnswers.clear();
    record->mode = Mode::SORTING;
    Show(record);
    EXPECT_EQ(ui->questionProgressLabel->Text(), "All answers responded!");
    EXPECT_FALSE(ui->button1->object().IsActive());
}

// Starting locks the answers and the recording; stopping without a result counts as a failure and
// has to unlock both. The second round starts from the error state, which must not stand in the
// way of another try.
TEST_F(TalkTest, AFailedRecordingOpensThePageAndTheMicrophoneAgain) {
    Show(Choice());
    for (int press = 0; press < 2; ++press) {
        dispatcher.Dispatch("ADV_START_RECORDING");
        EXPECT_FALSE(ui->button1->IsEnabled());
        EXPECT_FALSE(globals.Get<bool>("runtime.pronunciation.recording.enabled"));
        dispatcher.Dispatch("ADV_STOP_RECORDING");
        EXPECT_EQ(globals.Get<Visibility>(kVoiceState), Visibility::error);
        EXPECT_TRUE(ui->button1->IsEnabled());
        EXPECT_TRUE(globals.Get<bool>("runtime.pronunciation.recording.enabled"));
    }
}

TEST_F(TalkTest, TheMicrophoneIsOffOnlyForQuestionsThatCantBeSpoken) {
    // The state is set before the question is shown, because showing it is what decides about the
    // microphone. If speaking is allowed, disabled turns into enabled, but an error stays as it
    // is.
    const auto after = [&](bool speakingIsOff, Visibility before) {
        globals.Set("runtime.adv.disableSpeakup", speakingIsOff);
        globals.Set(kVoiceState, before);
        Show(Choice());
        return globals.Get<Visibility>(kVoiceState);
    };
    EXPECT_EQ(after(true, Visibility::enabled), Visibility::disabled);
    EXPECT_EQ(after(false, Visibility::disabled), Visibility::enabled);
    EXPECT_EQ(after(false, Visibility::error), Visibility::error);
}

TEST_F(TalkTest, AGoalThatIsLeftTakesItsEffectAlong) {
    Show(Choice());
    Tap(ui->button1);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
    app.Run(0.1);
    dispatcher.Dispatch(AdvEvent::GOAL_DISENGAGED);
    Show(Choice());
    EXPECT_FALSE(ui->button1->object().Parent()->Child("CorrectAnswer")->IsActive());
    // Longer than the effect would have needed, so a "complete" that was still on its way would
    // have arrived.
    app.Run(3);
    EXPECT_THAT(events, IsEmpty()) << "nobody waits for it any more";
}

// The words become narrower to make room for the stamp, and the next question must give them their
// full width back.
TEST_F(TalkTest, ARightAnswersStampKeepsOffItsWords) {
    Show(Choice());
    const auto& words = *ui->button1->object().GetBelow<Label>();
    const auto& stamp = *ui->button1->object().Parent()->Child("Stamp")->Get<Widget>();
    const int width = words.Width();
    Tap(ui->button1);
    app.Run(0.3);
    // Corners go round from the lower left: 0 lower left, 1 upper left, 2 upper right, 3 lower
    // right. So the right edge of the words is compared with the left edge of the stamp.
    EXPECT_LT(words.Corners()[3].x, stamp.Corners()[0].x);
    app.Run(2);
    Show(Choice());
    EXPECT_EQ(words.Width(), width);
}

// Opening the history ends a playing effect at once: "complete" comes after 0.1 seconds, and the
// marker is off when the player returns to the question.
TEST_F(TalkTest, TheHistoryCanBeOpenedWhileAnAnswersEffectPlays) {
    Show(Choice());
    Tap(ui->button1);
    EXPECT_THAT(TakeEvents(), ElementsAre("begin", "-1"));
    Tap(ui->history->object());
    app.Run(0.1);
    EXPECT_THAT(TakeEvents(), ElementsAre("complete")) << "or the question would never go on";
    Tap(ui->questions->object());
    EXPECT_FALSE(ui->button1->object().Parent()->Child("CorrectAnswer")->IsActive());

    // An answer spoken while the history is open sends its number without "begin" and "complete",
    // as no effect is started.
    Tap(ui->history->object());
    dispatcher.Dispatch("ADV_VOICE_RESULT", std::string("A tea, please."));
    app.Run(2);
    EXPECT_THAT(TakeEvents(), ElementsAre("-1")) << "nobody would see an effect";
}

TEST_F(TalkTest, TheHistoryShowsWhoSaidWhat) {
    AdvModel::Instance().AddToHistory("Tom", "What would you like?");
    AdvModel::Instance().AddToHistory("You", "A tea, please.");
    Show(Choice());
    Tap(ui->history->object());
    app.Run(0.1);
    EXPECT_FALSE(ui->currentQuestionPanel->IsActive());
    EXPECT_THAT(Words(ui->messageGrid->object()), ElementsAre("What would you like?", "A tea, please."));
    // The right edge of a line's bubble. The player's own lines stand further to the right than
    // the others, which tells the two sides apart.
    const auto right = [&](int line) {
        return ui->messageGrid->object().Children()[size_t(line)]->Child("Bubble")->Get<Widget>()->Corners()[3].x;
    };
    EXPECT_GT(right(1), right(0) + 0.1f);

    // A click looks for the line's text in the script's content and swaps it for the other
    // language. The question has no entry there, so it stays the same through both rounds, while
    // the answer changes and changes back.
    const auto tea = std::make_shared<ScriptContentVO>();
    tea->text_IL.fill("A tea, please.");
    tea->text_L1.fill("Un té, por favor.");
    AdvModel::Instance().scriptContent["tea"] = tea;
    for (const char* said : {"Un té, por favor.", "A tea, please."}) {
        for (const Object* line : ui->messageGrid->object().Children()) line->Get<HistoryLine>()->OnClick();
        app.Run(0.1);
        EXPECT_THAT(Words(ui->messageGrid->object()), ElementsAre("What would you like?", said));
    }
    Tap(ui->questions->object());
    EXPECT_TRUE(ui->currentQuestionPanel->IsActive());
}

// The history stays open during the resize, so a line laid out for 1280 has to be laid out again
// for 640.
TEST_F(TalkTest, TheHistorysLongLinesStayOnAPageThatGetsNarrower) {
    AdvModel::Instance().AddToHistory("You", "I think she's at the café by the river, and she has a big green hat.");
    Show(Choice());
    Tap(ui->history->object());
    for (const auto& [width, height] : {std::pair{1280, 720}, {640, 1100}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.1);
        const Object& line = *ui->messageGrid->object().Children()[0];
        EXPECT_LE(line.Child("Bubble")->Get<Widget>()->Width(), line.Get<Widget>()->Width()) << width;
    }
}

// A new question closes the history, or the reader would miss it. The same line is added twice in
// a row here, as happens when a question is repeated, and is listed once.
TEST_F(TalkTest, AQuestionComesToWhoReadsTheHistory) {
    Show(Choice());
    AdvModel::Instance().AddToHistory("Tom", "What would you like?");
    Tap(ui->history->object());
    dispatcher.Dispatch(AdvEvent::HIDE_CONVERSATION_UI);
    AdvModel::Instance().AddToHistory("Tom", "What would you like?");
    Show(Choice());
    EXPECT_TRUE(ui->currentQuestionPanel->IsActive());
    EXPECT_FALSE(ui->conversationHistoryPanel->IsActive());
    Tap(ui->history->object());
    app.Run(0.1);
    EXPECT_THAT(Words(ui->messageGrid->object()), ElementsAre("What would you like?")) << "once, though asked again";
}

TEST_F(TalkTest, ThePageLeavesTheFaceItsRoom) {
    Show(Choice());
    // The height is 720 throughout, so units equal pixels. The page takes about 0.61 of the width
    // at 960 and 1280; at 1600 that would be 976, but it stays at 800.
    for (const auto& [width, page] : {std::pair{960, 586}, {1280, 781}, {1600, 800}}) {
        Screen::Instance().Resize(width, 720);
        app.Run(0.1);
        const Rect rect = view->object().Child("Slide/Page")->Get<Widget>()->LocalRect();
        EXPECT_EQ(int(rect.width), page);
        const engine::UiRoot& screen = *view->object().GetAbove<engine::UiRoot>();
        // The page is on the right, so the middle of the free room lies half a page's width left
        // of the screen's middle. FaceOn gives this as a share of the screen's width: 586 / 960 /
        // 2 is about 0.305 to the left.
        EXPECT_NEAR(ConversationPage::FaceOn(screen).x, -float(page) / float(width) / 2, 1e-3f);
        for (const auto& button : {ui->button1, ui->button4}) {
            const auto corners = button->Get<Widget>()->Corners();
            EXPECT_LT(corners[2].x, float(width) / 720) << "inside the screen";
            EXPECT_GT(corners[0].y, -1);
        }
    }
}

TEST_F(TalkTest, OnAnUprightScreenThePageLiesBelowTheFace) {
    Show(Choice());
    for (const auto& [width, height] : {std::pair{420, 860}, {640, 1100}, {720, 960}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.1);
        // Half the screen's width in world units, for example 420 / 860, about 0.49. The page
        // reaches from -side to side and stands on the lower edge at -1.
        const float side = float(width) / float(height);
        const auto page = view->object().Child("Slide/Page")->Get<Widget>()->Corners();
        EXPECT_NEAR(page[0].x, -side, 0.01f);
        EXPECT_NEAR(page[2].x, side, 0.01f);
        EXPECT_NEAR(page[0].y, -1, 0.01f);
        EXPECT_LT(page[2].y, 0.55f) << "the face has the upper part";
        for (const char* part : {"Slide/Page/Content/Question/Choice/Answer1/Card", "Slide/Page/QuestionsTab",
                                 "Slide/Page/HistoryTab", "Slide/Page/Content/Question/Bubble", "Microphone/Button"}) {
            for (const Vec3 corner : view->object().Child(part)->Get<Widget>()->Corners())
                EXPECT_LT(std::abs(corner.x), side) << part << " at " << width << " x " << height;
        }
        // The microphone's lower edge has to be above the page's upper edge, so the button doesn't
        // cover the question.
        EXPECT_GT(view->object().Child("Microphone/Button")->Get<Widget>()->Corners()[0].y, page[1].y);
    }
}

// The text in the label depends on where its lines break. After a resize it must be made again
// from the sentence, not from the text already broken for the wide window, or the words of a
// right-to-left line end up in the wrong order.
TEST_F(TalkTest, ArabicLinesKeepTheirOrderInANarrowerWindow) {
    const auto sentence = std::make_shared<Params>();
    sentence->mode = Mode::WORDSCRAMBLE;
    sentence->question = Say("What can I do for you?", "على الرحب والسعة! ماذا يمكنني أن أفعل لك؟ هل لديك غرفة فارغة؟");
    sentence->instructions = Say("Words", "رتب الكلمات أو قل الجملة. هناك كلمة واحدة زائدة لا حاجة إليها.");
    sentence->correctAnswers = Say({"Go", "home"});
    const auto texts = [&] { return std::pair(ui->questionLabel->Text(), ui->wordScrambleInstructionsLabel->Text()); };
    Show(sentence);
    const auto wide = texts();
    Screen::Instance().Resize(960, 720);
    app.Run(0.1);
    const auto narrow = texts();
    // Makes sure that the narrower window does break the lines elsewhere; otherwise the comparison
    // below would prove nothing.
    EXPECT_NE(narrow, wide);
    Show(sentence);
    EXPECT_EQ(narrow, texts()) << "as if it had been shown there first";
}

TEST_F(TalkTest, NoQuestionIsCut) {
    const auto sentence = std::make_shared<Params>();
    sentence->mode = Mode::WORDSCRAMBLE;
    sentence->correctAnswers = Say({"Go", "home"});
    // The Japanese text has no spaces, so its lines can't be broken between words.
    for (const char* text :
         {"次はリストが必要ですね。ピクニックに持っていくものはどれで、家に置いていくものはどれですか？よく考えてください！",
          "شكرا على حضورك! لا أحد يستطيع العمل بلا قهوة. – عفوا، جئت من أجل العمل الصيفي."}) {
        sentence->question = Say("What can I do for you?", text);
        for (const auto& [width, height] : {std::pair(960, 720), {420, 860}, {1280, 720}}) {
            Screen::Instance().Resize(width, height);
            Show(sentence);
            const Label& label = *ui->questionLabel;
            // The label lies in the bubble's inner Lines object, so the bubble is two levels up.
            // Its height is compared as well, because a label that isn't cut could still stick
            // out.
            const Widget& bubble = *label.object().Parent()->Parent()->Get<Widget>();
            EXPECT_FALSE(label.Layout().isCut) << text << " at " << width;
            EXPECT_LT(label.Height(), bubble.Height()) << text << " at " << width;
        }
    }
}

// The width in units stays the same, so the change of height alone has to bring a new layout. The
// way back to 720 checks that the page also shrinks.
TEST_F(TalkTest, ThePageIsAsHighAsAScreenThatOnlyGotLower) {
    Show(Choice());
    // All of them are as wide in units.
    for (const int height : {720, 960, 720}) {
        Screen::Instance().Resize(960, height);
        app.Run(0.1);
        EXPECT_EQ(view->object().Child("Slide/Page")->Get<Widget>()->Height(), height);
    }
}

TEST_F(TalkTest, EveryKindOfQuestionIsAnsweredWithTheKeyboard) {
    using enum engine::Key;
    engine::Resources::Instance().LoadTemplate("theme/Focus")->Instantiate(&root);
    Show(Choice());
    app.Run(1);
    // Tab and Down lead to button2, the first wrong answer, which is number 0.
    for (const engine::Key key : {Tab, Down, Enter}) Key(key);
    EXPECT_THAT(TakeEvents(), ElementsAre("0"));

    const auto scramble = std::make_shared<Params>();
    scramble->mode = Mode::WORDSCRAMBLE;
    scramble->wordScrambleCorrectAnswer = Say("Go home");
    scramble->correctAnswers = Say({"Go", "home"});
    Show(scramble);
    app.Run(1);
    // The focus is on the new question's first word already.
    for (const engine::Key key : {Enter, Enter}) {
        Key(key);
        app.Run(0.3);
    }
    EXPECT_THAT(Words(ui->wordScrambleSentenceTable->object()), ElementsAre("Go", "home"));

    const auto rating = std::make_shared<Params>();
    rating->mode = Mode::FEEDBACK;
    rating->question = Say("Did you like it?");
    // A rating has no right answer, but a record with an empty list counts as having nothing to
    // ask, so the question fills the place.
    rating->correctAnswers = {rating->question};
    Show(rating);
    app.Run(1);
    // Four steps to the right and one back make three.
    for (const engine::Key key : {Right, Right, Right, Right, Left, Enter}) Key(key);
    EXPECT_THAT(TakeEvents(), ElementsAre("3"));
}

TEST_F(TalkTest, TheSamplesShowEveryKindOfQuestionWithoutAComplaint) {
    RegisterDevtoolsTypes();
    World::Instance().LoadSingle("DemoConversation").Drop();
    app.Run(1);
    for (int i = 0; i < 9; ++i) {
        // Goes through F1 to F9, which relies on the enum listing these keys in a row. At the
        // fifth sample F10 is pressed as well.
        Key(engine::Key(int(engine::Key::F1) + i));
        if (i == 4) Key(engine::Key::F10);
        app.Run(0.5);
    }
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
        EXPECT_THAT(TakeLog(level), IsEmpty());
}

// The effect by itself

struct Effect {
    // The object is made inactive, so that the effect doesn't start before a test switches it on.
    // Its particles come for 0.2 seconds and live for 0.1, so it is over after about 0.3. `off` is
    // inactive from the start, to check that the effect wakes nothing it didn't hide itself.
    explicit Effect(Object& parent) : object(Object::NewInactive("CorrectAnswer", &parent)) {
        ParticleSystem& bits = Object::New("Bits", &object).Add<ParticleSystem>();
        bits.duration = 0.2f;
        bits.life = {0.1f, 0.1f};
        run.fx.emplace_back(bits);
        run.objToHideTemporarily = {Ref(sign), Ref(off)};
        off.SetActive(false);
    }
    // The order of these members matters: they are initialised from top to bottom, and `run` is
    // added to `object`. The constructor's body comes last and can use them all.
    Object& object;
    ConversationCorrectAnswerDeactivate& run = object.Add<ConversationCorrectAnswerDeactivate>();
    Object& sign = Object::New("Sign");
    Object& off = Object::New("Off");
};

TEST_F(TalkTest, TheEffectHidesWhatIsInItsWay) {
    Effect effect(root);
    int completed = 0;
    effect.object.SetActive(true);
    effect.run.effectComplete = Callback<void()>::Of([&] { ++completed; });
    // Checked without running a frame: the sign is hidden as soon as the effect is switched on.
    EXPECT_FALSE(effect.sign.IsActive());
    app.Run(1);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(effect.object.IsActiveSelf());
    EXPECT_TRUE(effect.sign.IsActive());
    EXPECT_FALSE(effect.off.IsActive());
}

TEST_F(TalkTest, AnEffectThatIsCutOffGivesBackWhatItHid) {
    Object& page = Object::New("Page", &root);
    Effect effect(page);
    int completed = 0;
    effect.object.SetActive(true);
    effect.run.effectComplete = Callback<void()>::Of([&] { ++completed; });
    app.Run(0.1);
    // At 0.1 seconds the effect is still playing. Switching off its parent must bring the sign
    // back and call effectComplete at once, and switching the parent on again must neither resume
    // the effect nor call a second time.
    page.SetActive(false);
    EXPECT_TRUE(effect.sign.IsActive());
    EXPECT_EQ(completed, 1) << "whoever waits for it goes on";
    page.SetActive(true);
    app.Run(1);
    EXPECT_FALSE(effect.object.IsActive()) << "it doesn't play again";
    EXPECT_EQ(completed, 1);
}

// The adventure's keys

TEST_F(TalkTest, KeysForDevelopersWorkInTheirAdventuresOnly) {
    root.Add<Adv::KeyboardInputView>();
    Object& tree = Object::New("tree");
    VocabLabelModel& labels = VocabLabelModel::Instance();
    labels.AddLabel(tree);
    globals.Set("runtime.qa.debug_controls_enabled", true);

    // F goes round in three steps: labels on, labels in the native language, labels off.
    Key(engine::Key::F);
    EXPECT_TRUE(labels.AllLabelsVisible());
    Key(engine::Key::F);
    EXPECT_TRUE(labels.AllLabelsVisible() && labels.Native());
    Key(engine::Key::F);
    EXPECT_FALSE(labels.AllLabelsVisible() || labels.Native());

    // The debug global is still set, but T doesn't go by it alone: cheat is switched on just when
    // the adventure's own dev_mode_enabled is true.
    AdvModel::Instance().configValues.dev_mode_enabled = false;
    Key(engine::Key::T);
    EXPECT_FALSE(GameConfigModel::Instance().cheat);
    AdvModel::Instance().configValues.dev_mode_enabled = true;
    Key(engine::Key::T);
    EXPECT_TRUE(GameConfigModel::Instance().cheat);
}

TEST_F(TalkTest, ABubblesTailPointsAtTheSpeaker) {
    Object& eye = Object::New("Eye");
    eye.Add<Camera>();
    eye.SetTag("MainCamera");
    Object& bubble = Make("bubble").object();
    bubble.Get<Widget>()->SetSize(600, 100);
    Sprite& tail = Make<Sprite>("tail", &bubble);
    With<BubbleTail>(bubble, [&](auto& view) { view.tail = &tail; });
    const auto speaker = std::make_shared<ActorVO>();
    speaker->sceneObject = Object::New("Tom");
    globals.Set("runtime.adv.speaker", speaker);
    enum Side { None, Left, UpLeft, UpRight };
    // The first three places are in front of the camera and move further and further left. The
    // fourth is far outside the view and the fifth behind the camera, so neither gets a tail.
    const std::pair<Vec3, Side> cases[] = {{{1, -1.5f, 4}, UpRight},
                                           {{-0.5f, -1.5f, 4}, UpLeft},
                                           {{-3, -1.5f, 4}, Left},
                                           {{-30, -1.5f, 4}, None},
                                           {{0, -1.5f, -4}, None}};
    for (const auto& [place, side] : cases) {
        speaker->sceneObject->SetPosition(place);
        app.Step();
        const Vec3 at = tail.object().LocalPosition();
        // The bubble is 600 by 100 around its middle, so its left edge is at -300 and its upper
        // edge at 50. An x of -310 would be Left and one of -100 UpLeft.
        const Side seen = !tail.object().IsActive() ? None : at.x < -300 ? Left : at.x < 0 ? UpLeft : UpRight;
        EXPECT_EQ(seen, side) << place.x;
        // A tail on the upper side must lie above 50, and one on the left must not.
        EXPECT_EQ(seen == UpLeft || seen == UpRight, tail.object().IsActive() && at.y > 50);
    }
}

}  // namespace
