#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "engine/core/callback.h"
#include "engine/core/json.h"
#include "engine/core/routine.h"
#include "engine/core/task.h"
#include "engine/net/web.h"
#include "game/speech/recognizer_result.h"

namespace game {

/// What a recognition listens for: any of the transcripts' words, one of the transcripts, or how well one is said.
enum class Recognizer_Type { LIMITED_VOCAB, CONSTRAINED, SPEECH_VERIFICATION };

/// One recognition. The sound is sent while the player speaks, one message after another; it goes on until its result
/// is there, whoever lets go of it.
///
///     auto request = std::make_shared<CobaltRequest>(transcripts, Recognizer_Type::CONSTRAINED);
///     request->OnCompleteFull.Add(Bind<&Recorder::OnResult>(this));
///     request->OnError.Add(Bind<&Recorder::OnError>(this));
///     request->Start();
///     request->SendData(samples);  // as often as there are some
///     request->End();
class CobaltRequest : public std::enable_shared_from_this<CobaltRequest> {
public:
    using OnCompleteCallbackFull = engine::Callback<void(CobaltRequest&, const std::shared_ptr<Message>&)>;
    using OnErrorCallback = engine::Callback<void(CobaltRequest&, const std::string&)>;

    CobaltRequest(std::vector<std::string> transcripts, Recognizer_Type type);

    /// What a lesson teaches with the line: a sound, and the words in which it matters, as the recognizer takes them.
    /// The game's own recognizer listens closely to them; others aren't told.
    struct Practice {
        std::string phoneme;
        std::vector<std::string> words;
    };
    std::optional<Practice> practised;
    /// The one that the words make, as the recognizer takes it, so that the game's own one listens for it first.
    std::string sentence;

    /// Called once with the result. There may be no message.
    engine::CallbackList<void(CobaltRequest&, const std::shared_ptr<Message>&)> OnCompleteFull;
    /// Nothing more is sent after an error. It may come after the result, when only the farewell isn't answered.
    engine::CallbackList<void(CobaltRequest&, const std::string&)> OnError;

    void Start();
    /// Samples from -1 to 1, 16000 a second. Too many of them are an error.
    void SendData(std::span<const float> samples);
    void SendData(std::span<const int16_t> samples);
    void SendData(std::string bytes);
    /// Nothing more will be said. The result follows within `Cobalt::timeout` seconds, or an error.
    void End();

    /// The share of the sound that is sent, 0 to 1.
    float Progress() const;
    bool HasFailed() const { return error_; }
    /// It has failed by too many samples.
    bool IsTooLong() const { return isTooLong_; }
    int TotalSamples() const { return totalSamples_; }

    static std::vector<int16_t> ToShort(std::span<const float> samples);
    static std::string ToBytes(std::span<const int16_t> samples);

    bool debug = false;

private:
    struct CobaltInfo {
        engine::WebHeaders headers;
        std::string url;
        std::string data;
        std::optional<engine::JsonObject> jsonData;
        std::function<void(const engine::WebResponse&)> onComplete;
    };

    void Enqueue(CobaltInfo info);
    void EnqueueEvent(const char* type, std::string data, std::function<void(const engine::WebResponse&)> done = {});
    void TrySend();
    static engine::Task<> Send(std::shared_ptr<CobaltRequest> request, CobaltInfo info);
    static engine::Routine Limit(std::shared_ptr<CobaltRequest> request);
    void OnCreated(const engine::WebResponse& response);
    void OnResult(const engine::WebResponse& response);
    void Error(const std::string& text);

    std::string apiUrl_, recognizerUrl_;
    std::string recognizerID_;
    std::string cookie_;
    Recognizer_Type type_;
    std::vector<std::string> transcripts_;
    std::deque<CobaltInfo> requests_;
    bool reqInFlight_ = false;
    bool error_ = false, isTooLong_ = false;
    int totalSamples_ = 0;
    size_t enqueuedBytes_ = 0, sentBytes_ = 0;
    /// The piece of sound that is being sent.
    std::optional<engine::WebRequest> onWire_;
};

}  // namespace game
