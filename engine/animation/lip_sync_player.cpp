/*
 * Turns a text of timed phonemes into keys for the mouth and moves the faces' morph weights
 * towards them while the clip sounds. `Play` reads the text, stops the line before, looks up the
 * faces and starts the sound. `LateFrame` then takes the time from the sound, or counts it itself
 * without one, picks the key that is due and eases the mouth to it. It goes on easing after
 * `Stop`, which is how the mouth closes softly.
 */
#include "engine/animation/lip_sync_player.h"

#include <charconv>
#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/core/clock.h"

namespace engine {

namespace {

// In the order of `Shape` without `Closed`: the name at place i belongs to shape i + 1. Both lists
// have to change together, along with `kShapes`.
constexpr std::array<std::string_view, 12> kShapeNames{"say_ah", "say_eh", "say_ee", "say_oh", "say_oo", "say_m",
                                                       "say_f",  "say_th", "say_l",  "say_s",  "say_sh", "say_r"};
enum Shape : size_t { Closed, Ah, Eh, Ee, Oh, Oo, M, F, Th, L, S, Sh, R };

/// How a sound of speech stands in the face; one that glides goes on to a second place.
struct Sound {
    std::string_view symbol;
    Shape shape;
    float weight;
    Shape glide = Closed;
    float glideWeight = 0;
};
// A text with a symbol that isn't in here is refused as a whole. Symbols stand without their
// stress digit.
constexpr Sound kSounds[] = {
    {"SIL", Closed, 0},
    // Vowels.
    {"AA", Ah, 1},
    {"AE", Eh, 1},
    {"AH", Ah, 0.6f},
    {"AO", Oh, 1},
    {"EH", Eh, 0.9f},
    {"ER", R, 0.9f},
    {"IH", Ee, 0.7f},
    {"IY", Ee, 1},
    {"UH", Oo, 0.6f},
    {"UW", Oo, 1},
    {"AW", Ah, 1, Oo, 0.7f},
    {"AY", Ah, 1, Ee, 0.6f},
    {"EY", Eh, 0.9f, Ee, 0.7f},
    {"OW", Oh, 1, Oo, 0.8f},
    {"OY", Oh, 1, Ee, 0.7f},
    // Lips.
    {"B", M, 1},
    {"M", M, 1},
    {"P", M, 1},
    {"F", F, 1},
    {"V", F, 1},
    {"W", Oo, 1},
    // Tongue and teeth.
    {"DH", Th, 1},
    {"TH", Th, 1},
    {"L", L, 1},
    {"N", L, 0.5f},
    {"D", S, 0.6f},
    {"T", S, 0.6f},
    {"S", S, 1},
    {"Z", S, 1},
    {"CH", Sh, 1},
    {"JH", Sh, 1},
    {"SH", Sh, 1},
    {"ZH", Sh, 1},
    {"R", R, 1},
    {"Y", Ee, 0.7f},
    // Further back.
    {"G", Eh, 0.4f},
    {"K", Eh, 0.4f},
    {"NG", Eh, 0.4f},
    {"HH", Eh, 0.3f},
};

/// The mouth is on its way before the sound comes.
constexpr float kAhead = 0.06f;
/// In seconds: how quickly it gets there.
constexpr float kHaste = 0.035f;

constexpr int32_t kTalking = NameHash("Talking");

/// The next word of a row, which it is taken from.
std::string_view TakeWord(std::string_view& row) {
    constexpr std::string_view kBlank = " \t\r";
    // A row of nothing but blanks finds no place, which the minimum turns into its full size; the
    // word is then empty.
    row.remove_prefix(std::min(row.find_first_not_of(kBlank), row.size()));
    const std::string_view word = row.substr(0, row.find_first_of(kBlank));
    row.remove_prefix(word.size());
    return word;
}

float ReadSeconds(std::string_view word) {
    float seconds = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), seconds);
    // The whole word has to be a number, so "0.2x" is refused. The range is asked for in the
    // positive and then negated, so that NaN fails too.
    if (word.empty() || error != std::errc() || end != word.data() + word.size() || !(seconds >= 0 && seconds < 1e6f))
        throw std::invalid_argument(Format("\"{}\" is no time of a phoneme", word));
    return seconds;
}

}  // namespace

std::vector<LipSyncPlayer::Key> LipSyncPlayer::Read(std::string_view phonemes, float& length) {
    std::vector<Key> keys;
    while (!phonemes.empty()) {
        std::string_view row = phonemes.substr(0, phonemes.find('\n'));
        // One more for the line break, which the last row may lack.
        phonemes.remove_prefix(std::min(row.size() + 1, phonemes.size()));
        const std::string_view start = TakeWord(row);
        if (start.empty()) continue;
        // A row without an end time throws here, as its empty word is no number.
        const float from = ReadSeconds(start), to = ReadSeconds(TakeWord(row));
        std::string_view symbol = TakeWord(row);
        // Some write how a vowel is stressed.
        while (!symbol.empty() && symbol.back() >= '0' && symbol.back() <= '2') symbol.remove_suffix(1);
        const auto sound = std::ranges::find(kSounds, symbol, &Sound::symbol);
        if (sound == std::end(kSounds)) throw std::invalid_argument(Format("\"{}\" is no phoneme", symbol));
        // Keys have to be in order for `LateFrame`. The last key may be the middle of a glide, so
        // a row may not start before that either; starting at the same time is allowed.
        if (to < from || (!keys.empty() && from < keys.back().time))
            throw std::invalid_argument(Format("the phoneme at {} comes out of turn", from));
        keys.push_back({from, sound->shape, sound->weight});
        // The glide sets in halfway: a sound from 0.2 to 0.4 goes on to its second shape at 0.3.
        if (sound->glide != Closed) keys.push_back({(from + to) / 2, sound->glide, sound->glideWeight});
        length = to;
    }
    if (keys.empty()) throw std::invalid_argument("there are no phonemes");
    return keys;
}

