/*
 * Plays recorded voices to the speech recognizer and checks its verdicts on three levels: through
 * the game's recorder with Ask, a sound and Outcome; through a CobaltRequest of its own; and
 * through plain web posts. The fixture turns a recorder's answer into one string, while a
 * request's answer comes in a callback that the test waits for. The last tests run LocalServer
 * objects of their own, to kill a process or to name a program that doesn't exist.
 */
#include "game/speech/own_recognizer.h"

#include <signal.h>

#include "engine/audio/resample.h"
#include "game/speech/cobalt.h"
#include "tests/game/speech/voice_support.h"

using namespace engine;
using namespace game;

namespace {

// Choice questions offer these, and a recognized answer comes back as the option's exact text,
// with its capitals and marks.
const List<std::string> kOptions = {"Are you nervous?", "Any questions?", "Good night. Sleep well."};

}  // namespace

TEST_F(VoiceTest, TheGameUnderstandsItsPlayerByItself) {
    Ask("choice", kOptions);
    Say("amina_any_questions");
    EXPECT_EQ(Outcome(), "Any questions?");
    Ask("choice", kOptions);
    Say("amina_are_you_nervous");
    EXPECT_EQ(Outcome(), "Are you nervous?");
}

TEST_F(VoiceTest, AnotherLineAndSilenceAreNoAnswers) {
    Ask("choice", kOptions);
    Say("amina_everybody_likes_the_table_but_one_thing_is");
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
    Ask("choice", kOptions);
    // One second of zeros, since kRate samples fill a second.
    Answer(std::vector<float>(Microphone::kRate));
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
}

TEST_F(VoiceTest, HighAndDeepVoicesAreHeardAsWellAsOthers) {
    Ask("choice", kOptions);
    SayAs("child_are_you_nervous");
    EXPECT_EQ(Outcome(), "Are you nervous?");
    Ask("choice", kOptions);
    SayAs("child_everybody_likes_the_table");
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
    Ask("choice", kOptions);
    SayAs("deep_any_questions");
    EXPECT_EQ(Outcome(), "Any questions?");
}

TEST_F(VoiceTest, ALessonHearsTheSoundThatItTeachesAndOtherWords) {
    // A recording, the sentence it is held against, the practised sound with the words that hold
    // it, and the sounds that should score 0.
    struct Said {
        std::string file, line;
        CobaltRequest::Practice practised;
        std::vector<std::string> wrong;
    };
    const std::string voices = "/tests/game/speech/voices/", course = "/assets/sound/voices/";
    const std::string cake = "THE CAT ATE THE CAKE FROM MY PLATE";
    const CobaltRequest::Practice cakes{"EY", {"CAT", "ATE", "CAKE", "PLATE"}};
    const CobaltRequest::Practice teas{"IY", {"TEA", "PLEASE"}};
    // A sound outside the practised one can fail too: whoever says "coffee" where "TEA" is due
    // fails T, though the lesson is about IY. In the second case "keck" for "cake" fails EY alone.
    const Said all[] = {
        {voices + "man_the_cat_ate_the_cake", cake, cakes, {}},
        {voices + "man_the_cat_ate_the_keck", cake, cakes, {"EY"}},
        {voices + "scotsman_i_have_a_bug", "I HAVE A BAG A MAP AND A PLAN", {"AE", {"BAG", "MAP", "PLAN"}}, {"AE"}},
        {voices + "woman_a_big_dreenk", "A BIG DRINK WITH MILK", {"IH", {"BIG", "DRINK", "WITH", "MILK"}}, {"IH"}},
        {voices + "scotsman_i_sink", "I THINK IT IS ON THURSDAY", {"TH", {"THINK", "THURSDAY"}}, {"TH"}},
        {course + "tom_a_tea_please", "A TEA PLEASE", teas, {}},
        {course + "caucasian_female1_a_coffee_please", "A TEA PLEASE", teas, {"T"}},
        {course + "caucasian_male1_a_coffee_please", "A TEA PLEASE", teas, {"T"}},
    };
    for (const Said& said : all) {
        // The callback writes here by reference, so the loop must not go on to the next recording
        // before the answer has come.
        std::shared_ptr<Message> answer;
        const auto request =
            std::make_shared<CobaltRequest>(std::vector<std::string>{said.line}, Recognizer_Type::SPEECH_VERIFICATION);
        request->practised = said.practised;
        request->OnCompleteFull.Add(CobaltRequest::OnCompleteCallbackFull::Of(
            [&](CobaltRequest&, const std::shared_ptr<Message>& message) { answer = message; }));
        request->Start();
        const auto clip = Clip(said.file);
        // A clip has its own sample rate, and the request is fed at the microphone's.
        request->SendData(Resampled(clip->Samples(), clip->Rate(), Microphone::kRate));
        request->End();
        AwaitRecognizer([&] { return answer != nullptr; });
        // The next lines read the first result, so a missing one has to end the test here.
        ASSERT_TRUE(answer->results && !answer->results->empty()) << said.file;
        std::vector<std::string> failed;
        // Tokens that start with '<' are passed over, whatever their score. The rest count as
        // failed at exactly 0.
        for (const PhonemeResult& sound : *answer->results->front().token_correctness)
            if (!sound.token.starts_with('<') && sound.score == 0) failed.push_back(sound.token);
        EXPECT_EQ(failed, said.wrong) << said.file;
    }
}

