/*
 * Turns stored species rows into Species values and picture colours, each made through a row table
 * that is asked by species number. A row first goes through species_of, which reads it field by
 * field with defaults and bounds, and then through known_species_of, which drops references to
 * moves, items and species that the content lacks. Questions about moves start from the finished
 * Species and are answered by Gen2Learnset, while habits() settles where the generations differ.
 * The two dex orders are read at the first request and then kept.
 */
#include "game/data/creatures/creature_data.h"

#include <algorithm>

#include "game/data/cartridge_habits.h"
#include "game/data/creatures/learnset.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

// The forms' colours lie in one run, so this is also the step from one form to the next: form 2
// begins at word 32.
constexpr int GEN3_PALETTE_COLORS = 16;

/// An order of the creature index counts only if it names every species.
std::vector<int> whole_order(const Record& orders, std::string_view key) {
    // The length decides: a list that is too short or too long becomes an empty order, so callers
    // have one case to test for instead of a partial order.
    std::vector<int> order = numbers_of(orders, key);
    return order.size() == Gen2Layout::SPECIES_COUNT ? order : std::vector<int>();
}

StatValues stats_of(const Record& row) {
    StatValues stats;
    for (const Stat stat : ALL_STATS) {
        // Held to 16 bits: a stored -5 becomes 0 and 70000 becomes 65535.
        stats[stat] = std::clamp(small_int_of(row, stat_key(stat)), 0, 0xFFFF);
    }
    return stats;
}

std::array<int, 2> pair_of(const Record& row, std::string_view key) {
    const List& pair = list_of(row, key);
    return {as_small_int(value_at(pair, 0)), as_small_int(value_at(pair, 1))};
}

// Byte i holds machines 8i + 1 to 8i + 8, lowest bit first, which is the layout that
// learns_machine() reads: machine 10 is bit 9 of the result, bit 1 of the second byte. Bytes after
// the eighth are ignored, because a shift by 64 or more is undefined. The mask keeps an oversized
// value from spilling into its neighbour's bits.
std::uint64_t machine_bits(const List& bytes) {
    std::uint64_t bits = 0;
    for (std::size_t i = 0; i < bytes.size() && i < sizeof bits; ++i) {
        bits |= static_cast<std::uint64_t>(as_int(bytes[i]) & 0xFF) << (8 * i);
    }
    return bits;
}

Species::Sides sides_of(const Record& row) {
    return {small_int_of(row, "front"), small_int_of(row, "back")};
}

PicturePlace place_of(const Record& row) {
    return {{small_int_of(row, "width"), small_int_of(row, "height")},
            small_int_of(row, "y_offset")};
}

Species species_of(const Record& row, std::int64_t number) {
    Species species;
    species.number = static_cast<int>(number);
    species.index = small_int_of(row, "index");
    species.name = text_of(row, "name");
    species.stats = stats_of(record_of(row, "stats"));
    species.types = pair_of(row, "types");
    species.catch_rate = std::clamp(small_int_of(row, "catch_rate"), 0, 0xFF);
    species.base_exp = std::clamp(small_int_of(row, "base_exp"), 0, 0xFFFF);
    species.growth_rate = small_int_of(row, "growth_rate");
    // A row may use either key; when it has both, "held_items" wins.
    species.held_items = pair_of(row, has(row, "held_items") ? "held_items" : "items");
    species.gender_ratio = small_int_of(row, "gender_ratio", Species::GENDERLESS);
    // "egg_cycles" counts only where "hatch_cycles" is missing.
    species.hatch_cycles = small_int_of(row, "hatch_cycles", small_int_of(row, "egg_cycles"));
    // A list with fewer than two groups leaves the default pair of 15 in place, so a species never
    // ends up with half a pair.
    if (list_of(row, "egg_groups").size() >= species.egg_groups.size()) {
        species.egg_groups = pair_of(row, "egg_groups");
    }

    species.starting_moves = numbers_of(row, "starting_moves");
    for (const Value& entry : list_of(row, "learnset")) {
        const Record& taught = as_record(entry);
        // The rows keep their stored order and are not sorted. That order matters later, since
        // Gen2Learnset::fill_moves stops at the first row above the level asked for.
        species.learnset.push_back({small_int_of(taught, "level"), small_int_of(taught, "move")});
    }
    species.egg_moves = numbers_of(row, "egg_moves");
    species.tmhm = machine_bits(list_of(row, "tmhm"));
    for (const Value& entry : list_of(row, "evolutions")) {
        const Record& evolution = as_record(entry);
        species.evolutions.push_back(
            {small_int_of(evolution, "method"), small_int_of(evolution, "parameter"),
             small_int_of(evolution, "condition"), small_int_of(evolution, "target")});
    }
    // Without an entry the optional stays unset, which tells a species with no dex text from one
    // whose height and weight are 0.
    if (const Record& dex = record_of(row, "dex"); !dex.empty()) {
        species.dex = DexEntry{text_of(dex, "category"), small_int_of(dex, "height"),
                               small_int_of(dex, "weight"), texts_of(dex, "pages")};
    }

    // Held small: a stored row may hold anything.
    const std::array<int, 2> tiles = pair_of(row, "front_tiles");
    // With both sides at most 255, the product taken in gen1_pic_load_frames stays within 65025.
    species.front_tiles = {std::clamp(tiles[0], 0, 0xFF), std::clamp(tiles[1], 0, 0xFF)};
    // This wraps where the tiles above are clamped: 65537 becomes 1, not 65535.
    species.front_bytes = small_int_of(row, "front_bytes") & 0xFFFF;
    species.icon = small_int_of(row, "icon");
    const Record& pics = record_of(row, "pics");
    species.own_pic_tiles = {small_int_of(record_of(pics, "front"), "tiles"),
                             small_int_of(record_of(pics, "back"), "tiles")};
    species.pic_frames = sides_of(record_of(row, "pic_frames"));
    species.pic_default_frames = sides_of(record_of(row, "pic_default_frames"));

    species.effort = stats_of(record_of(row, "ev_yield"));
    species.abilities = pair_of(row, "abilities");
    species.friendship = small_int_of(row, "friendship");
    species.safari_flee_rate = small_int_of(row, "safari_flee_rate");
    species.regional_number = small_int_of(row, "tolquay_number");
    species.body_color = small_int_of(row, "body_color");
    species.no_flip = flag_of(row, "no_flip");
    const Record& places = record_of(row, "pic_coordinates");
    species.front_place = place_of(record_of(places, "front"));
    species.back_place = place_of(record_of(places, "back"));
    return species;
}

