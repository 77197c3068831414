#include "engine/core/held_size.h"

#include <gtest/gtest.h>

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
    EXPECT_EQ(held.Of(std::string("0123456789")), kReference + 24);
    EXPECT_EQ(held.Of(std::string("é😀")), kReference + 6 + 4) << "a pair of units for what lies far out";
    EXPECT_EQ(held.Of(true), 1);
    EXPECT_EQ(held.Of(LogLevel::Info), kReference);
    EXPECT_EQ(held.Of(Pair()), kReference + 8);
    EXPECT_EQ(held.Of(std::vector<Pair>(2)), kReference + 2 * (kReference + 8));
    EXPECT_EQ(held.Of(std::map<std::string, int>{{"a", 1}}), kReference + (kReference + 6) + 4);
    EXPECT_EQ(held.Of(std::shared_ptr<Pair>()), kReference);
}

class Closed {
    int number_ = 0;
    std::vector<int> list_ = {1, 2, 3};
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
    const int64_t closed = 4 + (kReference + 12) + kReference;
    EXPECT_EQ(held.OfMembers(Closed()), kReference + closed);
    EXPECT_EQ(held.OfMembers(Derived()), kReference + closed + 8);
    EXPECT_EQ(held.OfMembers(Exact()), 5);
}

TEST(HeldSizeTest, WhatIsSharedCountsInFullOnce) {
    HeldSize held;
    const auto list = std::make_shared<std::vector<int>>(3);
    EXPECT_EQ(held.Of(list), kReference + 12);
    EXPECT_EQ(held.Of(list), kReference);
}

}  // namespace
