/*
 * Holds the table of measures by type, and sizes UTF-8 text by its length in UTF-16.
 */
#include "engine/core/held_size.h"

namespace engine {

std::unordered_map<const std::type_info*, HeldSize::Measure>& HeldSize::Known() {
    static std::unordered_map<const std::type_info*, Measure> known;
    return known;
}

int64_t HeldSize::OfText(std::string_view text) {
    int64_t units = 0;
    // Continuation bytes count nothing; the lead byte of a four-byte character counts two, for its
    // surrogate pair.
    for (const char byte : text) units += ((byte & 0xC0) != 0x80) + (uint8_t(byte) >= 0xF0);
    return kReference + 2 * units + 4;
}

}  // namespace engine
