#include "game/speech/own_recognizer.h"

#include <signal.h>

#include "game/speech/cobalt.h"
#include "tests/game/speech/voice_support.h"

using namespace engine;
using namespace game;

namespace {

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
    Say("amina_everybody_likes_the_table_look_at_the_list_again");
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
    Ask("choice", kOptions);
    Answer(std::vector<float>(Microphone::kRate));
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
}

TEST_F(VoiceTest, WordsAreHeardInTheirOrder) {
    Ask("scramble", {"nervous?", "you", "questions", "Are"});
    Say("amina_are_you_nervous");
    EXPECT_EQ(Outcome(), "words [Are][you][nervous?]");
}

TEST_F(VoiceTest, ARecognizerThatDiesIsStartedAgain) {
    LocalServer server("recognizer");
    ASSERT_TRUE(server.Start());
    const pid_t first = server.Process();
    const std::string address = server.Address();
    kill(first, SIGKILL);
    StepUntil(app, [&] {
        server.Watch();
        return server.Process() != first;
    });
    EXPECT_EQ(server.Address(), address);
    const WebResponse response = Await(app, Web::Instance().Post(address + "/api", "{}"));
    EXPECT_EQ(response.status, 400) << response.error;
}

TEST_F(VoiceTest, AProgramThatIsntThereIsMissedOnce) {
    LocalServer server("no such program");
    EXPECT_FALSE(server.Start());
    EXPECT_FALSE(server.Start());
    EXPECT_EQ(server.Address(), "");
    EXPECT_EQ(TakeLog(LogLevel::Warning).size(), 1u);
}
