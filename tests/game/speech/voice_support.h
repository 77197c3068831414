/*
 * Gives speech tests a microphone, a recorder and a list of the events that the recorder raises. A
 * test asks a question with Ask, answers it with Say, SayAs, Play or Answer, and reads what came
 * of it with Outcome. Ask must come first, because it sets the mode and the options and resets the
 * recorder. The constructor sets up the device and the listeners before it runs the app.
 */
#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/audio/microphone.h"
#include "game/speech/adv_voice_recorder.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

/// A player with a microphone, before a question.
class VoiceTest : public GameTest {
public:
    using State = game::AdvVoiceRecorder::State;

    VoiceTest() {
        microphone.SetDevices({"Desk"});
        game::AdvVoiceRecorder::Instance().Reset();
        game::MicrophoneData::Instance();
        // The lambda may keep the bare pointer, because string literals live as long as the
        // program.
        for (const char* event : {"ADV_VOICE_UNRECOGNIZED", "ADV_VOICE_TOO_SHORT", "ADV_RECOGNIZER_ERROR"})
            dispatcher.AddListener(event, engine::Callback<void()>::Of([this, event] { events.push_back(event); }));
        dispatcher.AddListener("ADV_VOICE_RESULT", engine::Bind<&VoiceTest::OnResult>(this));
        dispatcher.AddListener("ADV_SCRAMBLE_RESULT", engine::Bind<&VoiceTest::OnWords>(this));
        // The microphone opens.
        app.Run(0.5);
    }

    void Ask(const std::string& mode, game::List<std::string> options) {
        globals.Set("runtime.adv.mode", mode);
        globals.Set("runtime.adv.options", game::Share(std::move(options)));
        game::AdvVoiceRecorder::Instance().Reset();
    }

    /// Holds the button while a sound lasts.
    void Answer(const std::vector<float>& samples, int rate = engine::Microphone::kRate) {
        dispatcher.Dispatch("ADV_START_RECORDING");
        microphone.Speak(samples, rate);
        while (microphone.IsSpeaking()) app.Step(1.0 / 60);
        // The button is held a little longer than the sound, so that its end is recorded too.
        app.Run(0.2);
        dispatcher.Dispatch("ADV_STOP_RECORDING");
    }
    void Answer(double seconds) {
        // A steady level of 0.25 instead of a voice: half a second makes kRate / 2 samples.
        Answer(std::vector<float>(size_t(seconds * engine::Microphone::kRate), 0.25f));
    }
    /// One of the course's recordings.
    void Say(const std::string& name) { Play("/assets/sound/voices/" + name); }
    /// A voice that the recognizer wasn't built with.
    void SayAs(const std::string& name) { Play("/tests/game/speech/voices/" + name); }
    void Play(const std::string& name) {
        const auto clip = Clip(name);
        Answer(clip->Samples(), clip->Rate());
    }
    static std::shared_ptr<engine::AudioClip> Clip(const std::string& name) {
        // Names start with a slash, as SOURCE_DIR is put right before them. value() throws where
        // the file can't be read, which fails the test at once.
        return engine::AudioClip::FromFile(engine::Files::Read(SOURCE_DIR + name + ".ogg").value());
    }

    State Now() { return globals.Get<State>("runtime.pronunciation.recording.state"); }
    /// The game's time stands still, so that no answer comes too late where the machine is busy.
    void AwaitRecognizer(const std::function<bool()>& hasAnswered) { StepUntil(app, hasAnswered, 600, 0); }
    /// The one event that comes of the answer.
    std::string Outcome() {
        AwaitRecognizer([&] { return Now() == State::idle; });
        // Takes the first event and empties the list, so the next question starts with none. ""
        // means that the recorder went idle without an event.
        return events.empty() ? "" : std::exchange(events, {}).front();
    }

    engine::Microphone& microphone = engine::Microphone::Instance();
    std::vector<std::string> events;

private:
    void OnResult(const std::string& option) { events.push_back(option); }
    void OnWords(const std::shared_ptr<game::List<std::string>>& words) {
        std::string line;
        for (const std::string& word : *words) line += "[" + word + "]";
        // The words {"Can", "I"} become "words [Can][I]". The brackets keep "a b" apart from "a"
        // and "b", and the prefix tells an empty list from no event.
        events.push_back("words " + line);
    }
};
