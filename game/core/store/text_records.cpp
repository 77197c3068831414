/*
 * Converts between a list of texts and the bytes of one binary array of strings. Write puts down
 * the header, the array's record with its length, a numbered record for each text and an end
 * record. Read walks the same order through a Reader and also takes nulls and references to
 * earlier texts, which Write doesn't produce. The items it returns are views, so the bytes must
 * outlive them.
 */
#include "game/core/store/text_records.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>

namespace game {

using namespace std::string_view_literals;

namespace {

/// The root is object 1, and the format's version 1.0.
constexpr std::string_view kHeader = "\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0"sv;

enum Record : uint8_t {
    kText = 6,
    kReference = 9,
    kNull = 10,
    kEnd = 11,
    kNullsUpTo255 = 13,
    kNulls = 14,
    kTexts = 17,
};

/// Records that begin an object of another kind: a class, its library, a single text, an array of something else.
bool BeginsAnotherObject(uint8_t record) {
    // For the root record only: Read then answers with none instead of throwing. Type 6, a lone
    // text, counts here though it is an ordinary item inside the array.
    return (record >= 1 && record <= 7) || record == 12 || record == 15 || record == 16;
}

[[noreturn]] void Damaged(const char* why) { throw std::runtime_error(why); }

// A cursor over the bytes. Each read goes through Take, so the check against the end stands in one
// place.
class Reader {
public:
    explicit Reader(std::string_view bytes) : rest_(bytes) {}

    std::string_view Take(uint64_t count) {
        // Compared in 64 bits, before the count is narrowed to size_t.
        if (count > rest_.size()) Damaged("the records end too early");
        const std::string_view taken = rest_.substr(0, size_t(count));
        rest_.remove_prefix(size_t(count));
        return taken;
    }
    uint8_t Byte() { return uint8_t(Take(1)[0]); }
    int32_t Number() {
        const std::string_view bytes = Take(4);
        uint32_t number = 0;
        // The lowest byte comes first: 2C 01 00 00 is 44 + 1 * 256 = 300. Without the cast to
        // uint8_t a signed char above 127 would fill the higher bits with ones.
        for (int i = 0; i < 4; ++i) number |= uint32_t(uint8_t(bytes[size_t(i)])) << (8 * i);
        return int32_t(number);
    }
    std::string_view Text() {
        uint64_t length = 0;
        // Seven bits a byte, lowest first, and a set top bit means that more follow: AC 02 is 44 +
        // (2 << 7) = 300. Five bytes are the limit.
        for (int shift = 0; shift < 35; shift += 7) {
            const uint8_t group = Byte();
            length |= uint64_t(group & 127) << shift;
            if (group < 128) return Take(length);
        }
        Damaged("a text's length has no end");
    }

private:
    std::string_view rest_;
};

void AddNumber(std::string& to, uint32_t number) {
    const char bytes[] = {char(number), char(number >> 8), char(number >> 16), char(number >> 24)};
    to.append(bytes, sizeof bytes);
}

}  // namespace

std::string TextRecords::Write(std::span<const std::string_view> texts) {
    // One byte for the record's type, four for the number and at most five for the length. The
    // same ten cover what surrounds the texts: type, number and length of the array, and the end
    // record.
    constexpr size_t kMostBesideText = 10;
    size_t size = kHeader.size() + kMostBesideText;
    for (const std::string_view text : texts) size += text.size() + kMostBesideText;
    std::string bytes;
    bytes.reserve(size);

    // The array itself is number 1, as Read demands, so the first text gets 2. Equal texts are
    // written out each time under their own numbers.
    uint32_t id = 1;
    bytes += kHeader;
    bytes += char(kTexts);
    AddNumber(bytes, id);
    AddNumber(bytes, uint32_t(texts.size()));
    for (const std::string_view text : texts) {
        bytes += char(kText);
        AddNumber(bytes, ++id);
        size_t length = text.size();
        // The cast to char keeps the low eight bits: 300 gives AC, then 2 is left for the last
        // byte. An empty text still writes one zero byte.
        for (; length > 127; length >>= 7) bytes += char(length | 128);
        bytes += char(length);
        bytes += text;
    }
    bytes += char(kEnd);
    return bytes;
}

std::optional<std::vector<TextRecords::Item>> TextRecords::Read(std::string_view bytes) {
    Reader reader(bytes);
    if (reader.Take(kHeader.size()) != kHeader) Damaged("the records have another header");
    if (const uint8_t root = reader.Byte(); root != kTexts) {
        if (BeginsAnotherObject(root)) return std::nullopt;
        Damaged("there is no such record");
    }
    if (reader.Number() != 1) Damaged("the array isn't the root");

    std::vector<Item> items;
    // Filled as the texts are read, so a reference can only lead back to an earlier one.
    std::unordered_map<int32_t, std::string_view> texts;
    const auto addNulls = [&](int32_t count) {
        if (count < 1) Damaged("a run of nulls has no length");
        // Every second item is a key, and nobody reads past one that is null: two stand for a run of any length.
        items.resize(items.size() + size_t(std::min(count, 2)));
        // The run's full length, not the two items kept for it, since the array's length counts
        // every null. A run of five adds two items and takes five from what is left.
        return count;
    };
    int32_t left = reader.Number();
    if (left < 0) Damaged("the array has no length");
    while (left > 0) {
        int32_t count = 1;
        switch (reader.Byte()) {
            case kText: {
                const int32_t id = reader.Number();
                const std::string_view text = reader.Text();
                if (!texts.emplace(id, text).second) Damaged("two texts have one number");
                items.emplace_back(text);
                break;
            }
            case kReference: {
                const auto text = texts.find(reader.Number());
                if (text == texts.end()) Damaged("a reference leads nowhere");
                items.emplace_back(text->second);
                break;
            }
            case kNull:
                addNulls(1);
                break;
            case kNullsUpTo255:
                count = addNulls(reader.Byte());
                break;
            case kNulls:
                count = addNulls(reader.Number());
                break;
            default:
                Damaged("there is no such record");
        }
        // Only a run of nulls can overshoot: five with three left is refused, so left never falls
        // below zero.
        if (count > left) Damaged("the array holds more than it should");
        left -= count;
    }
    if (reader.Byte() != kEnd) Damaged("the array holds more than it should");
    return items;
}

}  // namespace game
