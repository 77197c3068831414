#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Narrows a word's tile that is wider than the cloud it lies in. Its text gets smaller then.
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
    void Frame() override;

private:
    /// The text it started with.
    std::string labelContent_;
};

}  // namespace game
