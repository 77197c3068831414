#pragma once

#include "game/ui/texts/ui_word_cloud.h"

namespace game {

/// Two areas of words, one below the other, that share the height of its own widget: each takes what its words need, so
/// that a long sentence finds the room that its words have left below. Where not all words have room, they shrink.
///
/// On an upright screen the parts of the upper area lie below each other. There the words keep their size, and each list
/// moves sideways when it is longer than the screen is wide.
class WordAreas : public engine::Component {
public:
    engine::Ref<engine::Widget> upper, lower;
    /// What lays out the words of each. Without one, the upper area has several beside each other, below a head.
    engine::Ref<UIWordCloud> upperWords, lowerWords;
    int upperLeast = 88, lowerLeast = 82;
    int upperHead = 0;
    /// The upper one is so high wherever there is room for it.
    int upperWanted = 0;
    /// Added to what the words need.
    int edge = 10;
    int gap = 18;
    /// Free below each part where they lie below each other.
    int partGap = 6;
    float leastScale = 0.8f;
    /// What the parts of the upper area are meant to hold. They have room for that from the start, in whatever order it
    /// comes, so that nothing moves or changes its size on the way.
    void SetGroups(std::vector<std::vector<engine::Ref<engine::Object>>> groups);
    /// The lines on which the words of the upper one stand, from the top.
    std::vector<engine::Ref<engine::Widget>> rules;
    /// The upper one takes all that is left.
    bool upperFills = false;

    static constexpr auto Fields() {
        using engine::Field;
        using A = WordAreas;
        return ListFields(Field("upper", &A::upper), Field("lower", &A::lower), Field("upperWords", &A::upperWords),
                          Field("lowerWords", &A::lowerWords), Field("upperLeast", &A::upperLeast),
                          Field("lowerLeast", &A::lowerLeast), Field("upperHead", &A::upperHead),
                          Field("upperWanted", &A::upperWanted), Field("edge", &A::edge), Field("gap", &A::gap),
                          Field("partGap", &A::partGap), Field("leastScale", &A::leastScale),
                          Field("upperFills", &A::upperFills), Field("rules", &A::rules));
    }

protected:
    void LateFrame() override;

private:
    void Share();
    void ShareUpright();
    /// 0 for rows that break at the list's width.
    static void SetLongRows(UIWordCloud& words, int rows);
    int WithEdge(float height) const { return int(std::ceil(height)) + edge; }
    int UpperNeeds(float scale) const;
    int LowerNeeds(float scale) const;
    /// The largest at which all words have room.
    float ScaleFor(int height) const;
    void Scale(float scale);
    /// Whoever sorts wrongly may put more into one part than it has room for: only there the words get smaller.
    float ScaleOf(const UIWordCloud& words, float scale) const;

    std::vector<std::vector<engine::Ref<engine::Object>>> groups_;
    float scale_ = 1;
    /// Where the template has the rules.
    std::vector<float> rulePlaces_;
    /// What was shared last.
    int height_ = 0, width_ = 0;
    bool isUpright_ = false;
};

}  // namespace game
