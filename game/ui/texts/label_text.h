#pragma once

#include "engine/widgets/label.h"

namespace game {

/// A text of the game on a label, for every view that shows one: right-to-left text comes in display order, at the
/// label's right side unless it is centred, and its lines follow the label's width. The next text has the label's own side
/// again, whoever shows it.
class LabelText {
public:
    /// Without a label nothing happens. See `ILanguageService::HandleText` for the number of characters.
    void Show(engine::Label* label, const std::string& text, int maxCharactersInLine = -1);
    /// The label's own side becomes the other one. A right-to-left text on it stays where it is.
    static void Mirror(engine::Label& label);
    /// Once a frame: breaks the lines anew when the label has got another size or font.
    void Update();

private:
    struct Box {
        int width = 0, height = 0, mostHeight = 0;
        float fontSize = 0;
        std::shared_ptr<engine::Font> font;
        bool operator==(const Box&) const = default;
    };
    static Box BoxOf(const engine::Label& label);
    void Put();

    engine::Ref<engine::Label> label_;
    /// As it is written; kept for right-to-left text only.
    std::string text_;
    std::string shown_;
    int maxCharactersInLine_ = -1;
    Box box_;
};

}  // namespace game
