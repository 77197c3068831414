#pragma once

#include <string>

namespace game {

/// The word book.
class ILexicon {
public:
    virtual ~ILexicon() = default;
    virtual void OpenToWord(const std::string& word, bool useTagState) = 0;
};

}  // namespace game
