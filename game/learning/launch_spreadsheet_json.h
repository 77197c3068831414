/*
 * Describes each table of the sheet as a plain struct with a list that pairs column names with
 * members. The reader works from these lists alone: a column that isn't listed never reaches a
 * record, and a member that isn't listed keeps its default. The strings have to match the sheet to
 * the letter, while the members need names of their own wherever a column contains "@", which C++
 * doesn't allow in a name. The struct for the whole sheet lists its tables in the same way, and
 * the type of each member there selects the struct for its rows.
 */
#pragma once

#include <optional>

#include "engine/core/fields.h"

/// The rows of the objectives sheet as they are read, a record for each table. The game works with the records that are
/// made of them: `ActivityVO`, `ObjectiveVO`, `ResourceVO` and their like. "name@strings" holds the id of a text.
namespace game {

// Every cell is kept as text, the cost and the rewards too. Nothing is interpreted at this stage,
// so a mistake inside such a text doesn't show up while the sheet is read.
struct ObjectiveJSON {
    std::string id, map, icon, icon_preview, name_at_strings, unlock_reward, stats_reward, other_reward,
        unlock_requirements, cost, activities, description_at_strings;

    // Needs no record: the list holds pointers to members, which the reader applies to whichever
    // record it is filling. The type of the member decides how the cell is read.
    static constexpr auto Fields() {
        using Row = ObjectiveJSON;
        // "@activities" has its mark in front and no name before it, and fills the plain member
        // `activities`; for the text columns the member spells out the mark, as in
        // `name_at_strings`.
        return ListFields(engine::Field("id", &Row::id), engine::Field("map", &Row::map),
                          engine::Field("icon", &Row::icon), engine::Field("icon_preview", &Row::icon_preview),
                          engine::Field("name@strings", &Row::name_at_strings),
                          engine::Field("unlock_reward", &Row::unlock_reward),
                          engine::Field("stats_reward", &Row::stats_reward),
                          engine::Field("other_reward", &Row::other_reward),
                          engine::Field("unlock_requirements", &Row::unlock_requirements),
                          engine::Field("cost", &Row::cost), engine::Field("@activities", &Row::activities),
                          engine::Field("description@strings", &Row::description_at_strings));
    }
};

// Mixes texts with flags and a count, so a cell of the wrong kind can fail here, where a row made
// of texts alone has no number or flag to misread.
struct ActivitiesJSON {
    // The member names aren't a reliable guide to the columns: `string_at_description` takes
    // "description@strings", and `loading_hint` takes "loading_hint@strings". Go by the list
    // below.
    std::string id, icon, bw_icon, background_color, loading_image, loading_hint, name_at_strings,
        string_at_description, module, unlock_requirements, first_time_reward, subsequent_reward, accuracy_mod,
        speed_mod;
    // The default for a row without this cell. Afterwards a missing cell can't be told from a
    // written false, which holds for the other flags and numbers in these structs as well.
    bool reset_on_start = false;
    std::string speed_mod_gate, accuracy_mod_gate, dual_mod_gate;
    bool is_assesment = false, show_completion_popup = false;
    std::string words_learned;
    // 0 for a row without the cell, so a sum over activities stays right without a test.
    int unique_word_count = 0;
    std::string grammar_concept;

    static constexpr auto Fields() {
        using Row = ActivitiesJSON;
        // The string is what finds the column, so "is_assesment" has to stay as the sheet spells
        // it. A member can be renamed freely, as long as its pointer here is changed with it.
        return ListFields(engine::Field("id", &Row::id), engine::Field("icon", &Row::icon),
                          engine::Field("bw_icon", &Row::bw_icon),
                          engine::Field("background_color", &Row::background_color),
                          engine::Field("loading_image", &Row::loading_image),
                          engine::Field("loading_hint@strings", &Row::loading_hint),
                          engine::Field("name@strings", &Row::name_at_strings),
                          engine::Field("description@strings", &Row::string_at_description),
                          engine::Field("module", &Row::module),
                          engine::Field("unlock_requirements", &Row::unlock_requirements),
                          engine::Field("first_time_reward", &Row::first_time_reward),
                          engine::Field("subsequent_reward", &Row::subsequent_reward),
                          engine::Field("accuracy_mod", &Row::accuracy_mod),
                          engine::Field("speed_mod", &Row::speed_mod),
                          engine::Field("reset_on_start", &Row::reset_on_start),
                          engine::Field("speed_mod_gate", &Row::speed_mod_gate),
                          engine::Field("accuracy_mod_gate", &Row::accuracy_mod_gate),
                          engine::Field("dual_mod_gate", &Row::dual_mod_gate),
                          engine::Field("is_assesment", &Row::is_assesment),
                          engine::Field("show_completion_popup", &Row::show_completion_popup),
                          engine::Field("words_learned", &Row::words_learned),
                          engine::Field("unique_word_count", &Row::unique_word_count),
                          engine::Field("grammar_concept@strings", &Row::grammar_concept));
    }
};

// Columns and members have the same names here. Neither `native` nor `foreign` is marked
// "@strings", so the sheet doesn't present them as ids of texts.
struct VocabJSON {
    std::string id, native, foreign, image, audio, pack;

