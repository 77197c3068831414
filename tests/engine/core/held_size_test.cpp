/*
 * Checks how many bytes HeldSize counts for values, private members, owned objects and shared
 * ones. The expected sums are written out from kReference and the sizes of plain numbers. One
 * HeldSize remembers which shared objects it has met, so tests that need a fresh count make a new
 * one. The last test uses a second thread to check how mutexes are held during a count.
 */
#include "engine/core/held_size.h"

#include <gtest/gtest.h>

#include <latch>
#include <thread>

#include "engine/core/fields.h"
#include "engine/core/log.h"

using namespace engine;

namespace {

constexpr int64_t kReference = HeldSize::kReference;

struct Pair {
    int first = 0, second = 0;
    static constexpr auto Fields() { return ListFields(Field("first", &Pair::first), Field("second", &Pair::second)); }
};

TEST(HeldSizeTest, EachKindCountsItsOwnWay) {
    HeldSize held;
    // Text costs two bytes for each UTF-16 unit and a fixed 4: ten letters make 20 + 4.
    EXPECT_EQ(held.Of(std::string("0123456789")), kReference + 24);
    EXPECT_EQ(held.Of(std::string("é😀")), kReference + 6 + 4) << "a pair of units for what lies far out";
    EXPECT_EQ(held.Of(true), 1);
    EXPECT_EQ(held.Of(LogLevel::Info), kReference);
    EXPECT_EQ(held.Of(Pair()), kReference + 8);
    // Each element of a list counts as an object of its own, with a reference and its 8 bytes.
    EXPECT_EQ(held.Of(std::vector<Pair>(2)), kReference + 2 * (kReference + 8));
    EXPECT_EQ(held.Of(std::map<std::string, int>{{"a", 1}}), kReference + (kReference + 6) + 4);
    EXPECT_EQ(held.Of(std::shared_ptr<Pair>()), kReference);
}

class Closed {
    int number_ = 0;
    std::vector<int> list_ = {1, 2, 3};
    // Points back at its own object. It counts as a reference and isn't followed, so the count
    // ends.
    const Closed* other_ = this;
};
struct Derived : Closed {
    Pair pair;
};
struct Exact {
    int64_t SizeIn(HeldSize&) const { return 5; }
};

TEST(HeldSizeTest, PrivateMembersCountToo) {
    HeldSize held;
    // The number, the list of three with its reference, and the pointer.
    const int64_t closed = 4 + (kReference + 12) + kReference;
    EXPECT_EQ(held.OfMembers(Closed()), kReference + closed);
    // A derived type adds its members to those of its base. The pair lies inside the object, so it
    // adds 8 bytes and no reference.
    EXPECT_EQ(held.OfMembers(Derived()), kReference + closed + 8);
    // A type's own SizeIn replaces the whole count, so not even a reference is added.
    EXPECT_EQ(held.OfMembers(Exact()), 5);
}

class Owner {
public:
    explicit Owner(const std::string& other) : other_(other) {}
    std::unique_ptr<Closed> owned = std::make_unique<Closed>();

private:
    struct Piece {
        std::vector<int> numbers{1, 2};
    };
    std::map<std::string, std::vector<Piece>> pieces_{{"a", {Piece()}}};
    std::variant<int, std::string> either_ = "a";
    short rows_[2][2]{};
    // Counts as one reference, however long the text is, since the owner doesn't hold it.
    const std::string& other_;
    IgnoreLeak<std::vector<int>> ignored_{1, 2, 3};
    std::mutex mutex_;
    int guarded_ = 0;
};

TEST(HeldSizeTest, AllThatAnObjectOwnsCounts) {
    const std::string other(1000, 'x');
    const Owner owner(other);
    const int64_t text = kReference + 6, closed = kReference + 4 + (kReference + 12) + kReference;
    // The map, its key, the list in it, then one piece with its own list of two numbers.
    const int64_t pieces = kReference + text + kReference + (kReference + kReference + 8);
    // After the pieces come the text in the variant, the array of two rows with two shorts each,
    // the reference to the other text and the guarded number. The ignored list and the mutex add
    // nothing.
    const int64_t rest = pieces + text + (kReference + 2 * (kReference + 4)) + kReference + 4;
    EXPECT_EQ(HeldSize().OfMembers(owner), kReference + closed + rest);
}

struct Figure {
    virtual ~Figure() = default;
};
struct Polygon : Figure {
    std::vector<int> corners{1, 2, 3};
};

TEST(HeldSizeTest, WhoIsKnownCountsWholeAlsoByItsBase) {
    const std::unique_ptr<Figure> figure = std::make_unique<Polygon>();
    // Seen through its base, an unknown type counts as a bare reference. This has to be checked
    // before Learn, whose effect outlasts a single HeldSize.
    EXPECT_EQ(HeldSize().Of(figure), kReference);
    EXPECT_EQ(HeldSize().OfKnown(typeid(Polygon), figure.get()), kReference);
    HeldSize::Learn<Polygon>();
    // The object and its list each add a reference, and three corners add 12 bytes.
    EXPECT_EQ(HeldSize().Of(figure), kReference + kReference + 12);
}

TEST(HeldSizeTest, WhatIsSharedCountsInFullOnce) {
    HeldSize held;
    const auto list = std::make_shared<std::vector<int>>(3);
    EXPECT_EQ(held.Of(list), kReference + 12);
    // The same HeldSize has met this list already, so now only the reference counts.
    EXPECT_EQ(held.Of(list), kReference);
}

/// Tells when it is counted.
class Milestone {
public:
    explicit Milestone(std::latch& passed) : passed_(passed) {}
    int64_t SizeIn(HeldSize&) const {
        passed_.count_down();
        return 0;
    }

private:
    std::latch& passed_;
};
// The order of members matters: the milestone tells the other thread that the count is past the
// first mutex and about to reach the second.
struct TwiceGuarded {
    std::mutex first;
    Milestone between;
    std::mutex second;
};

TEST(HeldSizeTest, NobodyWaitsForAMutexWithAnotherInHand) {
    std::latch isHeld(1), isPassed(1);
    TwiceGuarded object{.first = {}, .between = Milestone(isPassed), .second = {}};
    bool isFree = false;
    std::jthread other([&] {
        const std::lock_guard lock(object.second);
        isHeld.count_down();
        isPassed.wait();
        // The counting thread now meets the second mutex, which is locked here. If it still held
        // the first, try_lock would fail each time. The tries are limited, so that case ends as a
        // failed test after some five seconds and not as a deadlock.
        for (int i = 0; i < 5000 && !isFree; ++i) {
            isFree = object.first.try_lock();
            if (!isFree) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (isFree) object.first.unlock();
    });
    // The count may begin only once the other thread has the second mutex, or the two wouldn't
    // meet.
    isHeld.wait();
    HeldSize().OfMembers(object);
    other.join();
    EXPECT_TRUE(isFree);
}

}  // namespace
