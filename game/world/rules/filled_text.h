#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace tavrel {

class GameData;

/// A name for a place in memory out of which texts are filled.
struct MemoryName {
    std::string_view place; ///< as the cartridge calls it, or STRING_BUFFER
    std::string_view name;

    static constexpr std::string_view STRING_BUFFER = "";
};

/// A text of the cartridge with the names that belong there. Places that it lacks are left out.
std::string filled_text(const GameData& data, std::string_view run, std::string_view text,
                        std::initializer_list<MemoryName> names);

} // namespace tavrel
