#pragma once

#include <string_view>
#include <vector>

#include "cartridge_kit/gen2/country_file.h"

namespace tavrel {

/// A group and a number.
struct WildMap {
    int group = 0, number = 0;
    auto operator<=>(const WildMap&) const = default;
};

struct WildCreature {
    int species = 0, level = 0, percent = 0;
    int night_species = 0, night_level = 0; ///< 0: the same at all hours
};

/// The words of wild.txt, which tells how they are used.
class WildWords : public CountryFile {
public:
    explicit WildWords(Gen2Kit& kit) : CountryFile(kit, "wild.txt") {}

    WildMap map(const Statement& statement, std::string_view name) const {
        const int map = named(statement, "map", name);
        return {map >> 8, map & 0xFF};
    }

    /// "10%" as a part of 256.
    int chance(const Statement& statement, std::string_view word) const;

    /// "50% NAME 10, 50% NAME 12 or NAME 14". Without their share, creatures are told by rank.
    std::vector<WildCreature> creatures(const Statement& statement,
                                        std::vector<std::string_view> words) const;

    /// The words below a line, whatever lines they stand on.
    static std::vector<std::string_view> words_below(const Statement& statement);
};

void write_fishing(Gen2Kit& kit, const WildWords& wild);
void write_trees(Gen2Kit& kit, const WildWords& wild);
void write_contest(Gen2Kit& kit, const WildWords& wild);

} // namespace tavrel
