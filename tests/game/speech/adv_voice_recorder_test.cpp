/*
 * Follows a spoken answer from the press of the button to its outcome, with a fake microphone and
 * a local server as the recognizer. A test asks a question with its options, sets what the server
 * will hear, and then answers for some seconds. The recorder creates a recognizer, streams the
 * sound, asks for the result and deletes the recognizer again. Outcome then yields the matching
 * option or the name of an event that tells what went wrong. The later tests break this path at
 * different points and check that the next answer isn't harmed.
 */
#include "game/speech/adv_voice_recorder.h"

#include "tests/game/speech/voice_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// With a server that answers as it is told.
class RecorderTest : public VoiceTest {
public:
    RecorderTest() {
        globals.Set("env.voiceServer", server.Address(""));
        // Creating and deleting use the same address and differ in their body alone. Creating
        // hands out the id r1 and a cookie, and both have to come back with the later requests.
        server.On("/api", [this](const HttpServer::Request& request) {
            if (request.body.contains("delete")) return farewell;
            return HttpServer::Reply{.body = R"({"recognizer-id": "r1"})", .headers = {{"Set-Cookie", "at=3; Path=/"}}};
        });
        server.On("/recognize", [this](const HttpServer::Request& request) {
            const bool isResult = request.headers.at("event-type") == "get-result";
            // The replies are read when a request arrives, so a test can change them after the
            // fixture is built. Steps other than get-result are answered with an empty reply.
            return isResult ? result : HttpServer::Reply{};
        });
    }

    // Doubled braces stand for single ones in the format. The transcript goes in unescaped, so it
    // must not contain quotes.
    void Constrained(const std::string& transcript, int score) {
        result.body = Format(R"({{"results": [{{"cobalt_object": "constrained_results", "transcript": "{}",
            "score": {}}}]}})", transcript, score);
    }

    // Declared before the server so that they outlive it, because its handlers read them.
    HttpServer::Reply result, farewell;
    HttpServer server;
};

}  // namespace

TEST_F(RecorderTest, TheVoiceIsSentPieceByPiece) {
    Ask("choice", {"Yes, please.", "É ü"});
    Constrained("YES PLEASE", 100);
    Answer(0.9);
    EXPECT_EQ(Outcome(), "Yes, please.");
    // The outcome is known before the recognizer is deleted. The second request to this address is
    // the deletion, and without this wait it could be missing from the list.
    StepUntil(app, [&] { return server.Count("/api") == 2; });
    const auto requests = server.Requests();
    std::vector<std::string> events;
    size_t bytes = 0;
    for (const auto& request : requests) {
        if (request.path == "/api") continue;
        events.push_back(request.headers.at("event-type"));
        EXPECT_EQ(request.headers.at("recognizer-id"), "r1");
        EXPECT_EQ(request.headers.at("cookie"), "at=3");
        if (events.back() == "streaming-audio") bytes += request.body.size();
    }
    EXPECT_EQ(requests.front().body,
              R"({"type":"create-recognizer","recognizer-type":"constrained","model-id":"constrained",)"
              R"("synchronous":false,"transcripts":["YES PLEASE","E ?"]})");
    EXPECT_EQ(requests.back().body, R"({"type":"delete-recognizer","recognizer-id":"r1"})");
    EXPECT_THAT(events, ElementsAre("streaming-audio", "streaming-audio", "streaming-audio", "streaming-audio",
                                    "clear-audio-queue", "end-session", "get-result"));
    // Every sample takes two bytes, so no part of the clip was lost or sent twice.
    EXPECT_EQ(bytes, size_t(AdvVoiceRecorder::Instance().clipLength) * 2);
}

