#pragma once

#include <string>
#include <string_view>

namespace engine {

/// One piece of a bundle: a zip archive with a single file and its checksum. The same bytes always give the same piece.
std::string Pack(std::string_view bytes);

/// Throws `std::runtime_error` when the piece is damaged or claims more than its bytes can hold.
std::string Unpack(std::string_view packed);

}  // namespace engine
