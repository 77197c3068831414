/*
 * Turns a lesson step into the line to practise, puts it in the store and answers questions about
 * it from there. An index given to Set becomes a content id, the id becomes speaker, text and
 * recording, and CURRENT is written last. Words, Ids and Taught read those values back, so a step
 * has to be set before they mean anything. Lip movements, phoneme sounds and word timings live
 * outside the store in one shared cache; sounds and timings load at first use, and Clear drops
 * them all.
 */
#include "game/speech/lessons/data.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/learning/prefs.h"
#include "game/speech/cobalt.h"
#include "game/speech/lessons/phoneme_converter.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

namespace text = engine::text;
using Vars = PronunciationVars;

namespace {

constexpr std::string_view kPlayer = "PLAYER";

/// What is kept for one lesson.
struct Caches {
    Dictionary<std::string, std::string> animations;
    std::optional<Dictionary<std::string, Data::ClipPtr>> sounds;
    std::optional<Dictionary<std::string, std::shared_ptr<Data::Timing>>> timings;
};
Caches& Kept() { return engine::Single<Caches>(); }

std::string Read(std::string_view key) { return Globals::Instance().Get<std::string>(key); }
// Builds a dotted key for one cell: StepCell(3, "phoneme") asks for SHEET_DATA's value followed by
// ".Pronunciation.3.phoneme".
std::string Cell(std::string_view page, std::string_view row, std::string_view column) {
    return Read(engine::Format("{}.{}.{}.{}", Vars::SHEET_DATA, page, row, column));
}
std::string StepCell(int index, std::string_view column) {
    return Cell("Pronunciation", std::to_string(index), column);
}

std::string GenderOf(const std::string& name) {
    const std::string gender = name == kPlayer ? Read(Prefs::gender) : Cell("Actors", name, "gender");
    return gender.empty() ? "male" : text::Lower(gender);
}

void LoadAudioFileTimings() {
    // Made before the table is read, so a missing table is reported once and not looked for again
    // until Clear.
    auto& timings = Kept().timings.emplace();
    const auto all = engine::Resources::Instance().LoadText("audio_timings");
    if (!all) return engine::Log::Error("There is no table audio_timings");
    const engine::Json lines = engine::Json::Parse(*all);
    for (const auto& [name, words] : lines.Members()) {
        const auto timing = std::make_shared<Data::Timing>();
        for (const engine::Json& word : words.Items())
            timing->push_back({float(word["start"].Number()), float(word["end"].Number())});
        timings[name] = timing;
    }
}

std::shared_ptr<List<std::string>> Content() { return Globals::Instance().Get<List<std::string>>(Vars::CONTENT); }

}  // namespace

void Data::Set(int index) {
    Globals& globals = Globals::Instance();
    const auto content = Content();
    // A list in CONTENT takes the place of the sheet. Then an index outside it publishes the row
    // of an empty id, and FOCUSED_PHONEME and HIGHLIGHT keep what they had.
    if (!content->empty()) {
        Set(index >= 0 && size_t(index) < content->size() ? (*content)[size_t(index)] : std::string());
    } else {
        Set(StepCell(index, "content_id"));
        globals.Set(Vars::FOCUSED_PHONEME, StepCell(index, "phoneme"));
        game::Set<std::string> words;
        // Trimmed and in lower case, because TaughtIds looks words up that way. The split drops
        // empty pieces, but one of mere spaces turns empty only after Trim, hence the Remove:
        // "The, ,Cat" leaves "the" and "cat".
        for (const std::string& word : text::Split(StepCell(index, "highlight"), ",", text::Empty::Drop))
            words.Add(text::Lower(text::Trim(word)));
        words.Remove("");
        globals.Set(Vars::HIGHLIGHT, Share(std::move(words)));
    }
    globals.Set(Vars::CURRENT, index);
}

