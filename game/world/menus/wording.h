#pragma once

#include <string>
#include <string_view>

namespace tavrel {

class GameData;

/// Something that menus say: words of the cartridge by their run and name, or ours where it has
/// none. Tables for each generation are made of it, as PackWords.
struct Wording {
    std::string_view run = {}, name = {};
    std::string_view ours = {};

    std::string in(const GameData& data) const;
};

} // namespace tavrel
