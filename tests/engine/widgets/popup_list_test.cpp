/*
 * Checks a drop-down list from opening to choice: which rows it shows, when it gives notice, and
 * what closes it. The fixture builds the list from a template, records each value that is
 * announced, and steps once so that the widgets are in place for taps. Tests then drive it by
 * taps, keys, selection or direct calls, and read it back through Rows, IsOpen and the label.
 */
#include "engine/widgets/layout/popup_list.h"

#include "engine/widgets/button.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/widget_types.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

// The row is inactive because it serves as the pattern for the rows shown. The list hangs 30 below
// the popup's middle and its rows are 40 high, so the second row's middle is at -30 - 40 - 20 =
// -90, where a test taps.
constexpr const char* kTemplate = R"({"name": "microphones", "layer": "UI", "components": [
    {"type": "Widget", "width": 200, "height": 50}, {"type": "TouchArea"},
    {"type": "PopupList", "items": ["Built in", "Headset"], "value": "Built in",
     "label": "value", "list": "list", "row": "list/row"}],
  "children": [
    {"name": "value", "components": [{"type": "Label", "width": 200, "height": 50}]},
    {"name": "list", "position": [-100, -30, 0], "components": [{"type": "Table", "columns": 1}], "children": [
      {"name": "row", "active": false, "components": [
        {"type": "Label", "width": 200, "height": 40, "overflow": "Clamp"}, {"type": "TouchArea"},
        {"type": "PopupRow", "label": ".", "mark": "mark"}],
       "children": [{"name": "mark"}]}]}]})";

class PopupListTest : public WidgetsTest {
public:
    PopupListTest() {
        // The template names its components by type, so the types have to be registered before it
        // is used.
        RegisterWidgetTypes();
        popup = widgets::AddChild(root, Template::Read(kTemplate, "popup")->Original()).Get<PopupList>();
        // Current is the list that is giving notice, so it is read inside the callback.
        popup->onChange.Add(Callback<void()>::Of([this] { heard.push_back(PopupList::Current()->Value()); }));
        app.Step();
    }
    /// The rows that can be seen, the chosen one with a star.
    std::vector<std::string> Rows() const {
        std::vector<std::string> rows;
        // The pattern row stays among the children, inactive, and has to be skipped.
        for (const Object* row : popup->list->Children())
            if (row->IsActive())
                rows.push_back(row->Get<Label>()->Text() + (row->Child("mark")->IsActive() ? "*" : ""));
        return rows;
    }
    PopupList* popup = nullptr;
    std::vector<std::string> heard;
};

TEST_F(PopupListTest, OpensAndTellsWhatWasChosen) {
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_EQ(popup->label->Text(), "Built in");
    Tap({0, 0});
    EXPECT_THAT(Rows(), testing::ElementsAre("Built in*", "Headset"));
    EXPECT_TRUE(heard.empty());
    Tap({0, -90});
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_THAT(heard, testing::ElementsAre("Headset"));
    EXPECT_EQ(popup->label->Text(), "Headset");
    popup->SetValue("Built in");
    // A value set by code changes the list silently; only a choice by the user is heard.
    EXPECT_EQ(heard.size(), 1u);

    popup->items = {"Third"};
    Tap({0, 0});
    // The items are read anew on opening. The value is still "Built in", which is no longer among
    // them, so no row has a star.
    EXPECT_THAT(Rows(), testing::ElementsAre("Third"));
    // A tap elsewhere closes it.
    Tap({500, 300});
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_EQ(heard.size(), 1u);
    // The rows made for showing are gone and only the pattern is left.
    EXPECT_EQ(popup->list->ChildCount(), 1u);
}

TEST_F(PopupListTest, StaysOpenWhileItOrARowIsSelected) {
    Object& other = Make<Widget>("other", {400, 0}, 100, 50).object();
    popup->Open();
    Object* row = popup->list->Children().back();
    // Goes to and fro twice, since the selection leaves the popup for a row and comes back as
    // well.
    for (Object* selected : {&popup->object(), row, &popup->object(), row}) {
        TouchEvents::Instance().Select(selected);
        EXPECT_TRUE(popup->IsOpen());
    }
    TouchEvents::Instance().Select(&other);
    EXPECT_FALSE(popup->IsOpen());
}

TEST_F(PopupListTest, AKeyThatIsHeldOpensItOnce) {
    TouchEvents::Instance().Select(&popup->object());
    for (int i = 0; i < 4; ++i) {
        // The key is never let go, so the four rounds are one long press. If each frame counted as
        // a new press, the list could close again.
        Input::Instance().FeedKey(Key::Enter, true);
        app.Step();
        EXPECT_TRUE(popup->IsOpen()) << i;
    }
}

TEST_F(PopupListTest, EscapeClosesTheListBeforeThePage) {
    Object& leave = Make<Widget>("leave", {400, 0}, 100, 50).object();
    leave.Add<TouchArea>();
    Button& button = leave.Add<Button>();
    leave.Add<BackKey>();
    const auto escape = [&] {
        Input::Instance().FeedKey(Key::Escape, true);
        app.Step();
        // The key has to be let go, or the second escape would be no new press.
        Input::Instance().FeedKey(Key::Escape, false);
        app.Step();
    };
    int left = 0;
    button.onClick.Add(Callback<void()>::Of([&] { ++left; }));
    Tap({0, 0});
    escape();
    EXPECT_FALSE(popup->IsOpen());
    // The open list takes the first press for itself, so the button with the back key hears only
    // the second.
    EXPECT_EQ(left, 0);
    escape();
    EXPECT_EQ(left, 1);
}

TEST_F(PopupListTest, OpensInsideTheScreen) {
    popup->object().SetLocalPosition({0, -330, 0});
    popup->Open();
    // The list would begin at -330 - 30 = -360, the lower edge of the screen, and lie wholly below
    // it, so it has to open elsewhere. Half a unit is left for rounding.
    EXPECT_GE(WidgetBounds(*popup->list, root)->y, -360.5f);
}

}  // namespace