void Data::Set(const std::string& id) {
    const std::string audio = Cell("ScriptContent", id, AudioContentID(id));
    std::string speaker = Cell("ScriptContent", id, "NPC Name");
    if (speaker.empty()) speaker = kPlayer;
    Globals::Instance().Set(Vars::ACTOR, speaker);
    const bool isPlayer = text::EqualsIgnoringCase(speaker, kPlayer);
    const std::string gender = isPlayer ? Read(Prefs::gender) : Cell("Actors", speaker, "gender");
    const bool isMale = text::EqualsIgnoringCase(gender, "male");
    // An empty audio cell stays empty instead of becoming a bare prefix with a slash, since empty
    // means that nobody says the line.
    Set(Cell("ScriptContent", id,
             isMale ? "text_IL_spkr_male_to_addressee_male" : "text_IL_spkr_female_to_addressee_male"),
        audio.empty() ? "" : Cell("Config", "audio_url_prefix", "value") + "/" + audio);
}

void Data::Set(const std::string& text, const std::string& audioFilename) {
    Globals::Instance().Set(Vars::TEXT, text);
    Globals::Instance().Set(Vars::TEXT_AUDIO, audioFilename);
}

// Has no bound of its own: ask Last first, or CURRENT moves past the final step.
void Data::Advance() { Set(Globals::Instance().Get<int>(Vars::CURRENT) + 1); }

void Data::Refresh() { Set(Globals::Instance().Get<int>(Vars::CURRENT)); }

// Counts CONTENT or, when that is empty, the set stored for the Pronunciation page. With 5 steps
// it turns true at CURRENT 4; with none the limit is -1, so 0 is last too. The cast comes before
// the subtraction because 0 - 1 would wrap in size_t.
bool Data::Last() {
    Globals& globals = Globals::Instance();
    const size_t listed = Content()->size();
    const std::string steps = std::string(Vars::SHEET_DATA) + ".Pronunciation";
    const size_t count = listed ? listed : globals.Get<game::Set<std::string>>(steps)->size();
    return globals.Get<int>(Vars::CURRENT) >= int(count) - 1;
}

bool Data::IsPhoneme(int index) { return !StepCell(index, "phoneme").empty(); }

bool Data::IsPhoneme() { return IsPhoneme(Globals::Instance().Get<int>(Vars::CURRENT)); }

std::string Data::Actor() { return Read(Vars::ACTOR); }

List<std::string> Data::Words() { return Cobalt::GetKey(Read(Vars::TEXT), false); }

List<std::string> Data::Ids() { return Cobalt::GetKey(Read(Vars::TEXT), true); }

List<std::string> Data::Transcripts() { return {Cobalt::GetTranscript(Read(Vars::TEXT), true)}; }

// Walks back from the current step to the nearest one that names a phoneme. If rows 0 to 2 hold
// "", "TH" and "", the answer is "TH" at step 2 and empty at step 0.
std::string Data::Taught() {
    std::string phoneme;
    for (int i = Globals::Instance().Get<int>(Vars::CURRENT); i >= 0 && phoneme.empty(); --i)
        phoneme = StepCell(i, "phoneme");
    return phoneme;
}

// Compares the written form with HIGHLIGHT but returns the recognizer's form, one entry for each
// occurrence in the line.
List<std::string> Data::TaughtIds() {
    const auto highlight = Globals::Instance().Get<game::Set<std::string>>(Vars::HIGHLIGHT);
    List<std::string> taught;
    for (const Cobalt::Token& word : Cobalt::GetKeyRecursive(Read(Vars::TEXT)))
        if (highlight->Has(text::Lower(word.source))) taught.push_back(word.cobalt);
    return taught;
}

std::string Data::Worst() {
    const List<std::string> words = Words();
    const int worst = Globals::Instance().Get<int>(Vars::WORST);
    return worst >= 0 && size_t(worst) < words.size() ? words[size_t(worst)] : std::string();
}

std::string Data::AudioContentID(const std::string& id) {
    return engine::Format("audio_IL_spkr_{}_to_addressee_{}", GenderOf(Cell("ScriptContent", id, "NPC Name")),
                          GenderOf(Cell("ScriptContent", id, "addressee@Actors")));
}

std::shared_ptr<Data::Timing> Data::Timings() {
    if (!Kept().timings) LoadAudioFileTimings();
    const std::string audio = Read(Vars::TEXT_AUDIO);
    // Timings go by bare file names. Without a slash rfind gives npos, and npos + 1 is 0, so the
    // whole name is looked up.
    const auto* timing = Kept().timings->Find(audio.substr(audio.rfind('/') + 1));
    return timing ? *timing : nullptr;
}