TEST_F(VoiceTest, OnlyTheGameIsAnsweredAndNoEndlessWord) {
    const std::string address = Cobalt::Instance().BaseUrl();
    const auto status = [&](const std::string& url, const std::string& word) {
        // The word goes into the JSON as it is, so it may hold no quotes or backslashes. "TEA"
        // gives "transcripts": ["TEA"].
        return Await(app, Web::Instance().Post(url + "/api", R"({"type": "create-recognizer", "recognizer-type": )"
                                                             R"("speech-verification", "transcripts": [")" +
                                                                 word + "\"]}"))
            .status;
    };
    EXPECT_EQ(status(address, "TEA"), 200);
    EXPECT_EQ(status(address, std::string(4000, 'A')), 413);
    // Without what follows its last slash, the address no longer leads to the recognizer, and the
    // same request gets 404.
    EXPECT_EQ(status(address.substr(0, address.rfind('/')), "TEA"), 404);
}

TEST_F(VoiceTest, ASentenceIsJudgedByWhatWasSaidAndAnythingElseIsNone) {
    // The sentence that the scrambled words should form. It stays set for the whole loop, while
    // Ask sets the words anew for each recording.
    globals.Set("runtime.adv.scrambleCorrect", std::string("Can I have a cheese sandwich, please?"));
    const std::string voices = "/tests/game/speech/voices/", course = "/assets/sound/voices/";
    const std::pair<std::string, std::string> all[] = {
        {course + "caucasian_male1_can_i_have_a_cheese_sandwich_please",
         "[Can][I][have][a][cheese][sandwich,][please?]"},
        {voices + "woman_can_i_has", "[Can][I][has][a][cheese][sandwich,][please?]"},
        {course + "amina_are_you_nervous", ""},
        {course + "tom_a_tea_please", ""},
        {voices + "cough", ""},
    };
    for (const auto& [said, words] : all) {
        Ask("scramble", {"sandwich,", "has", "I", "cheese", "please?", "Can", "a", "have"});
        Play(said);
        EXPECT_EQ(Outcome(), "words " + words) << said;
    }
}

TEST_F(VoiceTest, ARecognizerThatDiesIsStartedAgain) {
    LocalServer server("recognizer");
    ASSERT_TRUE(server.Start());
    const pid_t first = server.Process();
    const std::string address = server.Address();
    // SIGKILL can't be caught, so the process gets no chance to tidy up or say goodbye.
    kill(first, SIGKILL);
    StepUntil(app, [&] {
        // Watch has to be called again and again, as it is here where the death is noticed and a
        // new process started.
        server.Watch();
        return server.Process() != first;
    });
    // Whoever has kept the address can go on using it after the restart.
    EXPECT_EQ(server.Address(), address);
    const WebResponse response = Await(app, Web::Instance().Post(address + "/api", "{}"));
    // A request without a type is refused with 400. That is enough to show that the new process
    // listens and answers.
    EXPECT_EQ(response.status, 400) << response.error;
}

TEST_F(VoiceTest, AProgramThatIsntThereIsMissedOnce) {
    LocalServer server("no such program");
    EXPECT_FALSE(server.Start());
    EXPECT_FALSE(server.Start());
    EXPECT_EQ(server.Address(), "");
    // Two failed starts leave one warning between them.
    EXPECT_EQ(TakeLog(LogLevel::Warning).size(), 1u);
}