/// Without what mods name and nobody has: a creature with an unknown move could not be saved.
Species known_species_of(const GameTables& tables, const Record& row, std::int64_t number) {
    Species species = species_of(row, number);
    // Without content the species keeps its references as they were read, unchecked.
    if (!tables.has_content()) {
        return species;
    }
    // Numbers of 0 and below count as unknown without a look-up; for others an empty record means
    // that nobody defines them. The raw row is asked, not species(), because a Species is made by
    // this very function, and two species that evolve into each other would otherwise ask for one
    // another without end.
    const auto is_unknown = [&](ContentKind kind, Section section, int wanted) {
        return wanted <= 0 || tables.numbered(kind, section, wanted)->empty();
    };
    const auto is_no_move = [&](int move) {
        return is_unknown(ContentKind::MOVE, Section::MOVES, move);
    };
    std::erase_if(species.starting_moves, is_no_move);
    std::erase_if(species.egg_moves, is_no_move);
    std::erase_if(species.learnset,
                  [&](const LearnsetMove& taught) { return is_no_move(taught.move); });
    std::erase_if(species.evolutions, [&](const Evolution& evolution) {
        return is_unknown(ContentKind::SPECIES, Section::SPECIES, evolution.target);
    });
    // Unknown items become 0 and are not removed, because the place in the pair has a meaning,
    // common or rare: an unknown first item beside item 5 gives {0, 5}.
    for (int& item : species.held_items) {
        item = is_unknown(ContentKind::ITEM, Section::ITEMS, item) ? 0 : item;
    }
    return species;
}

} // namespace

// The three tables call back into this object through the captured pointer, so it must stay where
// it was built; a copy's tables would still call the first object. Normal and shiny colours have a
// table each, as a table is asked by species number alone.
CreatureData::CreatureData(const GameData& data)
    : GameTopic(data),
      species_(tables(), ContentKind::SPECIES, Section::SPECIES,
               [this](const Record& row, std::int64_t number) {
                   return known_species_of(tables(), row, number);
               }),
      colors_(tables(), ContentKind::SPECIES, Section::SPECIES,
              [this](const Record& row, std::int64_t number) {
                  return colors_of_record(row, static_cast<int>(number), false);
              }),
      shiny_colors_(tables(), ContentKind::SPECIES, Section::SPECIES,
                    [this](const Record& row, std::int64_t number) {
                        return colors_of_record(row, static_cast<int>(number), true);
                    }) {}

// This is the row before known_species_of filters it, so it may still name moves or items that do
// not exist.
SharedRecord CreatureData::species_record(int number) const {
    return tables().numbered(ContentKind::SPECIES, Section::SPECIES, number);
}

int CreatureData::species_count() const {
    return static_cast<int>(tables().list(Section::SPECIES).size());
}

std::vector<int> CreatureData::mod_species_numbers() const {
    const auto& mods = tables().content();
    // The content pointer may be null, which means that there are no mods' species.
    return mods ? mods->defined_numbers(ContentKind::SPECIES) : std::vector<int>();
}

