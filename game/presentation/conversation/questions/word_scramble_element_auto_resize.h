#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Narrows a word's tile that is wider than the cloud it lies in. Its text gets smaller then, if it needs to. In another
/// cloud, or a wider one, it is as wide as before.
class WordScrambleElementAutoResize : public engine::Component {
public:
    engine::Ref<engine::Label> myLabel;

    void CheckTableWidth();
    void ResizeTextElement(int width);

    static constexpr auto Fields() {
        return ListFields(engine::Field("myLabel", &WordScrambleElementAutoResize::myLabel));
    }

protected:
    void Start() override;
    /// The cloud gets its width when its page is laid out, and another one with the window.
    void Frame() override { CheckTableWidth(); }

private:
    /// The text that it was checked for, and how wide the tile could be.
    std::string labelContent_;
    int room_ = 0;
    /// What lies beside the text, such as a tag's hole.
    int beside_ = 0;
    /// The width of a tile that doesn't follow its text; else 0.
    int own_ = 0;
    engine::TextOverflow overflow_ = engine::TextOverflow::Resize;
};

}  // namespace game
