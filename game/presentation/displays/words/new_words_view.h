#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The running adventure's practice words on tags, as many as fit into one line. A tap turns one into the player's
/// language, and one on the number of those that are left shows these.
class NewWordsView : public engine::Component {
public:
    /// Holds labels "Text" and "Translation".
    engine::Ref<engine::Object> tag;
    /// Takes the tags, behind what lies on it already. It is as wide as its widget.
    engine::Ref<engine::Layout> line;
    /// On the line: how many more there are.
    engine::Ref<engine::Label> rest;
    /// Left free at the line's end, in units.
    int margin = 0;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("tag", &NewWordsView::tag), Field("line", &NewWordsView::line),
                          Field("rest", &NewWordsView::rest), Field("margin", &NewWordsView::margin));
    }

protected:
    void Start() override;
    /// The first time, and whenever the line gets another width.
    void LateFrame() override;

private:
    void Fill(int room);
    void ShowOthers();

    std::vector<engine::Ref<engine::Object>> tags_;
    int width_ = 0;
    /// Of the words on the line.
    size_t first_ = 0;
};

}  // namespace game
