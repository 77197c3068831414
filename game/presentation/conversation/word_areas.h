#pragma once

#include "engine/widgets/layout.h"

namespace game {

/// Two areas of words, one below the other, that share the height of its own widget: each takes what its words need, so
/// that a long sentence finds the room that its words have left below.
class WordAreas : public engine::Component {
public:
    engine::Ref<engine::Widget> upper, lower;
    /// What lays out the words of each; the upper one's may be none.
    engine::Ref<engine::Layout> upperWords, lowerWords;
    int upperLeast = 88, lowerLeast = 82;
    /// The upper one is so high wherever there is room for it.
    int upperWanted = 0;
    /// Added to what the words need.
    int edge = 10;
    int gap = 18;
    /// The upper one takes all that is left.
    bool upperFills = false;

    static constexpr auto Fields() {
        using A = WordAreas;
        return std::tuple(engine::Field("upper", &A::upper), engine::Field("lower", &A::lower),
                          engine::Field("upperWords", &A::upperWords), engine::Field("lowerWords", &A::lowerWords),
                          engine::Field("upperLeast", &A::upperLeast), engine::Field("lowerLeast", &A::lowerLeast),
                          engine::Field("upperWanted", &A::upperWanted),
                          engine::Field("edge", &A::edge), engine::Field("gap", &A::gap),
                          engine::Field("upperFills", &A::upperFills));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void Share();
    int NeededBy(const engine::Ref<engine::Layout>& words) const;
};

}  // namespace game
