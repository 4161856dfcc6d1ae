#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"

namespace tavrel {

/// What the game says, from country/first/texts.txt. Cartridges of the first generation hold such a
/// text as five bytes that lead to it, or as it is where there is no room for those.
class FirstTexts {
public:
    static constexpr std::size_t STUB = 5;

    explicit FirstTexts(Gen1Kit& kit);

    std::vector<SpokenText> take(std::string_view section, std::size_t count) {
        return texts_.take(section, count);
    }
    void close() { texts_.close(); }

    /// Adds a text to a block that has so much room for it.
    static void add(Gen1Kit& kit, KitBlock& block, const std::string& section,
                    const SpokenText& text, std::size_t room = STUB);

    /// A text by itself.
    void place_one(const std::string& place, const std::string& section, const SpokenText& text,
                   Place where = Place::anywhere());

    /// The texts of a section, each by itself.
    struct Spot {
        const char* place;
        bool third = false; ///< only on the third edition
    };
    void place_each(const std::string& section, std::span<const Spot> spots);

private:
    Gen1Kit& kit_;
    std::vector<FillIn> fill_ins_;
    SpokenTexts texts_;
};

} // namespace tavrel
