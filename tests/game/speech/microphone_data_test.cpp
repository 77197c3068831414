/*
 * Plays made-up samples and device lists into the engine's microphone and checks what reaches its
 * two readers: a stream that cuts sound into pieces of a fixed size, and the shared data that
 * keeps the chosen device's name in a global. The tests let the app run between a change of
 * devices and the check.
 */
#include "game/speech/microphone_data.h"

#include <numeric>

#include "tests/game/speech/voice_support.h"

using namespace engine;
using namespace game;
using testing::Each;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr auto kChosen = "persist.settings.microphone";

std::string Recorded() { return Globals::Instance().Get<std::string>(kChosen); }

}  // namespace

TEST_F(VoiceTest, PiecesComeWholeAndInOrder) {
    std::vector<float> counted(20'000);
    // Counting from 1 makes a lost, doubled or swapped sample show, and tells speech from the
    // zeros of silence.
    std::iota(counted.begin(), counted.end(), 1.0f);
    MicrophoneStream stream(5000);
    stream.Start();
    stream.GetChunks(true);
    microphone.Speak(counted, Microphone::kRate);
    std::vector<float> heard;
    const auto take = [&](const MicrophoneStream::Chunks& chunks) {
        for (const auto& chunk : chunks) heard.insert(heard.end(), chunk.begin(), chunk.end());
    };
    while (microphone.IsSpeaking()) {
        app.Step(0.05);
        const auto chunks = stream.GetChunks(false);
        EXPECT_THAT(chunks, Each(SizeIs(5000)));
        take(chunks);
    }
    take(stream.GetChunks(true));
    // The last take may end in silence, which this cuts off. Too few samples would be filled up
    // with zeros and fail the comparison.
    heard.resize(counted.size());
    EXPECT_EQ(heard, counted);
}

TEST_F(VoiceTest, AMicrophoneThatIsPulledOutGivesWayToAnother) {
    EXPECT_EQ(Recorded(), "Desk");
    MicrophoneData& data = MicrophoneData::Instance();
    microphone.SetDevices({});
    app.Run(1);
    EXPECT_FALSE(data.MicActive());
    EXPECT_EQ(Recorded(), "");
    microphone.SetDevices({"Headset", "Desk"});
    app.Run(1);
    EXPECT_TRUE(data.MicActive());
    EXPECT_EQ(Recorded(), "Headset");
    const int before = data.RecordingPosition();
    app.Step(0.1);
    EXPECT_NE(data.RecordingPosition(), before);
}

TEST_F(VoiceTest, TheChosenMicrophoneStaysUntilTheFirstOneChanges) {
    MicrophoneData::Instance().SetListenForDeviceChanges(true);
    microphone.SetDevices({"Desk", "Camera"});
    app.Run(0.1);
    // Camera is second in the list, so it holds only as long as Desk stays first.
    globals.Set(kChosen, "Camera");
    app.Run(1);
    EXPECT_EQ(Recorded(), "Camera");
    microphone.SetDevices({"Headset", "Desk", "Camera"});
    app.Run(1);
    EXPECT_EQ(Recorded(), "Headset");
}