TEST_F(RecorderTest, TheScoreDecidesWhatCounts) {
    const struct {
        const char *mode, *transcript;
        int score;
        // In a choice a score of 100 is enough and 99 is not; in scrambleAssessment it has to be
        // above 500. A transcript that is none of the options fails however high its score. In
        // plain scramble it is no error but an empty list of words.
        const char* outcome;
    } cases[] = {{"choice", "THE CAT", 100, "The cat."},
                 {"choice", "THE CAT", 99, "ADV_VOICE_UNRECOGNIZED"},
                 {"choice", "THE COW", 900, "ADV_VOICE_UNRECOGNIZED"},
                 {"scrambleAssessment", "THE CAT", 500, "ADV_VOICE_UNRECOGNIZED"},
                 {"scrambleAssessment", "THE CAT", 501, "words [The cat.]"},
                 {"scramble", "THE COW", 900, "words "}};
    for (const auto& [mode, transcript, score, outcome] : cases) {
        Ask(mode, {"A dog.", "The cat."});
        Constrained(transcript, score);
        Answer(0.3);
        EXPECT_EQ(Outcome(), outcome) << mode << " " << score;
    }
    // A low score is an ordinary miss and leaves no warning. The two lines come from the two cases
    // with THE COW.
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr("THE COW"), HasSubstr("THE COW")));
    Ask("choice", {"A dog."});
    // A body that isn't JSON counts as not understood, not as a failed recognizer.
    result.body = "no answer";
    Answer(0.3);
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
}

TEST_F(RecorderTest, AHardlyTouchedButtonIsTooShort) {
    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    // No time passes between press and release. The server would have accepted the answer, so its
    // length is the sole reason for the outcome.
    dispatcher.Dispatch("ADV_START_RECORDING");
    dispatcher.Dispatch("ADV_STOP_RECORDING");
    EXPECT_EQ(Outcome(), "ADV_VOICE_TOO_SHORT");
}

TEST_F(RecorderTest, TheErrorOfAnEarlierAnswerLeavesTheNextOneAlone) {
    // The deletion of the first recognizer gets no reply and runs into its timeout later, around
    // the second answer. That error may be logged but must not become the second answer's outcome.
    farewell.hangs = true;
    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    Answer(0.3);
    EXPECT_EQ(Outcome(), "A dog.");
    app.Run(14);
    Ask("choice", {"A dog."});
    Answer(2);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Timeout reached"));
    EXPECT_EQ(Outcome(), "A dog.");
    EXPECT_THAT(events, IsEmpty());
}

TEST_F(RecorderTest, AnAnswerToAQuestionThatIsGoneIsDropped) {
    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    Answer(0.3);
    // The new question also has A dog among its options. The earlier answer is dropped all the
    // same, since it belongs to the question and not to the text.
    Ask("choice", {"A cow.", "A dog."});
    EXPECT_EQ(Outcome(), "");
}

TEST_F(RecorderTest, ARecognizerThatFailsIsAFailedAnswer) {
    Ask("choice", {"A dog."});
    result.status = 500;
    Answer(0.3);
    EXPECT_EQ(Outcome(), "ADV_RECOGNIZER_ERROR");
    EXPECT_EQ(globals.Get<int>("runtime.adv.error"), 1);
    TakeLog(LogLevel::Error);
}

TEST_F(RecorderTest, WhoHoldsTheButtonForTooLongIsToldSo) {
    const auto isTooLong = [&] { return globals.Get<bool>("runtime.pronunciation.recording.tooLong"); };
    Ask("choice", {"A dog."});
    dispatcher.Dispatch("ADV_START_RECORDING");
    // The limit lies between 14 and 16 seconds of holding the button.
    app.Run(14);
    EXPECT_FALSE(isTooLong());
    app.Run(2);
    EXPECT_TRUE(isTooLong());
    dispatcher.Dispatch("ADV_STOP_RECORDING");
    EXPECT_EQ(Outcome(), "ADV_RECOGNIZER_ERROR");
    // Letting go doesn't clear the mark, so the player can still be told. The next answer that
    // works does.
    EXPECT_TRUE(isTooLong());
    TakeLog(LogLevel::Error);

    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    Answer(0.3);
    EXPECT_EQ(Outcome(), "A dog.");
    EXPECT_FALSE(isTooLong());
}

