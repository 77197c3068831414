#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/instances.h"
#include "game/learning/neighbours/i_speech.h"

namespace game {

/// Where the speech recognizer is, and how a text becomes the words that it listens for.
class Cobalt : public ISpeech {
public:
    /// One word of a text: as it stands there without punctuation, and as the recognizer takes it, in upper case. That
    /// may be several words, "3D" is "THREE D".
    struct Token {
        std::string source;
        std::string cobalt;
    };

    /// Seconds that a recognition may take once its recording has ended.
    static constexpr double timeout = 15;
    /// Samples that a recognition takes, 15 seconds.
    static constexpr int maxLength = 240000;

    static Cobalt& Instance() { return engine::Single<Cobalt>(); }

    /// The servers that the settings name.
    std::vector<std::string> Urls() const;
    /// The one that was picked, else the first one, else the recognizer that comes with the game; empty when that isn't
    /// there.
    std::string BaseUrl() const;
    /// It is the one that comes with the game.
    bool IsOwn() const;
    std::string ApiUrl() const;
    std::string RecognizerUrl() const;
    /// Finds out in the background which server answers first, and takes that one for the rest of the run.
    void Pick() override;
    void OpenMicrophone() override;

    // On any thread.
    /// One entry a token: what the recognizer takes with `isKey`, else the source. Both lists pair up.
    static std::vector<std::string> GetKey(std::string_view text, bool isKey);
    /// The same as one text. With `isKey` it is what the recognizer is sent and gives back.
    static std::string GetTranscript(std::string_view text, bool isKey);
    static std::vector<Token> GetKeyRecursive(std::string_view text);
    /// Does a word that was heard count as the expected one? Words that sound alike do. Both in upper case.
    static bool Compare(std::string_view a, std::string_view b);
    /// Logs the tables of the replacements.
    static void PrintReplace();
};

}  // namespace game