void LipSyncPlayer::Play(std::string_view phonemes, std::shared_ptr<AudioClip> clip) {
    float length = 0;
    // Read before anything is changed, so that a text that throws leaves the present line running.
    std::vector<Key> keys = Read(phonemes, length);
    Stop();
    keys_ = std::move(keys);
    length_ = length;
    time_ = 0;
    FindFaces();
    // A source that the object already has is taken over, its volume and clip included; one is
    // added only where there is none.
    if (!source_ && !(source_ = Get<AudioSource>())) source_ = object().Add<AudioSource>();
    source_->SetClip(std::move(clip));
    source_->volume = volume;
    source_->isSpeech = true;
    source_->Play();
    isPlaying_ = true;
    SetTalking(true);
}

void LipSyncPlayer::Stop() {
    // Does nothing when no line is playing, so `Talking` isn't cleared a second time.
    if (!std::exchange(isPlaying_, false)) return;
    if (source_) source_->Stop();
    SetTalking(false);
}

void LipSyncPlayer::Reset() {
    Stop();
    mouth_ = {};
    ShowMouth();
}

void LipSyncPlayer::FindFaces() {
    std::vector<Face> faces;
    for (MeshRenderer* mesh : object().GetAllBelow<MeshRenderer>()) {
        if (!mesh->mesh || mesh->mesh->morphs.empty()) continue;
        Face face{mesh, {}};
        for (size_t i = 0; i < kShapes; ++i) {
            const auto& morphs = mesh->mesh->morphs;
            const auto found = std::ranges::find(morphs, kShapeNames[i], &Mesh::Morph::name);
            // Looked up once for each line, so that frames need no search by name.
            face.morphs[i] = found == morphs.end() ? -1 : int(found - morphs.begin());
        }
        if (std::ranges::any_of(face.morphs, [](int place) { return place >= 0; })) faces.push_back(std::move(face));
    }
    // Those of a body that was changed for another stay as they are otherwise.
    if (!std::ranges::equal(faces, faces_, {}, &Face::mesh, &Face::mesh)) {
        // Still with the old `faces_`, whose weights are set to 0 before they are let go. With the
        // same faces the mouth moves on from where it is.
        mouth_ = {};
        ShowMouth();
    }
    faces_ = std::move(faces);
}

void LipSyncPlayer::SetTalking(bool talking) {
    if (talking) {
        // Gathered only at the beginning, so that those who were told of the talking are also told
        // of its end, even if they have moved elsewhere since.
        animators_.clear();
        for (Animator* animator : object().GetAllBelow<Animator>()) animators_.emplace_back(animator);
    }
    for (const Ref<Animator>& animator : animators_)
        if (animator) animator->SetBool(kTalking, talking);
}

void LipSyncPlayer::ShowMouth() {
    for (const Face& face : faces_) {
        if (!face.mesh) continue;
        std::vector<float>& weights = face.mesh->morphWeights;
        for (size_t i = 0; i < kShapes; ++i) {
            if (face.morphs[i] < 0) continue;
            const auto place = size_t(face.morphs[i]);
            // The weights may be fewer than the morphs; those added in between are 0.
            if (weights.size() <= place) weights.resize(place + 1);
            weights[place] = mouth_[i];
        }
    }
}

void LipSyncPlayer::LateFrame() {
    const float seconds = Clock::Instance().Frame();
    const bool hasClip = source_ && source_->Clip(), sounds = hasClip && source_->Playing();
    // Following the sound's own time keeps the mouth from drifting away from it.
    if (isPlaying_) time_ = sounds ? float(source_->Time()) : time_ + seconds;
    // With a clip, the line is over once the sound has stopped, even if the text is longer;
    // without one, when the text's time is up.
    const bool isOver = isPlaying_ && !sounds && (hasClip || time_ >= length_);

    Key wanted;
    // The last key that is due wins: one at 0.290 counts from 0.230 on. Before the first key, and
    // in the last 0.06 seconds, `wanted` stays empty and the mouth closes.
    if (isPlaying_ && !isOver && time_ + kAhead < length_)
        for (const Key& key : keys_)
            if (key.time <= time_ + kAhead) wanted = key;
    const float share = 1 - std::exp(-seconds / kHaste);
    bool moves = false;
    for (size_t i = 0; i < kShapes; ++i) {
        const float to = wanted.shape == i + 1 ? wanted.weight : 0;
        if (mouth_[i] == to) continue;
        moves = true;
        mouth_[i] += (to - mouth_[i]) * share;
        // Easing alone would never quite arrive. Once every shape has, the weights are no longer
        // written.
        if (std::abs(mouth_[i] - to) < 0.004f) mouth_[i] = to;
    }
    if (moves) ShowMouth();

    if (isOver) Stop();
}

}  // namespace engine
