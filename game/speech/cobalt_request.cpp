/*
 * Runs one recognition as a queue of POST requests, of which one at a time is under way. Start
 * queues the creation of the recognizer, SendData the sound, and End the closing messages with the
 * question for the result. Each reply lets the next message go, and Send fills in the id and the
 * cookie that the first reply brought. An error empties the queue and bars it for good. The object
 * must be owned by a shared_ptr, because sending and the time limit keep it alive through
 * shared_from_this.
 */
#include "game/speech/cobalt_request.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/events/engine_callbacks.h"
#include "game/speech/cobalt.h"

namespace game {

using engine::Json;
using engine::JsonObject;
using engine::Log;
using engine::WebResponse;

namespace {

constexpr std::string_view kId = "recognizer-id", kEvent = "event-type";
// Indexed by the value of Recognizer_Type, so both must keep the same order: CONSTRAINED is 1 and
// gives "constrained".
constexpr const char* kTypes[] = {"limited-vocab", "constrained", "speech-verification"};

// Puts one question mark for each letter beyond ASCII, not for each of its bytes.
std::string Ascii(const std::string& text) {
    std::string ascii;
    for (const char32_t letter : engine::text::ToUtf32(text)) ascii += letter < 0x80 ? char(letter) : '?';
    return ascii;
}

engine::WebHeaders JsonHeaders() { return {{"Content-type", "application/json"}, {"Accept", "text/plain"}}; }

}  // namespace

CobaltRequest::CobaltRequest(std::vector<std::string> transcripts, Recognizer_Type type)
    : type_(type), transcripts_(std::move(transcripts)) {}

void CobaltRequest::Start() {
    apiUrl_ = Cobalt::Instance().ApiUrl();
    recognizerUrl_ = Cobalt::Instance().RecognizerUrl();
    const char* type = kTypes[size_t(type_)];
    JsonObject body{
        {"type", "create-recognizer"}, {"recognizer-type", type}, {"model-id", type}, {"synchronous", false}};
    if (!transcripts_.empty()) body.At("transcripts") = Json::Array(transcripts_.begin(), transcripts_.end());
    if (practised && Cobalt::Instance().IsOwn())
        body.At("practised") = JsonObject{{"phoneme", practised->phoneme},
                                          {"words", Json::Array(practised->words.begin(), practised->words.end())}};
    if (!sentence.empty() && Cobalt::Instance().IsOwn()) body.At("sentence") = sentence;
    // A bare this is enough in the callback: Send holds a shared_ptr to the request until the
    // callback has returned.
    Enqueue({JsonHeaders(), apiUrl_, {}, std::move(body), [this](const WebResponse& reply) { OnCreated(reply); }});
}

void CobaltRequest::SendData(std::span<const float> samples) {
    // The check looks at what came before this piece. At 239000 samples a piece of 2000 still goes
    // out and makes 241000; the next one is the error.
    if (totalSamples_ > Cobalt::maxLength) {
        if (error_) return;
        // Set before the error is raised, so that its listeners can already ask IsTooLong.
        isTooLong_ = true;
        Error(engine::Format("Exceeding Max Audio length of {}", Cobalt::maxLength));
        return;
    }
    totalSamples_ += int(samples.size());
    SendData(ToShort(samples));
}
void CobaltRequest::SendData(std::span<const int16_t> samples) { SendData(ToBytes(samples)); }
void CobaltRequest::SendData(std::string bytes) { EnqueueEvent("streaming-audio", std::move(bytes)); }

// The order counts, as the queue keeps it: the sound queued earlier goes first, the result is
// asked for after the session's end, and the recognizer is deleted only after the reply with the
// result.
void CobaltRequest::End() {
    const std::string nothing(1, '\0');
    EnqueueEvent("clear-audio-queue", nothing);
    EnqueueEvent("end-session", nothing);
    EnqueueEvent("get-result", nothing, [this](const WebResponse& reply) { OnResult(reply); });
    Enqueue({JsonHeaders(), apiUrl_, {}, JsonObject{{"type", "delete-recognizer"}, {std::string(kId), ""}}, {}});
    EngineCallbacks::Instance().StartRoutine(Limit(shared_from_this()));
}

engine::Routine CobaltRequest::Limit(std::shared_ptr<CobaltRequest> request) {
    co_await engine::Seconds(Cobalt::timeout);
    // Nothing under way and nothing waiting means that the recognition is through, with a result
    // or an error.
    if (!request->reqInFlight_ && request->requests_.empty()) co_return;
    // A result that still arrives after the timeout must not reach the listeners as well.
    request->OnCompleteFull.Clear();
    request->Error("Timeout reached");
}

void CobaltRequest::EnqueueEvent(const char* type, std::string data, std::function<void(const WebResponse&)> done) {
    // The id is left empty because the recognizer may not exist yet; Send fills it in.
    Enqueue({{{std::string(kEvent), type}, {std::string(kId), ""}}, recognizerUrl_, std::move(data), {},
             std::move(done)});
}

void CobaltRequest::Enqueue(CobaltInfo info) {
    if (error_) return;
    // Only data is counted, not the JSON messages, so Progress isn't moved by creating or deleting
    // the recognizer.
    enqueuedBytes_ += info.data.size();
    requests_.push_back(std::move(info));
    TrySend();
}

void CobaltRequest::TrySend() {
    if (requests_.empty() || reqInFlight_) return;
    CobaltInfo next = std::move(requests_.front());
    requests_.pop_front();
    Send(shared_from_this(), std::move(next)).Drop();
}

// The request and the message are taken by value, so both outlast the wait for the reply.
engine::Task<> CobaltRequest::Send(std::shared_ptr<CobaltRequest> request, CobaltInfo info) {
    request->reqInFlight_ = true;
    // Known only now: what was said before the recognizer was there has waited for it.
    for (auto& [name, value] : info.headers)
        if (name == kId) value = request->recognizerID_;
    if (!request->cookie_.empty()) info.headers.emplace_back("Cookie", request->cookie_);
    // The message that creates the recognizer has no such field and stays as it is.
    if (info.jsonData && info.jsonData->Find(kId)) info.jsonData->At(kId) = request->recognizerID_;
    const std::string body = info.jsonData ? Ascii(Json(*info.jsonData).Dump()) : info.data;
    if (request->debug) Log::Info("Cobalt Request to: {}", info.url);

    const engine::WebRequest post = engine::Web::Instance().Post(info.url, body, info.headers);
    // Kept for Progress, which can then count a piece that is partly sent.
    if (!info.data.empty()) request->onWire_ = post;
    const WebResponse response = co_await post;

    // Let go before its full size is added, so that Progress doesn't count the piece twice.
    request->onWire_.reset();
    request->sentBytes_ += info.data.size();
    if (request->debug) Log::Info("Reponse:\n{}", response.body);
    if (!response.error.empty() || response.status >= 400) {
        for (const auto& [name, value] : info.headers)
            if (name == kEvent) Log::Error("Cobalt event-type: {}", value);
        const std::string why = response.error.empty() ? engine::Format("HTTP {}", response.status) : response.error;
        request->Error("Cobalt request www.error : " + why);
    } else if (info.onComplete) {
        try {
            info.onComplete(response);
        } catch (const std::exception& error) {
            Log::Exception(std::current_exception(), "a recognizer's answer");
            request->Error(std::string("Cobalt exception during processing: ") + error.what());
        }
    }
    // Must come before TrySend, which returns at once while a message is under way. After an error
    // the queue is empty and the chain ends here.
    request->reqInFlight_ = false;
    request->TrySend();
}

void CobaltRequest::OnCreated(const WebResponse& response) {
    recognizerID_ = Json::Parse(response.body)[kId].Text();
    // Send catches this and turns it into an error, so that no sound goes out without an id.
    if (recognizerID_.empty()) throw std::runtime_error("the recognizer has no id");
    const std::string_view cookie = response.Header("Set-Cookie");
    // Only the pair before the first semicolon is sent back: "a=1; Path=/" gives "a=1". Without a
    // semicolon the whole text is taken.
    if (!cookie.empty()) cookie_ = cookie.substr(0, cookie.find(';'));
    if (debug) Log::Info("Created recognizer with id: {}", recognizerID_);
}

void CobaltRequest::OnResult(const WebResponse& response) { OnCompleteFull(*this, Message::Read(response.body)); }

void CobaltRequest::Error(const std::string& text) {
    // Set before the listeners are called, so that whatever they try to send is dropped.
    error_ = true;
    requests_.clear();
    try {
        OnError(*this, text);
    } catch (...) {
        Log::Exception(std::current_exception(), "a listener of a recognition's error");
    }
}

float CobaltRequest::Progress() const {
    if (enqueuedBytes_ == 0) return 0;
    // With 1000 bytes queued, 400 sent and 100 of the current piece gone out, this is 0.5. It can
    // fall when more sound is queued.
    return float(sentBytes_ + size_t(onWire_ ? onWire_->BytesSent() : 0)) / float(enqueuedBytes_);
}

std::vector<int16_t> CobaltRequest::ToShort(std::span<const float> samples) {
    std::vector<int16_t> shorts(samples.size());
    std::ranges::transform(samples, shorts.begin(),
                           [](float sample) { return int16_t(std::clamp(sample, -1.0f, 1.0f) * 32767); });
    return shorts;
}

// Writes the low byte first, whatever the machine's own order is: 258 gives the bytes 2 and 1.
std::string CobaltRequest::ToBytes(std::span<const int16_t> samples) {
    std::string bytes;
    bytes.reserve(samples.size() * 2);
    for (const int16_t sample : samples) {
        bytes += char(sample & 0xFF);
        bytes += char((sample >> 8) & 0xFF);
    }
    return bytes;
}

}  // namespace game
