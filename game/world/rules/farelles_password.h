#pragma once

#include <array>
#include <string>

namespace tavrel {

class GameData;

/// The word that the evening's radio quiz asks for. A password byte names a category and which of
/// its three words is meant.
struct FarellesPassword {
    std::array<std::string, 3> words; ///< of the category
    std::size_t meant = 0;            ///< which of them; an edited save may ask for a fourth
    int width = 0;                    ///< characters that the longest takes
};

FarellesPassword farelles_password(const GameData& data, int password);

} // namespace tavrel
