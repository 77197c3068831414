/*
 * Carries one recording from press to release. Its state lives in Globals, so all recorders share
 * it: Begin claims it, Start ties the microphone to a request, and Stop sends the rest and moves
 * on to processing.
 */
#include "game/speech/voice_recording.h"

#include "game/core/store/globals.h"
#include "game/speech/spoken_answers.h"

namespace game {

using engine::Bind;

VoiceRecording::State VoiceRecording::Now() { return Globals::Instance().Get<State>(SpokenAnswers::STATE); }
void VoiceRecording::SetNow(State state) { Globals::Instance().Set(SpokenAnswers::STATE, state); }

bool VoiceRecording::Begin() {
    // Being idle isn't enough: Begin clears IS_ENABLED, so it fails until somebody sets that
    // again.
    if (Now() != State::idle || !Globals::Instance().Get<bool>(SpokenAnswers::IS_ENABLED)) return false;
    Globals::Instance().Set(SpokenAnswers::IS_TOO_LONG, false);
    SetNow(State::recording);
    Globals::Instance().Set(SpokenAnswers::IS_ENABLED, false);
    return true;
}

void VoiceRecording::Start(std::shared_ptr<CobaltRequest> request) {
    // Kept before Start, so that a failure inside it can already Forget this request. The
    // parameter keeps the object alive meanwhile.
    request_ = request;
    // It may fail at once, and is let go then.
    request->Start();
    capture_ = MicrophoneData::Instance().Recording();
    microphoneStream_.Start();
    microphoneStream_.AddOnReadCallback(Bind<&VoiceRecording::OnFrames>(this));
    isOpen_ = true;
}

void VoiceRecording::OnFrames(const MicrophoneStream::Chunks& chunks) {
    for (const std::vector<float>& chunk : chunks) {
        // Read anew for each chunk, as sending may end in Forget. The copy holds the request until
        // its chunk is done.
        if (const auto request = request_) {
            request->SendData(chunk);
            if (request->IsTooLong()) Globals::Instance().Set(SpokenAnswers::IS_TOO_LONG, true);
        }
        OnChunk(chunk);
    }
}

void VoiceRecording::Close() {
    capture_ = nullptr;
    if (std::exchange(isOpen_, false)) microphoneStream_.RemoveOnReadCallback(Bind<&VoiceRecording::OnFrames>(this));
}

bool VoiceRecording::Stop() {
    if (isOpen_) OnFrames(microphoneStream_.GetChunks(true));
    const MicrophoneData& microphone = MicrophoneData::Instance();
    // Without a capture from Start there is nothing to compare, and MicActive alone decides.
    const bool isTheSame = !capture_ || (capture_ == microphone.Recording() && capture_->IsRecording());
    hasHeardAll_ = microphone.MicActive() && isTheSame;
    Close();
    // Dropping the request here makes Stop return false below, with the state left as it was.
    if (!hasHeardAll_) Forget();
    const auto request = request_;
    if (!request) return false;
    SetNow(State::processing);
    request->End();
    return true;
}

}  // namespace game
