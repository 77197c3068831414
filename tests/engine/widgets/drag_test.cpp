/*
 * Checks how a DragItem travels from one DropContainer to another. A press and a move lift the
 * item out of its holder into an object named "Dragged" under the root; letting go puts it into
 * the container under the finger, or back where it came from. Row stands for the holder's layout
 * and notes what it is told: "-" for an item taken and "+" for one placed. Two holders, words and
 * answer, lie 400 units apart, with free space between and beside them.
 */
#include "engine/widgets/touch/drag.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

/// Lays its children out in a row, and notes what it is told.
class Row : public Component, public ItemHolder {
public:
    std::vector<std::string> told;
    void OnItemTaken(Object& item) override { told.push_back("-" + item.Name()); }
    void OnItemPlaced(Object& item) override { told.push_back("+" + item.Name()); }
};

class DragTest : public WidgetsTest {
public:
    // The touch area lets the finger find the holder, DropContainer accepts items, and Row hears
    // of them.
    Object& Holder(std::string_view name, Vec2 place) {
        Object& object = Make(name, place, 400, 100).object();
        object.Add<TouchArea>();
        object.Add<Row>();
        object.Add<DropContainer>();
        return object;
    }
    // The place is relative to the holder: {-100, 0} in words is {-100, -200} on the screen.
    DragItem& Item(std::string_view name, Vec2 place, Object& holder) {
        Object& object = Make(name, place, 80, 60, &holder).object();
        object.Add<TouchArea>();
        return object.Add<DragItem>();
    }
    static std::vector<std::string> Names(const Object& holder) {
        std::vector<std::string> names;
        for (const Object* child : holder.Children()) names.push_back(child->Name());
        return names;
    }
    void Drag(Vec2 from, Vec2 to) {
        Press(from);
        // The stop halfway gives the drag a move to begin with before the finger reaches its goal.
        Move(from + (to - from) * 0.5f);
        Move(to);
        Release(to);
    }
    Object& words = Holder("words", {0, -200});
    Object& answer = Holder("answer", {0, 200});
};

TEST_F(DragTest, AnItemMovesToTheContainerUnderTheFinger) {
    Item("one", {-100, 0}, words);
    Item("two", {0, 0}, words);
    Press({-110, -190});
    Move({-110, 0});
    Object& item = *root.Child("Dragged/one");
    // It stays under the finger as it was taken.
    EXPECT_NEAR(item.Position().x * 360, -100, 0.1);
    // One unit of position is 360 UI units. The finger took the item 10 left of its centre and 10
    // above it, so with the finger at {-110, 0} the centre is at {-100, -10}.
    EXPECT_NEAR(item.Position().y * 360, -10, 0.1);
    EXPECT_THAT(words.Get<Row>()->told, ElementsAre("-one"));
    Move({0, 200});
    Release({0, 200});
    EXPECT_THAT(Names(answer), ElementsAre("one"));
    EXPECT_THAT(answer.Get<Row>()->told, ElementsAre("+one"));
    // The object that carries the dragged item goes away with the drop.
    EXPECT_EQ(root.Child("Dragged"), nullptr);
    // Dropped before another one.
    Drag({0, -200}, {-50, 200});
    // "one" was let go with its centre at x = 10 and "two" comes down at x = -50, so "two" goes
    // first.
    EXPECT_THAT(Names(answer), ElementsAre("two", "one"));
    // Beside all containers: back to where it was.
    Drag({10, 200}, {600, 0});
    EXPECT_THAT(Names(answer), ElementsAre("two", "one"));
}

TEST_F(DragTest, ACopyIsDragged) {
    Item("word", {0, 0}, words).cloneOnDrag = true;
    Drag({0, -200}, {0, 200});
    // The first drag left a copy in answer. This one ends beside the containers, so its copy must
    // vanish.
    Drag({0, -200}, {600, 0});
    EXPECT_THAT(Names(words), ElementsAre("word"));
    EXPECT_THAT(Names(answer), ElementsAre("word"));
    // The original never leaves, so its holder isn't told of anything.
    EXPECT_THAT(words.Get<Row>()->told, ElementsAre());
    EXPECT_THAT(answer.Get<Row>()->told, ElementsAre("+word"));
}

TEST_F(DragTest, ARestrictionSaysHowADragBegins) {
    DragItem& item = Item("word", {0, 0}, words);
    // Tries one drag from the centre of the item and tells whether it began. Letting go beside all
    // containers sends the item back, so the next try starts from the same place.
    const auto drags = [&](Vec2 way) {
        Press({0, -200});
        Move(Vec2{0, -200} + way);
        const bool dragged = item.IsDragged();
        Release({600, 0});
        return dragged;
    };
    item.restriction = DragItem::Restriction::Horizontal;
    // The larger part of the first move decides: {50, 20} is sideways and {20, 50} is up.
    EXPECT_TRUE(drags({50, 20}));
    EXPECT_FALSE(drags({20, 50}));
    item.restriction = DragItem::Restriction::Vertical;
    EXPECT_FALSE(drags({50, 20}));
    EXPECT_TRUE(drags({20, 50}));
    item.restriction = DragItem::Restriction::PressAndHold;
    EXPECT_FALSE(drags({20, 50}));
    Press({0, -200});
    // Holding still for 0.6 seconds starts the drag without any move, whereas moving right away,
    // as above, doesn't.
    app.Run(0.6);
    EXPECT_TRUE(item.IsDragged());
    Move({0, 200});
    Release({0, 200});
    EXPECT_THAT(Names(answer), ElementsAre("word"));
}

TEST_F(DragTest, AScreenThatClosesTakesTheDraggedItemAlong) {
    Item("word", {0, 0}, words);
    Press({0, -200});
    Move({0, 0});
    // The dragged item hangs under the root and goes with it, so the release that follows finds
    // nothing left to drop.
    DestroyNow(&root);
    Release({0, 0});
    EXPECT_TRUE(TakeLog(LogLevel::Exception).empty());
    EXPECT_TRUE(TakeLog(LogLevel::Error).empty());
}

}  // namespace
