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

TEST(HeldSizeTest, WhatIsSharedCountsInFullOnce) {
    HeldSize held;
    const auto list = std::make_shared<std::vector<int>>(3);
    EXPECT_EQ(held.Of(list), kReference + 12);
    EXPECT_EQ(held.Of(list), kReference);
}

}  // namespace