    static constexpr auto Fields() {
        using Row = VocabJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("native", &Row::native),
                          engine::Field("foreign", &Row::foreign), engine::Field("image", &Row::image),
                          engine::Field("audio", &Row::audio), engine::Field("pack", &Row::pack));
    }
};

// `tags` is a single text even if it names several; dividing it is left to whoever uses the
// record.
struct ResourcesJSON {
    std::string id, name_at_string, description_at_strings, icon, disabled_icon, display_type, tags;

    static constexpr auto Fields() {
        using Row = ResourcesJSON;
        // This table's columns end in "@string", without the "s" that the others have, although
        // one of the members is called `description_at_strings`. An entry copied from another
        // struct would look for a column of a different name.
        return ListFields(engine::Field("id", &Row::id), engine::Field("name@string", &Row::name_at_string),
                          engine::Field("description@string", &Row::description_at_strings),
                          engine::Field("icon", &Row::icon), engine::Field("disabled_icon", &Row::disabled_icon),
                          engine::Field("display_type", &Row::display_type), engine::Field("tags", &Row::tags));
    }
};

// Ids aren't compared while reading: two rows with the same id give two records, in the order of
// the sheet, and whoever builds a lookup from them decides which one counts.
struct StringsJSON {
    std::string id, text;

    static constexpr auto Fields() {
        using Row = StringsJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("text", &Row::text));
    }
};

// One column serves every setting, so the value is text whatever it means, and its reader has to
// convert it and deal with a text that doesn't convert.
struct ConfigJSON {
    std::string id, value;

    static constexpr auto Fields() {
        using Row = ConfigJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("value", &Row::value));
    }
};

// Names two resources, each with a threshold of its own. The names are still the text of the
// cells; no resource is looked up here, so an unknown one passes unnoticed at this stage.
struct ProgressionJSON {
    std::string id, target_resource_at_resources;
    // 0 when the cell is missing, as for the source below, so a forgotten threshold looks like one
    // of 0.
    int target_threshold = 0;
    std::string source_resource_at_resources;
    int source_threshold = 0;
    std::string valid_criteria, on_completion_action;
    bool on_complete_popup = false;

    static constexpr auto Fields() {
        using Row = ProgressionJSON;
        // The part behind "@" is "resources" in these two columns, the name of another table of
        // this sheet, and not "strings" as in the columns for texts.
        return ListFields(engine::Field("id", &Row::id),
                          engine::Field("target_resource@resources", &Row::target_resource_at_resources),
                          engine::Field("target_threshold", &Row::target_threshold),
                          engine::Field("source_resource@resources", &Row::source_resource_at_resources),
                          engine::Field("source_threshold", &Row::source_threshold),
                          engine::Field("valid_criteria", &Row::valid_criteria),
                          engine::Field("on_completion_action", &Row::on_completion_action),
                          engine::Field("on_complete_popup", &Row::on_complete_popup));
    }
};

// Its six members have the names and types of those in `LanguageVO`. That struct has no list of
// fields, so it is this one that the reader can fill; a column added here doesn't reach the other
// by itself.
struct LanguagesJSON {
    std::string id, name, foreign_name, spreadsheet;
    // A language is off unless its row says otherwise, so a row that is still incomplete doesn't
    // switch one on.
    bool enabled = false;
    std::string flag_url;

    static constexpr auto Fields() {
        using Row = LanguagesJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("name", &Row::name),
                          engine::Field("foreign_name", &Row::foreign_name),
                          engine::Field("spreadsheet", &Row::spreadsheet), engine::Field("enabled", &Row::enabled),
                          engine::Field("flag_url", &Row::flag_url));
    }
};

// The two costs differ in kind: `cost_soft` is text, with room for an amount and a resource as in
// "5*coins", while `cost_hard` is a bare whole number.
struct PurchasableJSON {
    std::string id, description_at_strings, requirements, cost_soft;
    // A row without this cell costs 0 here, the same as one that says 0.
    int cost_hard = 0;
    std::string rewards, icon;
    bool best_value = false;

