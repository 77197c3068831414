/*
 * Builds a MicrophoneView from bare parts and checks the word it shows as the recording state, the
 * button's visibility and the microphone's devices change. The view has to be complete before its
 * object is switched on. Device changes get a second to be noticed, while changed globals show at
 * once.
 */
#include "game/presentation/conversation/microphone_view.h"

#include "game/ui/tutorial/tutorial_service.h"
#include "tests/game/speech/voice_support.h"

using namespace engine;
using namespace game;

TEST_F(VoiceTest, TheMicrophonesButtonTellsWhatItDoes) {
    Object& object = Object::New("Microphone");
    // Kept inactive until the fields below are filled, so that the view doesn't start without its
    // parts.
    object.SetActive(false);
    auto& view = object.Add<MicrophoneView>();
    const auto part = [&](const char* name) -> Object& { return Object::New(name, &object); };
    Object& button = part("Button");
    button.Add<Widget>();
    view.button = &button.Add<Button>();
    view.sign = &part("Sign").Add<Sprite>();
    view.word = &part("Word").Add<Label>();
    view.wordFrame = &part("Frame").Add<Widget>();
    view.page = &part("Page").Add<Widget>();
    view.rings = &part("Rings");
    const std::pair<MicrophoneView::Look*, const char*> looks[] = {
        {&view.ready, "ready"},    {&view.listening, "listening"}, {&view.thinking, "thinking"}, {&view.heard, "heard"},
        {&view.error, "no sound"}, {&view.disabled, "off"},        {&view.missing, "missing"}};
    // A look's text is the key of a string in the sheet. Key and string are the same here, so the
    // label's word tells which look is on.
    for (const auto& [look, name] : looks) {
        look->text = name;
        globals.Set(Format("sheet.strings.{}.text", name), name);
    }
    object.SetActive(true);
    app.Step();

    Ask("choice", {"A dog."});
    EXPECT_EQ(view.word->Text(), "ready");
    globals.Set("runtime.pronunciation.recording.state", State::recording);
    EXPECT_EQ(view.word->Text(), "listening");
    globals.Set("runtime.pronunciation.recording.state", State::processing);
    EXPECT_EQ(view.word->Text(), "thinking");
    globals.Set("runtime.pronunciation.recording.state", State::idle);
    globals.Set("runtime.adv.error", AdvVoiceRecorder::ButtonVisibility::disabled);
    EXPECT_EQ(view.word->Text(), "off");
    globals.Set("runtime.adv.error", AdvVoiceRecorder::ButtonVisibility::enabled);
    // Pulled out, and back.
    microphone.SetDevices({});
    app.Run(1);
    EXPECT_EQ(view.word->Text(), "missing");
    // No pointer leads there.
    TutorialService& tutorial = TutorialService::Instance();
    // A highlight asked for while the microphone is missing has to be gone after one step.
    tutorial.AddHighlight(HighlightStyle::ARROW, button.Get<Widget>());
    app.Step();
    EXPECT_TRUE(tutorial.highlights(HighlightStyle::ARROW).empty());
    microphone.SetDevices({"Headset"});
    app.Run(1);
    EXPECT_EQ(view.word->Text(), "ready");
    // It gives no sound, which shows once somebody speaks; then it does.
    microphone.SetMute(true);
    microphone.SetDevices({"Broken"});
    app.Run(1);
    EXPECT_EQ(view.word->Text(), "ready");
    // A mute device looks like any other until an answer is recorded from it. The recording then
    // ends in a recognizer error, and the view treats the microphone as missing.
    Answer(1.0);
    EXPECT_EQ(Outcome(), "ADV_RECOGNIZER_ERROR");
    app.Run(0.1);
    EXPECT_EQ(view.word->Text(), "missing");
    microphone.SetMute(false);
    app.Run(0.1);
    // Sound alone ends that state, without a change of devices. Which look follows is left open.
    EXPECT_NE(view.word->Text(), "missing");
}
