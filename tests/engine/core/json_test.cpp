/*
 * Holds the JSON reader, writer and record filling to their rules. Texts go through Parse, and
 * what comes out is compared as dumped text, as values or as a JsonError. The last part declares
 * small record types whose field lists tell FromJson which member takes which value, then feeds it
 * loosely typed and wrong input. The tests share no state, so their order is free.
 */
#include "engine/core/json.h"

#include <gmock/gmock.h>

#include "engine/core/fields.h"

using namespace engine;

namespace {

TEST(JsonTest, KeepsOrderAndTellsWholeNumbersFromOthers) {
    // The last number is -(2^53 + 1), which a double can't hold, so the text comes back unchanged
    // only if whole numbers are kept as integers.
    const std::string text = R"({"b":1,"a":1.0,"c":[true,null,"é\n\u0001"],"d":{},"e":-9007199254740993})";
    // A byte order mark at the start is skipped, and Dump doesn't write it back.
    const Json json = Json::Parse("\xEF\xBB\xBF" + text);
    EXPECT_EQ(json.Dump(), text);
    EXPECT_TRUE(json["b"].IsInteger());
    EXPECT_FALSE(json["a"].IsInteger());
    EXPECT_EQ(Json::Parse(json.Dump(2)), json);
}

TEST(JsonTest, ALargeObjectIsFoundByNameToo) {
    Json json;
    // At adds the member if it is missing. With 2000 of them, lookup by name has to hold up beyond
    // a handful of members.
    for (int i = 0; i < 2000; ++i) json.At("key" + std::to_string(i)) = i;
    for (int i = 0; i < 2000; i += 7) EXPECT_EQ(json["key" + std::to_string(i)].Integer(), i);
    EXPECT_TRUE(json.IfObject()->Erase("key7"));
    EXPECT_FALSE(json.Has("key7"));
    // This key was added after the erased one, so a lookup that still used old positions would
    // miss it.
    EXPECT_EQ(json["key1999"].Integer(), 1999);
}

TEST(JsonTest, RefusesWhatIsNoDocument) {
    // With a million levels, a parser that calls itself without a limit would use up the stack,
    // whether or not the brackets are closed.
    std::string deep(1'000'000, '[');
    for (const std::string& bad : {std::string(), std::string("{"), std::string("{\"a\":}"), std::string("[1,]"),
                                   std::string("nul"), std::string("\"\xFF\""), std::string("1 2"), deep,
                                   deep + std::string(1'000'000, ']')})
        EXPECT_THROW(Json::Parse(bad), JsonError) << bad.substr(0, 20);
    // A document cut anywhere never passes for a whole one.
    const std::string whole = R"({"a":[1,2.5,{"b":"c"}],"d":false})";
    // Stops one short of the full length, since the whole text is valid.
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(Json::Parse(whole.substr(0, length)), JsonError);
}

TEST(JsonTest, NumbersKeepTheirKindAndNestingHasItsLimit) {
    // "-0" is an integer and loses its sign, "-0.0" keeps it. One above the largest 64-bit integer
    // turns into a floating number, and too small a number becomes 0.0. A repeated name keeps its
    // first place but takes the last value.
    const std::pair<const char*, const char*> cases[] = {
        {"-0", "0"}, {"-0.0", "-0.0"}, {"1E2", "100.0"}, {"9223372036854775807", "9223372036854775807"},
        {"9223372036854775808", "9223372036854775808.0"}, {"1e-400", "0.0"}, {"4.9e-324", "5e-324"},
        {R"({"b": 1, "a": 2, "b": [3]})", R"({"b":[3],"a":2})"},
    };
    for (const auto& [text, kept] : cases) EXPECT_EQ(Json::Parse(text).Dump(), kept);

    // For 2 levels this gives "[[]]".
    const auto nested = [](int levels) { return std::string(size_t(levels), '[') + std::string(size_t(levels), ']'); };
    EXPECT_NO_THROW(Json::Parse(nested(Json::kMaximumDepth)));
    EXPECT_THROW(Json::Parse(nested(Json::kMaximumDepth + 1)), JsonError);
    // Half of a surrogate pair is no character, and 1e999 is beyond a double. Overflow is refused,
    // although underflow above is not.
    for (const char* half : {R"("\ud83d")", R"("\uDE00")", R"("\ud83d\u0041")", "1e999"})
        EXPECT_THROW(Json::Parse(half), JsonError) << half;
}

enum class Size { Small, Large };
// The argument has no name because only its type matters, to choose the overload.
constexpr auto EnumMembers(Size) { return std::array{EnumMember{"Small", 0}, EnumMember{"Large", 1}}; }
struct Extra {
    std::string name;
    // Because of `required`, the entry {} in "extras" is refused further down, while a missing
    // field of Order keeps its default.
    static constexpr auto Fields() { return ListFields(Field("name", &Extra::name, {.required = true})); }
};
struct Order {
    std::string drink = "tea";
    int cups = 1;
    bool toGo = false;
    float price = 2.5f;
    Size size = Size::Small;
    std::vector<Extra> extras;
    std::map<std::string, int> counts;
    static constexpr auto Fields() {
        return ListFields(Field("drink", &Order::drink), Field("cups", &Order::cups, {.jsonName = "count"}),
                          Field("toGo", &Order::toGo), Field("price", &Order::price), Field("size", &Order::size),
                          Field("extras", &Order::extras), Field("counts", &Order::counts));
    }
};

TEST(JsonTest, FillsRecordsByTheirFields) {
    // Names match in any case, "cups" is read as "count", and unknown members are skipped. Numbers
    // and texts turn into each other where the value fits: 7 becomes "7", "3" becomes 3, and 2.0
    // becomes 2. An empty text gives the price 0, not its default 2.5.
    const Order order = FromJson<Order>(Json::Parse(
        R"({"DRINK": 7, "count": "3", "togo": "True", "price": "", "size": "large", "nobody": {"asked": 1},
            "extras": [{"name": "milk"}], "counts": {"a": 2.0}})"));
    EXPECT_EQ(order.drink, "7");
    EXPECT_EQ(order.cups, 3);
    EXPECT_TRUE(order.toGo);
    EXPECT_EQ(order.price, 0);
    EXPECT_EQ(order.size, Size::Large);
    EXPECT_EQ(order.extras.at(0).name, "milk");
    EXPECT_EQ(order.counts.at("a"), 2);
    EXPECT_EQ(FromJson<Order>(Json()).drink, "tea");
    // 3000000000 is above the largest int, 2147483647, and "1" doesn't pass for a bool although
    // "True" does.
    for (const char* bad : {R"({"count": "many"})", R"({"count": 3000000000})", R"({"size": "medium"})",
                            R"({"extras": {}})", R"({"extras": [{}]})", R"({"toGo": "1"})", "[]"})
        EXPECT_THROW(FromJson<Order>(Json::Parse(bad)), JsonError) << bad;
}

}  // namespace
