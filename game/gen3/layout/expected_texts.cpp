/*
 * Supplies the texts and numbers an edition is expected to hold, and lets the `texts` of a profile
 * stand in for them. One record per edition is built on first use and then kept unchanged, so
 * references to it stay valid. Each expectation is returned together with the `texts.` path of its
 * entry.
 */
#include <map>

#include "game/gen3/layout/layout_profile.h"
#include "game/gen3/layout/species.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen3Layout {
namespace {

/// What a cartridge of the edition calls itself.
struct Header {
    std::string_view id, code;
    int version;
};
constexpr Header HEADERS[] = {
    {RomRegistry::FALVIK, "KTFA", 2},  {RomRegistry::PELLISK, "KTPA", 2},
    {RomRegistry::HADRUNE, "KRHA", 1}, {RomRegistry::WENTHAL, "KRWA", 1},
    {RomRegistry::THESSOL, "KRTA", 0},
};

// The editions differ only in `game_code` and `version`. In `first_learnset_word` the shift binds
// tighter than the `|`, so the word holds 1 above the level shift and 33 in the low bits.
Record texts_of(const Header& header) {
    return {
        {"game_code", header.code},
        {"version", header.version},
        {"first_species", "THORNABEL"},
        {"last_species", "TINKARRO"},
        {"first_species_bytes", List{45, 49, 49, 45, 65, 65, 12, 3, 45, 64}},

        // National and regional number of species 1, 277 and 411.
        {"first_dex_numbers", List{1, 203}},
        {"new_dex_numbers", List{252, 1}},
        {"last_dex_numbers", List{358, 151}},

        {"first_move", "POUND"},
        {"last_move", "PSYCHO BOOST"},
        {"first_move_bytes", List{0, 40, 0, 100, 35}},
        {"last_move_bytes", List{140, 14, 90, 5}},
        {"first_type", "NORMAL"},
        {"mystery_type", "???"},
        {"last_type", "DARK"},
        {"first_learnset_word", List{1 << LEARNSET_LEVEL_SHIFT | 33}},
        {"first_evolution", List{4, 16, 2}},
        {"unused_item", "????????"},
        {"first_item", "MASTER BALL"},
        {"first_ability", "STENCH"},
        {"last_ability", "AIR LOCK"},
        {"first_category", "SEED"},
        {"first_measures", List{7, 69}},
        {"last_category", "DNA"},
        {"last_measures", List{17, 608}},
    };
}

} // namespace

const Record& expected_texts(std::string_view id) {
    static const std::map<std::string_view, Record> TEXTS = [] {
        std::map<std::string_view, Record> texts{{std::string_view(), Record()}};
        for (const Header& header : HEADERS) {
            texts[header.id] = texts_of(header);
        }
        return texts;
    }();
    const auto found = TEXTS.find(id);
    // An unknown id gets the empty record: the default `std::string_view` key sorts before all
    // others, which makes it `TEXTS.begin()`.
    return found == TEXTS.end() ? TEXTS.begin()->second : found->second;
}

ExpectedText LayoutProfile::text(std::string_view name) const {
    return {text_of(texts, name, text_of(expected_texts(id), name)),
            {"texts." + std::string(name)}};
}

ExpectedValue<std::vector<int>> LayoutProfile::numbers(std::string_view name) const {
    const List& known = list_of(expected_texts(id), name);
    const List& given = list_of(texts, name);
    std::vector<int> numbers;
    // A given list counts only if it is as long as the built-in one; otherwise it is ignored as a
    // whole. For `last_move_bytes`, four given numbers replace 140, 14, 90 and 5, while three
    // leave them in place.
    for (const Value& number : given.size() == known.size() ? given : known) {
        numbers.push_back(as_small_int(number));
    }
    return {std::move(numbers), {"texts." + std::string(name)}};
}

} // namespace tavrel::Gen3Layout
