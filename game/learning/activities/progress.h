/*
 * Names the places in the store where the learner's progress is kept, and describes them for code
 * that walks over fields. Each group pairs its member names with pointers to its keys through a
 * constexpr Fields(). The keys of effects and activities also carry a conflict protection mark,
 * while the other groups have plain fields. Most keys are complete paths, but those of an activity
 * are only endings that need the activity's prefix in front.
 */
#pragma once

#include "engine/core/enums.h"
#include "engine/core/fields.h"
#include "game/core/persistence/persisted_fields.h"

namespace game {

/// Keys of what the learner has reached, which are saved.
struct Progress {
    // Takes the key's address rather than its text. The key needs static storage, as the constexpr
    // members here have, for the list to be a constant.
    static constexpr auto Protected(const char* name, const std::string_view* key) {
        return MarkedField{engine::Field(name, key), ConflictProtectionAttribute{}};
    }

    /// Of a flag that opens activities.
    static std::string Resource(const std::string& id) { return "progress.resources." + id; }

    /// Ids of activities.
    struct Effects {
        static constexpr std::string_view highlighted = "progress.effects.highlighted";
        static constexpr std::string_view lastPlayed = "progress.effects.lastPlayed";
        static constexpr auto Fields() {
            return ListFields(Protected("highlighted", &highlighted), Protected("lastPlayed", &lastPlayed));
        }
    };
    /// Each activity has its own, below `Of`.
    struct Activities {
        // The closing dot lets an ending be appended directly: Of("words1_task1") plus `stars`
        // gives "progress.activities.words1_task1.stars".
        static std::string Of(const std::string& id) { return "progress.activities." + id + "."; }
        static constexpr std::string_view complete_count = "complete_count";
        static constexpr std::string_view stars = "stars";
        static constexpr std::string_view perc = "perc";
        static constexpr std::string_view completegoals = "completegoals";
        static constexpr std::string_view totalgoals = "totalgoals";
        static constexpr std::string_view attempts = "attempts";
        // The listed keys are the bare endings, such as "perc"; whoever uses them has to add the
        // prefix of one activity.
        static constexpr auto Fields() {
            return ListFields(Protected("complete_count", &complete_count), Protected("stars", &stars),
                              Protected("perc", &perc), Protected("completegoals", &completegoals),
                              Protected("totalgoals", &totalgoals), Protected("attempts", &attempts));
        }
    };
    struct Tutorials {
        // The states count from 0 in this order, and EnumMembers below repeats the numbers by
        // hand. A state that is added or moved has to be changed in both places.
        enum class TagTutorialStates {
            NONE,
            /// The tutorial explains the tags.
            EXPLAIN,
            /// A tag was tapped meanwhile.
            CLOSE,
            DONE
        };
        /// A `TagTutorialStates`.
        static constexpr std::string_view touch_tag = "progress.tutorial.touch_tag";
        static constexpr auto Fields() { return ListFields(engine::Field("touch_tag", &touch_tag)); }
    };
    /// Of the word meter.
    struct Words {
        static constexpr std::string_view dict = "progress.words.dict";
        static constexpr std::string_view state = "progress.words.state";
        static constexpr std::string_view list = "progress.words.list";
        static constexpr auto Fields() {
            return ListFields(engine::Field("dict", &dict), engine::Field("state", &state),
                              engine::Field("list", &list));
        }
    };
    struct ExploreIt {
        static constexpr std::string_view tag = "progress.exploreit";
        static constexpr auto Fields() { return ListFields(engine::Field("tag", &tag)); }
    };
    struct QA {
        // ActivityVO::Available() reads this as a truth value; when true, it opens activities
        // whose own unlock flag isn't set.
        static constexpr std::string_view unlock_all = "progress.QA.unlock_all";
        static constexpr auto Fields() { return ListFields(engine::Field("unlock_all", &unlock_all)); }
    };
};

constexpr auto EnumMembers(Progress::Tutorials::TagTutorialStates) {
    using engine::EnumMember;
    // "CLOSE" is 2 here because it is the third state of the enum, which counts from 0.
    return std::array{EnumMember{"NONE", 0}, EnumMember{"EXPLAIN", 1}, EnumMember{"CLOSE", 2}, EnumMember{"DONE", 3}};
}

}  // namespace game
