/*
 * Holds the recognitions that clients have begun, each under a random id, from the request to the
 * JSON of its result. A session first gathers samples, then hands them to a background task, and
 * the future of that task marks it as ended: from then on it takes no more sound. One mutex guards
 * the map and everything in it, but nobody holds it while recognizing or while waiting for a
 * result. Failures the client caused are thrown as Refusal with an HTTP status.
 */
#include "recognizer/sessions.h"

#include <algorithm>
#include <random>

namespace recognizer {

namespace {

// Words are counted over all transcripts and the sentence together, and a word's length is in
// bytes, so letters outside ASCII count more than once.
constexpr size_t kMostSessions = 16, kMostWords = 1000, kLongestWord = 50;
/// Fifteen seconds, and the piece that passes them.
constexpr size_t kMostSamples = 250'000;
// Counted from the last call that found the session, and looked at only when another one is
// created.
constexpr auto kForgottenAfter = std::chrono::minutes(2);
// Recognize compares with the first two and takes whatever else comes for the third, so a new type
// here needs a branch there.
constexpr const char* kTypes[] = {"limited-vocab", "constrained", "speech-verification"};

std::string NewId() {
    std::random_device random;
    std::string id;
    for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[random() % 16];
    return id;
}

// Nothing recognized gives an empty array, not an entry with an empty transcript.
Json OptionResult(const Words& words, Voice& voice, const std::vector<std::string>& options, Sound sound) {
    const std::optional<Choice> choice = ListenForOption(words, voice, options, sound);
    if (!choice) return Json::array();
    return Json::array({{{"cobalt_object", "constrained_results"},
                         {"transcript", options[choice->option]},
                         {"score", choice->score}}});
}

// There is one hypothesis even when no word was heard; its list is then empty.
Json WordsResult(const Words& words, Voice& voice, const std::string& sentence, const std::vector<std::string>& options,
                 Sound sound) {
    Json heard = Json::array();
    for (const std::string& word : ListenForSentence(words, voice, sentence, options, sound))
        heard.push_back({{"value", word}});
    const Json entry = {{"hypothesis", heard}};
    return Json::array(
        {{{"cobalt_object", "limited_vocab_results"}, {"stt_results", {{"nbest", Json::array({entry})}}}}});
}

// Only the first option is judged. The words come as one flat list of tokens, each word's phonemes
// between its own "<s>" and "</s>".
Json Verdicts(const Words& words, const Rivals& rivals, Voice& voice, const std::vector<std::string>& options,
              const Practice& practice, Sound sound) {
    if (options.empty()) return Json::array();
    const auto line = Judge(words, rivals, voice, options[0], practice, sound);
    if (line.empty()) return Json::array();
    Json tokens = Json::array();
    for (const std::vector<Verdict>& word : line) {
        tokens.push_back({{"token", "<s>"}});
        for (const Verdict& verdict : word) {
            Json token = {{"token", verdict.phoneme},
                          {"score", verdict.score},
                          {"time_start", verdict.start},
                          {"time_end", verdict.end}};
            if (!verdict.instead.empty())
                token["candidates"] = Json::array({{{"token", verdict.instead}, {"score", 1000}}});
            tokens.push_back(std::move(token));
        }
        tokens.push_back({{"token", "</s>"}});
    }
    return Json::array({{{"cobalt_object", "speech_verification_results"}, {"token_correctness", tokens}}});
}

}  // namespace

// All checks of the request itself come before the lock, so a bad one keeps nobody waiting. A
// missing or mistyped field throws the JSON library's own exception, not a Refusal.
std::string Sessions::Create(const Json& request) {
    Session session;
    session.type = request.at("recognizer-type").get<std::string>();
    if (std::ranges::find(kTypes, session.type) == std::end(kTypes)) throw Refusal(400, "no such recognizer");
    if (request.contains("transcripts"))
        session.transcripts = request.at("transcripts").get<std::vector<std::string>>();
    session.sentence = request.value("sentence", "");
    if (const auto practised = request.find("practised"); practised != request.end()) {
        session.practice.phoneme = practised->at("phoneme").get<std::string>();
        session.practice.words = practised->at("words").get<std::set<std::string>>();
    }
    size_t count = 0;
    const auto check = [&](const std::string& transcript) {
        for (const std::string& word : Split(transcript)) {
            if (word.size() > kLongestWord) throw Refusal(413, "too long a word");
            ++count;
        }
    };
    std::ranges::for_each(session.transcripts, check);
    check(session.sentence);
    if (count > kMostWords) throw Refusal(413, "too many words");
    // Without this the session would carry the clock's zero and could be dropped as forgotten by
    // the next Create.
    session.used = Clock::now();
    const std::lock_guard lock(mutex_);
    // Before the count, so that abandoned sessions don't take up places.
    DropForgotten();
    if (sessions_.size() >= kMostSessions) throw Refusal(503, "too many recognitions");
    const std::string id = NewId();
    sessions_.emplace(id, std::move(session));
    return id;
}

void Sessions::Hear(const std::string& id, std::string_view bytes) {
    const std::lock_guard lock(mutex_);
    Session& session = Find(id);
    if (session.result.valid()) throw Refusal(409, "the recording has ended");
    if (session.sound.size() + bytes.size() / 2 > kMostSamples) throw Refusal(413, "the recording is too long");
    // Through uint8_t, or a low byte from 0x80 up would be sign-extended over the high one: 0x80
    // 0x01 gives 384. An odd last byte is left out.
    for (size_t i = 0; i + 1 < bytes.size(); i += 2)
        session.sound.push_back(int16_t(uint8_t(bytes[i]) | uint8_t(bytes[i + 1]) << 8));
}

void Sessions::End(const std::string& id) {
    const std::lock_guard lock(mutex_);
    Session& session = Find(id);
    if (session.result.valid()) return;
    // The task gets copies, since the session may be deleted while it runs; the sound can be moved
    // because Hear refuses any more.
    session.result = std::async(std::launch::async, &Sessions::Recognize, this, session.type, session.transcripts,
                                session.sentence, session.practice, std::move(session.sound))
                         .share();
}

Json Sessions::Result(const std::string& id) {
    End(id);
    std::shared_future<Json> result;
    {
        const std::lock_guard lock(mutex_);
        // A copy of the future, so the wait below needs neither the lock nor the session.
        result = Find(id).result;
    }
    return result.get();
}

void Sessions::Delete(const std::string& id) {
    // Declared before the lock and so destroyed after it is released: dropping the last future of
    // a running task waits for that task.
    std::map<std::string, Session>::node_type deleted;
    const std::lock_guard lock(mutex_);
    deleted = sessions_.extract(id);
}

// Needs mutex_ held, and the reference is good only as long as it is. Each call also renews the
// session's time.
Sessions::Session& Sessions::Find(const std::string& id) {
    const auto place = sessions_.find(id);
    if (place == sessions_.end()) throw Refusal(404, "no such recognition");
    place->second.used = Clock::now();
    return place->second;
}

void Sessions::DropForgotten() {
    std::erase_if(sessions_, [](const auto& entry) { return Clock::now() > entry.second.used + kForgottenAfter; });
}

// Runs on the task's thread without the lock, so it must not touch sessions_.
Json Sessions::Recognize(const std::string& type, const std::vector<std::string>& transcripts,
                         const std::string& sentence, const Practice& practice, const std::vector<int16_t>& sound) {
    return {{"message", ""},
            {"results", type == "constrained"     ? OptionResult(words_, voice_, transcripts, sound)
                        : type == "limited-vocab" ? WordsResult(words_, voice_, sentence, transcripts, sound)
                                                  : Verdicts(words_, rivals_, voice_, transcripts, practice, sound)}};
}

}  // namespace recognizer
