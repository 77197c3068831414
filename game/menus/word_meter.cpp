/*
 * Counts the player's words by family in the global store. Each word is cleaned, then looked up in
 * the objectives model for its root, and the root's count goes up by one. A root counted for the
 * first time also joins the list of new families.
 */
#include "game/menus/word_meter.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"

namespace game {

using Words = Progress::Words;

WordMeter& WordMeter::Instance() { return engine::Single<WordMeter>(); }

void WordMeter::AddWords(const List<std::string>& words) {
    PersistenceShim::Instance().Persist(Words::dict);
    Globals& globals = Globals::Instance();
    const auto counts = globals.Get<Dictionary<std::string, int>>(Words::dict);
    for (const std::string& word : words) {
        const std::string clean = CleanString(word);
        // Text of punctuation alone ends up empty and is skipped here, without the warning that a
        // failed lookup gives.
        const std::string root = clean.empty() ? clean : GetRootWord(clean);
        // For a new family the count becomes 1 and the root is listed; a second word of that
        // family in the same call makes it 2 and goes no further.
        if (root.empty() || ++(*counts)[root] > 1) continue;
        const auto list = globals.Get<List<std::string>>(Words::list);
        list->push_back(root);
        globals.Set(Words::list, list);
    }
    // Set once after the loop, whereas the list is set for each new family.
    globals.Set(Words::dict, counts);
}

void WordMeter::PlayWordList() { Globals::Instance().Set(Words::state, State::PLAY); }

std::string WordMeter::CleanString(const std::string& text) {
    std::u32string clean = engine::text::ToUtf32(engine::text::Trim(text));
    // Works on whole code points, so a character of several bytes is not cut apart. "Don't!"
    // becomes "Don't"; its case is left for GetRootWord to lower.
    std::erase_if(clean, [](char32_t c) { return c != '\'' && engine::text::IsPunctuation(c); });
    return engine::text::ToUtf8(clean);
}

std::string WordMeter::GetRootWord(const std::string& word) {
    if (const std::string* root = ObjectivesModel::Instance().wordMeterWords.Find(engine::text::Lower(word))) return *root;
    engine::Log::Warning("{} not contained in the word data", word);
    return {};
}

}  // namespace game