// Works on a copy of the starting moves, since fill_moves changes the list it is given. Starting
// with {33, 45} and learning 22, 77 and 79 by this level gives {33, 45, 22, 77} and then, with
// four known, {45, 22, 77, 79}.
std::vector<int> CreatureData::moves_at_level(int number, int level) const {
    std::vector<int> moves = species(number).starting_moves;
    Gen2Learnset::fill_moves(species(number).learnset, moves, level);
    return moves;
}

std::vector<int> CreatureData::moves_learned_at(int number, int level) const {
    return Gen2Learnset::moves_learned_at(species(number).learnset, level,
                                          habits().levels_teach_one_move);
}

std::vector<int> CreatureData::happiness_changes(int kind) const {
    // Kinds count from 1 and the list from 0. The kind is widened before the subtraction, so that
    // even the smallest int cannot overflow.
    return numbers_of(value_at(tables().list(Section::HAPPINESS_CHANGES), std::int64_t{kind} - 1));
}

const std::vector<int>& CreatureData::dex_order_new() const {
    // The optional marks whether the order was read at all. An order that came out empty is
    // therefore kept too, and not read again at each call.
    if (!order_new_) {
        order_new_ = whole_order(tables().record(Section::DEX_ORDERS), "new");
    }
    return *order_new_;
}

const std::vector<int>& CreatureData::dex_order_alpha() const {
    if (!order_alpha_) {
        order_alpha_ = whole_order(tables().record(Section::DEX_ORDERS), "alpha");
    }
    return *order_alpha_;
}

// Handles three kinds of row: one without a palette, one with a plain list under "colors", and one
// with separate "normal" and "shiny" lists. The number and name serve only to find a shiny pair in
// the library.
CreatureData::Colors CreatureData::colors_of_record(const Record& species, int number,
                                                    bool shiny) const {
    const Record& stored = record_of(species, "palette");
    // This leaves `stored` false, which palette() answers with the plain palette.
    if (stored.empty()) {
        return {};
    }
    if (has(stored, "colors")) {
        const Palette colors = colors_of(list_of(stored, "colors"));
        // A list too short for a whole picture has no shiny version and shows its normal colours.
        // The test also guards the access to colors[3] further down.
        if (!shiny || colors.size() < VellPalette::COLORS_PER_PIC) {
            return {true, {colors.empty() ? plain_palette() : colors}};
        }
        // The first generation knows no shiny creatures: theirs are the second's colours.
        if (const auto* pair = data_.library().shiny_pair(number, text_of(species, "name"))) {
            // Only the two middle colours change; the first and last stay those of the normal
            // picture.
            return {true, {{colors[0], (*pair)[0], (*pair)[1], colors[3]}}};
        }
        // When the library has no pair for this species, one is derived from its own colours.
        const Palette pair = VellPalette::derived_shiny_pair(colors);
        return {true, {{colors[0], pair[0], pair[1], colors[3]}}};
    }
    const List& words = list_of(stored, shiny ? "shiny" : "normal");
    if (!habits().forms_have_palettes) {
        // The single form is enough, because palette() shows form 0 here whichever form is asked
        // for.
        return {true, {pair_palette(words)}};
    }
    Colors colors{true, {}};
    // The division drops an unfinished palette at the end: 40 words make two forms, and the last 8
    // are not used.
    const auto forms = static_cast<std::int64_t>(words.size()) / GEN3_PALETTE_COLORS;
    for (std::int64_t form = 0; form < forms; ++form) {
        colors.forms.push_back(colors_of(words, form * GEN3_PALETTE_COLORS, GEN3_PALETTE_COLORS));
    }
    return colors;
}

const Palette& CreatureData::palette(int number, bool shiny, int form) const {
    // Both are static because the method returns a reference, which must outlive the call.
    static const Palette PLAIN = plain_palette(), NONE;
    const Colors& colors = (shiny ? shiny_colors_ : colors_)[number];
    if (!colors.stored) {
        return PLAIN;
    }
    const int shown = habits().forms_have_palettes ? form : 0;
    // With two forms stored, form 1 gives the second, while -1 or 2 gives the empty palette.
    return shown >= 0 && shown < static_cast<int>(colors.forms.size()) ? colors.forms[shown] : NONE;
}

// Walks the cartridge's species from 1 and returns the first match, so species of mods are not
// found. An index of 0 or below skips the walk; otherwise 0 would match any species whose row has
// no index.
int CreatureData::gen1_dex_of_index(int index) const {
    for (int number = 1; index > 0 && number <= species_count(); ++number) {
        if (species(number).index == index) {
            return number;
        }
    }
    return 0;
}

int CreatureData::gen1_pic_load_frames(int number) const {
    const Species& row = species(number);
    // A species without a stored picture size has nothing to unpack and costs no frames.
    if (!habits().pictures_unpack_slowly || row.front_tiles == Size()) {
        return 0;
    }
    return Gen1Layout::pic_load_frames(row.front_tiles.width * row.front_tiles.height,
                                       row.front_bytes);
}

} // namespace tavrel
