/*
 * Names the keys by which a running adventure's data is looked up, as constants known at compile
 * time. Three prefixes divide them: cells of the activity's sheet, values of this run, and saved
 * progress. The keys in Activities are written out in full rather than joined from the prefixes,
 * so a changed prefix has to be repeated in each key that begins with it.
 */
#pragma once

#include <string_view>

namespace game {

/// Keys of the running adventure's data provider; see `AdvModel::dataProvider`.
struct Adventure {
    // Ends in a dot, as the other two do, so that a column's name can be appended directly: with
    // "icon" it gives "this.sheet.icon", the same text as Activities::icon.
    static constexpr std::string_view sheet = "this.sheet.";
    static constexpr std::string_view runtime = "this.runtime.";
    // Saved values are found by their text, so after a change here or in the keys below, what was
    // stored under the old key is no longer found.
    static constexpr std::string_view progress = "this.progress.";

    // The last part of each key is the constant's own name. Only the text counts in a lookup:
    // renaming a constant changes nothing in the data, while changing its text asks for another
    // entry.
    struct Activities {
        // Cells of the activity's row.
        static constexpr std::string_view id = "this.sheet.id";
        static constexpr std::string_view icon = "this.sheet.icon";
        static constexpr std::string_view background_color = "this.sheet.background_color";
        static constexpr std::string_view icon_preview = "this.sheet.icon_preview";
        static constexpr std::string_view bw_icon = "this.sheet.bw_icon";
        static constexpr std::string_view bw_icon_preview = "this.sheet.bw_icon_preview";
        static constexpr std::string_view loading_image = "this.sheet.loading_image";
        static constexpr std::string_view loading_preview = "this.sheet.loading_preview";
        static constexpr std::string_view loading_hint = "this.sheet.loading_hint";
        static constexpr std::string_view name = "this.sheet.name";
        static constexpr std::string_view description = "this.sheet.description";
        static constexpr std::string_view module = "this.sheet.module";
        static constexpr std::string_view unlock_requirements = "this.sheet.unlock_requirements";
        static constexpr std::string_view first_time_reward = "this.sheet.first_time_reward";
        static constexpr std::string_view subsequent_reward = "this.sheet.subsequent_reward";
        static constexpr std::string_view show_completion_popup = "this.sheet.show_completion_popup";
        static constexpr std::string_view grammar_concept = "this.sheet.grammar_concept";
        static constexpr std::string_view words_learned = "this.sheet.words_learned";
        static constexpr std::string_view unique_word_count = "this.sheet.unique_word_count";
        static constexpr std::string_view speed_mod = "this.sheet.speed_mod";
        static constexpr std::string_view accuracy_mod = "this.sheet.accuracy_mod";
        static constexpr std::string_view speed_mod_gate = "this.sheet.speed_mod_gate";
        static constexpr std::string_view accuracy_mod_gate = "this.sheet.accuracy_mod_gate";
        static constexpr std::string_view dual_mod_gate = "this.sheet.dual_mod_gate";
        /// This run begins at the first goal.
        static constexpr std::string_view reset_on_start = "this.runtime.reset_on_start";
        // Saved.
        static constexpr std::string_view complete_count = "this.progress.complete_count";
        static constexpr std::string_view stars = "this.progress.stars";
        static constexpr std::string_view perc = "this.progress.perc";
    };
};

}  // namespace game
