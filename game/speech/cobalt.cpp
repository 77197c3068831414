/*
 * Settles which recognizer is addressed and turns a text into tokens that pair each written word
 * with its spoken form. A picked server, kept in Globals, goes before those of the settings, and
 * the game's own recognizer comes last. A text passes through Add, which splits it until single
 * words are left, and through Spoken, which brings each into upper case and applies the tables.
 * GetKey and GetTranscript read from these tokens, so transcripts that are sent and texts compared
 * with a result are formed alike.
 */
#include "game/speech/cobalt.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/env.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/store/globals.h"
#include "game/speech/cobalt_tables.h"
#include "game/speech/microphone_data.h"
#include "game/speech/own_recognizer.h"
#include "game/speech/pick_server.h"

namespace game {

using namespace cobalt_tables;
namespace text = engine::text;

namespace {

constexpr std::string_view kIsPicked = "runtime.cobalt.override", kPicked = "runtime.cobalt.override.url";

// Null when the key isn't there. The result points into the table itself, and the first of equal
// keys wins.
const std::string_view* Find(const Map& map, std::string_view key) {
    const auto place = std::ranges::find(map, key, &Map::value_type::first);
    return place == map.end() ? nullptr : &place->second;
}

// Each step works on what the earlier ones left, so the order of the rows is part of the table's
// meaning.
std::string Apply(const Steps& steps, std::string word) {
    for (const auto& [what, with] : steps)
        if (word.contains(what)) word = text::Replace(word, what, with);
    return word;
}

std::vector<std::string> Words(std::string_view line) { return text::Split(line, " ", text::Empty::Drop); }

/// A word without punctuation, as the recognizer takes it.
std::string Spoken(const std::string& source) {
    // The steps run before the upper case and the lookup after it: keys of replacements must be in
    // upper case to be found.
    std::vector<std::string> words = Words(text::Upper(Apply(tokenReplacement, source)));
    for (std::string& word : words) {
        if (const std::string_view* other = Find(replacements, word)) word = *other;
        // Drops the apostrophe of a plural's possessive, DOGS' becomes DOGS. It also applies to a
        // word that has just been replaced.
        if (word.ends_with("S'")) word.pop_back();
    }
    return text::Join(words, " ");
}

void Add(std::string_view line, std::vector<Cobalt::Token>& tokens) {
    if (line.empty()) return;
    // preReplacements is consulted while a piece still has its punctuation. Such a piece becomes
    // one token with the table's text as it stands, without passing through Spoken.
    if (line.contains(' ') || Find(preReplacements, line)) {
        for (const std::string& piece : Words(line)) {
            if (const std::string_view* whole = Find(preReplacements, piece))
                tokens.push_back({piece, std::string(*whole)});
            else
                Add(piece, tokens);
        }
        return;
    }
    const std::string word = Apply(tokenRemove, std::string(line));
    // A removal may leave a space where a mark stood. Each part then starts over, so that it
    // becomes a token of its own and can be found in preReplacements.
    if (word.contains(' ')) {
        for (const std::string& piece : Words(word)) Add(piece, tokens);
        return;
    }
    tokens.push_back({word, Spoken(word)});
}

engine::Routine PickInternal() {
    // Without servers in the settings nothing is picked, and BaseUrl goes on to the game's own
    // recognizer.
    const std::vector<std::string> urls = Cobalt::Instance().Urls();
    if (urls.empty()) co_return;
    const std::string picked = co_await PickServer::Pick(urls, 3);
    engine::Log::Info("VOICE SERVER: Changing to: {}", picked);
    Globals::Instance().Set(kIsPicked, true);
    Globals::Instance().Set(kPicked, picked);
}

/// The settings may leave the scheme out.
std::string WithScheme(const std::string& address) { return address.contains("://") ? address : "http://" + address; }

}  // namespace

// One setting holds all the servers, separated by spaces.
std::vector<std::string> Cobalt::Urls() const { return Words(Globals::Instance().Get<std::string>(Env::voiceServer)); }

std::string Cobalt::BaseUrl() const {
    Globals& globals = Globals::Instance();
    if (globals.Get<bool>(kIsPicked)) return globals.Get<std::string>(kPicked);
    const std::vector<std::string> urls = Urls();
    return urls.empty() ? OwnRecognizer::Instance().Address() : urls.front();
}

std::string Cobalt::ApiUrl() const { return WithScheme(BaseUrl()) + "/api"; }
std::string Cobalt::RecognizerUrl() const { return WithScheme(BaseUrl()) + "/recognize"; }

// Follows from the settings alone, so it is also true when the game's own recognizer has no
// address.
bool Cobalt::IsOwn() const { return !Globals::Instance().Get<bool>(kIsPicked) && Urls().empty(); }

void Cobalt::Pick() { EngineCallbacks::Instance().StartRoutine(PickInternal()); }
void Cobalt::OpenMicrophone() { MicrophoneData::Instance(); }

std::vector<Cobalt::Token> Cobalt::GetKeyRecursive(std::string_view line) {
    std::vector<Token> tokens;
    Add(line, tokens);
    return tokens;
}

std::vector<std::string> Cobalt::GetKey(std::string_view line, bool isKey) {
    std::vector<std::string> words;
    // The tokens are a temporary list that nobody else sees, so their strings can be moved out.
    for (Token& token : GetKeyRecursive(line)) words.push_back(std::move(isKey ? token.cobalt : token.source));
    return words;
}

std::string Cobalt::GetTranscript(std::string_view line, bool isKey) { return text::Join(GetKey(line, isKey), " "); }

bool Cobalt::Compare(std::string_view a, std::string_view b) {
    // The first group that holds the heard word decides alone; equal words pass there too, as both
    // are in it. A word in no group must match exactly, including its case.
    for (const auto& group : homophones)
        if (std::ranges::count(group, a) > 0) return std::ranges::count(group, b) > 0;
    return a == b;
}

void Cobalt::PrintReplace() {
    // The steps are printed between single quotes, so those inside need a backslash. The pairs use
    // double quotes and go without.
    const auto escaped = [](std::string_view part) { return text::Replace(part, "'", "\\'"); };
    const auto table = [](const char* name, const auto& rows, const auto& show) {
        std::vector<std::string> shown;
        for (const auto& [what, with] : rows) shown.push_back(show(what, with));
        return engine::Format("{} = {{{}}}\n", name, text::Join(shown, ", "));
    };
    const auto pair = [](std::string_view what, std::string_view with) {
        return engine::Format("\"{}\":\"{}\"", what, with);
    };
    const auto step = [&](std::string_view what, std::string_view with) {
        return engine::Format("u'{}':'{}'", escaped(what), escaped(with));
    };
    engine::Log::Info("{}{}{}{}", table("PREREPLACE", preReplacements, pair), table("ABBREVIATIONS", replacements, pair),
                      table("TOKENS_REPLACE", tokenReplacement, step), table("TOKENS_REMOVE", tokenRemove, step));
}

}  // namespace game
