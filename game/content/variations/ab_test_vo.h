#pragma once

#include "game/content/variations/patch_set_vo.h"

namespace game {

/// One of the groups that an A/B test parts the players into.
struct TestSegmentVO {
    /// A share beside the others: a whole number of 0 or more.
    struct Weight {
        uint64_t value = 0;
        friend void ReadJson(const engine::Json& json, Weight& weight);
    };

    std::string id;
    Weight weight;
    List<PatchSetVO> patches;

    static constexpr auto Fields() {
        return ListFields(engine::Field("id", &TestSegmentVO::id), engine::Field("weight", &TestSegmentVO::weight),
                          engine::Field("patches", &TestSegmentVO::patches));
    }
};

struct ABTestVO {
    std::string id;
    /// The segment is chosen afresh in every run, else once for good.
    bool canUpdate = false;
    /// Words that a build's labels must all have for the test to run there.
    std::string label;
    /// Where the test doesn't run.
    std::string defaultSegment;
    List<TestSegmentVO> segments;

    static constexpr auto Fields() {
        return ListFields(engine::Field("id", &ABTestVO::id), engine::Field("canUpdate", &ABTestVO::canUpdate),
                          engine::Field("label", &ABTestVO::label),
                          engine::Field("defaultSegment", &ABTestVO::defaultSegment),
                          engine::Field("segments", &ABTestVO::segments));
    }
};

}  // namespace game