    static constexpr auto Fields() {
        using Row = PurchasableJSON;
        return ListFields(engine::Field("id", &Row::id),
                          engine::Field("description@strings", &Row::description_at_strings),
                          engine::Field("requirements", &Row::requirements),
                          engine::Field("cost_soft", &Row::cost_soft), engine::Field("cost_hard", &Row::cost_hard),
                          engine::Field("rewards", &Row::rewards), engine::Field("icon", &Row::icon),
                          engine::Field("best_value", &Row::best_value));
    }
};

// `objectives` is one text, whereas the level that `GameConfigModel::NextAdventure` walks has a
// list of ids, so the text has to be divided when that record is made. `root_adventure` ends up
// compared with activity ids there, so its spelling has to match exactly.
struct SkillLevelJSON {
    std::string id, name_at_strings, icon, background_color, objectives, root_adventure;
    bool enabled = false;

    static constexpr auto Fields() {
        using Row = SkillLevelJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("name@strings", &Row::name_at_strings),
                          engine::Field("icon", &Row::icon), engine::Field("background_color", &Row::background_color),
                          engine::Field("objectives", &Row::objectives),
                          engine::Field("root_adventure", &Row::root_adventure),
                          engine::Field("enabled", &Row::enabled));
    }
};

// The one row type without an id. Log messages name a row by its "id" cell, so for this table the
// column and the cell's content are what helps to find the place.
struct WordMeterJSON {
    std::string word, cefr, pos, family;

    static constexpr auto Fields() {
        using Row = WordMeterJSON;
        return ListFields(engine::Field("word", &Row::word), engine::Field("cefr", &Row::cefr),
                          engine::Field("pos", &Row::pos), engine::Field("family", &Row::family));
    }
};

// All sixteen members are strings with short names, so the compiler can't notice a wrong pair:
// "ae" listed with `&Row::af` would build and fill the wrong member. Check each string against its
// pointer when changing the list.
struct LexiconJSON {
    std::string id, w, nw, ll, c, p, ipa, ph, d, ex, el, af, ch, rf, ae, i;

    static constexpr auto Fields() {
        using Row = LexiconJSON;
        return ListFields(engine::Field("id", &Row::id), engine::Field("w", &Row::w), engine::Field("nw", &Row::nw),
                          engine::Field("ll", &Row::ll), engine::Field("c", &Row::c), engine::Field("p", &Row::p),
                          engine::Field("ipa", &Row::ipa), engine::Field("ph", &Row::ph), engine::Field("d", &Row::d),
                          engine::Field("ex", &Row::ex), engine::Field("el", &Row::el), engine::Field("af", &Row::af),
                          engine::Field("ch", &Row::ch), engine::Field("rf", &Row::rf), engine::Field("ae", &Row::ae),
                          engine::Field("i", &Row::i));
    }
};

/// The whole sheet. A table that the sheet lacks is none.
struct LaunchSpreadsheetJSON {
    /// A cell or table that can't be read is logged and left out, as is a row that is no object.
    static LaunchSpreadsheetJSON Read(const engine::Json& sheet);

    // Being optional keeps two cases apart: none for a table that the sheet lacks, an empty vector
    // for one without rows. Test before use, since reading a none is undefined.
    std::optional<std::vector<ObjectiveJSON>> objectives;
    std::optional<std::vector<ActivitiesJSON>> activities;
    std::optional<std::vector<VocabJSON>> vocab;
    std::optional<std::vector<ResourcesJSON>> resources;
    std::optional<std::vector<StringsJSON>> strings;
    std::optional<std::vector<ConfigJSON>> config;
    std::optional<std::vector<ProgressionJSON>> progression;
    std::optional<std::vector<LanguagesJSON>> languages;
    std::optional<std::vector<PurchasableJSON>> purchasable;
    std::optional<std::vector<SkillLevelJSON>> skill_level;
    std::optional<std::vector<WordMeterJSON>> word_meter_data;
    std::optional<std::vector<LexiconJSON>> lexicon;

    static constexpr auto Fields() {
        using Sheet = LaunchSpreadsheetJSON;
        // A new table takes three steps: a row struct with its own list, an optional vector of it
        // above, and an entry here. `Read` needs no change, but without the entry the table is
        // skipped and nothing is logged.
        return ListFields(engine::Field("objectives", &Sheet::objectives),
                          engine::Field("activities", &Sheet::activities), engine::Field("vocab", &Sheet::vocab),
                          engine::Field("resources", &Sheet::resources), engine::Field("strings", &Sheet::strings),
                          engine::Field("config", &Sheet::config), engine::Field("progression", &Sheet::progression),
                          engine::Field("languages", &Sheet::languages),
                          engine::Field("purchasable", &Sheet::purchasable),
                          engine::Field("skill_level", &Sheet::skill_level),
                          engine::Field("word_meter_data", &Sheet::word_meter_data),
                          engine::Field("lexicon", &Sheet::lexicon));
    }
};

}  // namespace game
