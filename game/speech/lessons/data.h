#pragma once

#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/core/task.h"
#include "game/core/store/collections.h"

namespace game::pronunciation {

/// The running lesson's content: its steps, and the line that is practised, which is published in the store for the
/// screen and the players. Keys are in `pronunciation_vars.h`.
///
/// A step is a line to say. One that introduces a sound names its phoneme.
class Data {
public:
    /// The span of a word in its line's audio, in seconds.
    struct AudioTime {
        float start = 0, end = 0;
    };
    using Timing = Array<AudioTime>;
    using ClipPtr = std::shared_ptr<engine::AudioClip>;

    /// Makes a step the current one.
    static void Set(int index);
    /// Publishes a line by its content id.
    static void Set(const std::string& id);
    /// An empty file name stands for a line that nobody says.
    static void Set(const std::string& text, const std::string& audioFilename);
    static void Advance();
    static void Refresh();
    /// Is it the last step?
    static bool Last();
    static bool IsPhoneme(int index);
    static bool IsPhoneme();
    /// Who says the line.
    static std::string Actor();

    /// The line's words as they are written, one for each token of the recognizer.
    static List<std::string> Words();
    /// The same tokens in the recognizer's form.
    static List<std::string> Ids();
    static List<std::string> Transcripts();
    /// The sound that the steps since the last new one are about; empty before the first.
    static std::string Taught();
    /// The words of the line in which that sound matters, as the recognizer takes them.
    static List<std::string> TaughtIds();
    /// Empty when no word was the worst.
    static std::string Worst();
    /// The column of a content row with the recording for the two who talk.
    static std::string AudioContentID(const std::string& id);
    /// None when nobody has measured the line.
    static std::shared_ptr<Timing> Timings();

    /// None when there is no such sound.
    static engine::Task<ClipPtr> GetPhonemeAudioAsync(std::string phoneme);
    /// Without the stress; empty for an index without phoneme.
    static std::string GetPhonemeAt(int index);

    /// The lips' movements to a line, by the name of its audio. The first one of a name stays.
    static void AddAnimation(const std::string& name, const std::string& data);
    static std::optional<std::string> GetAnimation(const std::string& name);
    /// Lets go of movements, sounds and timings.
    static void Clear();

    static void AppendNextLearnedPhoneme();
    /// Takes the lesson's phonemes over into the save.
    static void UpdateTotalPhonemeCount();
};

}  // namespace game::pronunciation