TEST_F(RecorderTest, AListenerThatThrowsLeavesNobodyWaiting) {
    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    dispatcher.AddListener("ADV_VOICE_RESULT", Callback<void()>::Of([] { throw std::runtime_error("no"); }));
    Answer(0.3);
    // Called for the wait alone; its value doesn't matter here. The exception must be logged and
    // counted as an error, and the response must be marked as over, or the adventure would wait
    // on.
    Outcome();
    EXPECT_EQ(globals.Get<int>("runtime.adv.error"), 1);
    EXPECT_FALSE(globals.Get<bool>("runtime.adv.inVoiceResponse"));
    TakeLog(LogLevel::Exception);
}

TEST_F(RecorderTest, WithoutAMicrophoneItSaysSoOnce) {
    microphone.SetDevices({});
    // Three presses fail alike but leave a single warning between them, and the server isn't even
    // asked for a recognizer.
    for (int press = 0; press < 3; ++press) {
        Ask("choice", {"A dog."});
        Answer(0.3);
        EXPECT_EQ(Outcome(), "ADV_RECOGNIZER_ERROR");
    }
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr("no microphone")));
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(RecorderTest, WhatAMicrophoneHeardUntilItWasPulledOutIsNoAnswer) {
    Ask("choice", {"A dog."});
    Constrained("A DOG", 900);
    dispatcher.Dispatch("ADV_START_RECORDING");
    app.Run(0.5);
    // The device in use disappears in the middle of the recording and another takes its place. The
    // half second already heard is not sent on as an answer, although the server would accept it.
    microphone.SetDevices({"Headset"});
    app.Run(1);
    dispatcher.Dispatch("ADV_STOP_RECORDING");
    EXPECT_EQ(Outcome(), "ADV_RECOGNIZER_ERROR");
}

TEST_F(RecorderTest, TheButtonForgetsAFailureOnceSpeakingWorksAgain) {
    const auto hasFailed = [&] { return globals.Get<int>("runtime.adv.error") == 1; };
    Ask("choice", {"A dog."});
    result.status = 500;
    Answer(0.3);
    Outcome();
    EXPECT_TRUE(hasFailed());
    TakeLog(LogLevel::Error);
    result.status = 200;
    // A COW is not an option, so the answer is wrong, but the recognizer worked. That is enough to
    // clear the failure.
    Constrained("A COW", 900);
    // There is no new question here, so the test switches recording on itself before the next
    // press.
    globals.Set("runtime.pronunciation.recording.enabled", true);
    Answer(0.3);
    EXPECT_EQ(Outcome(), "ADV_VOICE_UNRECOGNIZED");
    EXPECT_FALSE(hasFailed());

    microphone.SetDevices({});
    app.Run(0.5);
    globals.Set("runtime.pronunciation.recording.enabled", true);
    Answer(0.3);
    Outcome();
    EXPECT_TRUE(hasFailed());
    // A new microphone clears the failure by itself, without another press.
    microphone.SetDevices({"Desk"});
    app.Run(1);
    EXPECT_FALSE(hasFailed());
}

TEST_F(RecorderTest, TheLongestOptionThatWasSaidCounts) {
    const struct {
        List<std::string> options;
        std::vector<std::string> words;
        // The options 3D and too match by sound, as THREE D and TWO. Where ice and ice cream both
        // fit, the longer one is taken. BLACK begins black cat, DOG breaks it off, and then dog
        // isn't counted either. An empty option is passed over, unknown words are skipped, and a
        // word said twice counts twice.
        List<std::string> said;
    } cases[] = {{{"the", "cat", "3D"}, {"THE", "THREE", "D", "CAT"}, {"the", "3D", "cat"}},
                 {{"ice", "ice cream"}, {"ICE", "CREAM"}, {"ice cream"}},
                 {{"too", "late"}, {"TWO", "LATE"}, {"too", "late"}},
                 {{"black cat", "dog"}, {"BLACK", "DOG"}, {}},
                 {{"", "dog"}, {"WELL", "DOG", "DOG"}, {"dog", "dog"}}};
    for (const auto& [options, words, said] : cases) {
        Ask("scramble", options);
        EXPECT_EQ(AdvVoiceRecorder::MatchWordsToTokens(words), said);
    }
}