engine::Task<Data::ClipPtr> Data::GetPhonemeAudioAsync(std::string phoneme) {
    std::string gender = Read(Prefs::gender);
    if (gender.empty()) gender = "female";
    if (!Kept().sounds) {
        const auto bundle = co_await BundleManager::Instance().GetBundleAsync("phonemes");
        // Another request may have come first.
        if (!Kept().sounds) {
            // Set before the bundle is checked: after a failure one request throws, and those that
            // follow find an empty map and get null until Clear.
            auto& sounds = Kept().sounds.emplace();
            if (!bundle) throw std::runtime_error("the sounds of the phonemes can't be had");
            for (const std::string& file : bundle->Names()) {
                // "dir/th_male.wav" is filed as "th_male". Clips that don't load are left out, so
                // Clear can release each one without a null check.
                const std::string name = file.substr(file.rfind('/') + 1);
                if (const auto clip = bundle->Load<engine::AudioClip>(file))
                    sounds[name.substr(0, name.rfind('.'))] = clip;
            }
        }
    }
    // The bundle's names are in lower case.
    const ClipPtr* clip = Kept().sounds->Find(text::Lower(phoneme + "_" + gender));
    co_return clip ? *clip : nullptr;
}

// Drops digits, so "AH0" and "AH1" both become "AH" and can be compared with what Taught returns.
std::string Data::GetPhonemeAt(int index) {
    const auto phonemes = Globals::Instance().Get<Array<std::string>>(Vars::PHONEMES);
    if (index < 0 || size_t(index) >= phonemes->size()) return {};
    std::string phoneme = (*phonemes)[size_t(index)];
    std::erase_if(phoneme, [](char c) { return c >= '0' && c <= '9'; });
    return phoneme;
}

void Data::AddAnimation(const std::string& name, const std::string& data) {
    const std::string* known = Kept().animations.Find(name);
    if (!known)
        Kept().animations[name] = data;
    else if (*known != data)
        engine::Log::Error("Adding animation with same name but different data: {}", name);
}

std::optional<std::string> Data::GetAnimation(const std::string& name) {
    const std::string* known = Kept().animations.Find(name);
    return known ? std::optional(*known) : std::nullopt;
}

void Data::Clear() {
    Caches& kept = Kept();
    kept.animations.clear();
    if (kept.sounds)
        for (const auto& [name, clip] : *kept.sounds) clip->Release();
    kept.sounds.reset();
    kept.timings.reset();
}

// Joins entries with a space, where UpdateTotalPhonemeCount splits them again: "/a/" followed by
// "/b/" gives "/a/ /b/". A phoneme without an IPA form is added as "//".
void Data::AppendNextLearnedPhoneme() {
    const std::string learned = Read(Vars::LEARNED_PHONEMES);
    const std::string phoneme = "/" + PhonemeConverter::Arp2Ipa(Read(Vars::FOCUSED_PHONEME)).value_or("") + "/";
    Globals::Instance().Set(Vars::LEARNED_PHONEMES, learned.empty() ? phoneme : learned + " " + phoneme);
}

void Data::UpdateTotalPhonemeCount() {
    Globals& globals = Globals::Instance();
    PersistenceShim::Instance().Persist(Vars::ALL_LEARNED_PHONEMES);
    const auto learned = text::Split(Read(Vars::LEARNED_PHONEMES), " ", text::Empty::Drop);
    const auto all = globals.Get<game::Set<std::string>>(Vars::ALL_LEARNED_PHONEMES);
    for (const std::string& phoneme : learned) all->Add(phoneme);
    // The lesson's count includes repeats, the set doesn't: "/a/ /b/ /a/" counts 3 here but adds
    // at most 2 to the total.
    globals.Set(Vars::LEVEL_LEARNED_PHONEMES, int(learned.size()));
    globals.Set(Vars::ALL_LEARNED_PHONEMES, all);
    globals.Set(Vars::TOTAL_LEARNED_PHONEMES, int(all->size()));
}

}  // namespace game::pronunciation
