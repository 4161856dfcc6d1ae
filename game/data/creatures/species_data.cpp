/*
 * Answers questions about a creature by fetching its stored row on demand: the per-species methods
 * go through species() and convert the fields they need into plain values, so a row that mods
 * define takes the same path. The level queries build on learnset() and, for a caught creature, on
 * starting_moves(). The two creature index orders are the exception: they are read once and then
 * kept in mutable members for the life of the object. Where the generations store things
 * differently, as with palettes, the method looks at what the row holds or asks for the
 * generation.
 */
#include "game/data/creatures/species_data.h"

#include "game/data/creatures/learnset.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/reading.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/layout/creatures/creatures.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Both the length of one form's palette and the distance between two forms in the stored list.
constexpr int GEN3_PALETTE_COLORS = 16;

/// An order of the creature index counts only if it names every species.
std::vector<int> whole_order(const Record& orders, std::string_view key) {
    // The length alone is compared, so a list that is one entry short is dropped whole and not
    // padded.
    std::vector<int> order = numbers_of(orders, key);
    return order.size() == Gen2Layout::SPECIES_COUNT ? order : std::vector<int>();
}

} // namespace

int SpeciesData::species_count() const {
    return static_cast<int>(tables().list(Section::SPECIES).size());
}

std::vector<int> SpeciesData::mod_species_numbers() const {
    const auto& mods = tables().content();
    return mods ? mods->defined_numbers(ContentKind::SPECIES) : std::vector<int>();
}

SharedRecord SpeciesData::species(int number) const {
    return tables().numbered(ContentKind::SPECIES, Section::SPECIES, number);
}

std::vector<LearnsetMove> SpeciesData::learnset(int number) const {
    // The local shared record keeps the row alive while the loop walks the list inside it.
    const SharedRecord row = species(number);
    std::vector<LearnsetMove> learnset;
    for (const Value& entry : list_of(*row, "learnset")) {
        const Record& taught = as_record(entry);
        learnset.push_back({small_int_of(taught, "level"), small_int_of(taught, "move")});
    }
    return learnset;
}

std::vector<Evolution> SpeciesData::evolutions(int number) const {
    const SharedRecord row = species(number);
    std::vector<Evolution> evolutions;
    for (const Value& entry : list_of(*row, "evolutions")) {
        const Record& evolution = as_record(entry);
        evolutions.push_back(
            {small_int_of(evolution, "method"), small_int_of(evolution, "parameter"),
             small_int_of(evolution, "condition"), small_int_of(evolution, "target")});
    }
    return evolutions;
}

std::vector<int> SpeciesData::egg_moves(int number) const {
    return numbers_of(*species(number), "egg_moves");
}

std::vector<int> SpeciesData::starting_moves(int number) const {
    return numbers_of(*species(number), "starting_moves");
}

std::vector<int> SpeciesData::moves_at_level(int number, int level) const {
    // The starting moves go in first, and the learnset is then applied on top of them up to the
    // given level.
    std::vector<int> moves = starting_moves(number);
    Gen2Learnset::fill_moves(learnset(number), moves, level);
    return moves;
}

std::vector<int> SpeciesData::moves_learned_at(int number, int level) const {
    const bool first_only = data_.generation() == RomRegistry::GEN1;
    return Gen2Learnset::moves_learned_at(learnset(number), level, first_only);
}

std::optional<DexEntry> SpeciesData::dex_entry(int number) const {
    const SharedRecord row = species(number);
    const Record& dex = record_of(*row, "dex");
    // An empty record means no entry at all; the caller gets nullopt and not an entry with blank
    // fields.
    if (dex.empty()) {
        return std::nullopt;
    }
    return DexEntry{text_of(dex, "category"), small_int_of(dex, "height"),
                    small_int_of(dex, "weight"), texts_of(dex, "pages")};
}

const std::vector<int>& SpeciesData::dex_order_new() const {
    // An order that was found incomplete is kept too, as an empty vector: the optional tells "not
    // read yet" from "read and unusable", so the table is not read again.
    if (!order_new_) {
        order_new_ = whole_order(tables().record(Section::DEX_ORDERS), "new");
    }
    return *order_new_;
}

const std::vector<int>& SpeciesData::dex_order_alpha() const {
    if (!order_alpha_) {
        order_alpha_ = whole_order(tables().record(Section::DEX_ORDERS), "alpha");
    }
    return *order_alpha_;
}

Palette SpeciesData::palette(int number, bool shiny, int form) const {
    const SharedRecord row = species(number);
    const Record& stored = record_of(*row, "palette");
    if (stored.empty()) {
        return plain_palette();
    }
    if (has(stored, "colors")) {
        const Palette colors = colors_of(list_of(stored, "colors"));
        // The size test guards colors[0] and colors[3] below; a shorter palette is given back as
        // it is, even when a shiny one was asked for.
        if (!shiny || colors.size() < VellPalette::COLORS_PER_PIC) {
            return colors.empty() ? plain_palette() : colors;
        }
        // The first generation knows no shiny creatures: theirs are the second's colours.
        if (const auto* pair = data_.library().shiny_pair(number)) {
            // The outer two colours stay and the middle two are exchanged. Without a pair from the
            // library, the pair is derived from the creature's own colours instead.
            return {colors[0], (*pair)[0], (*pair)[1], colors[3]};
        }
        const Palette pair = VellPalette::derived_shiny_pair(colors);
        return {colors[0], pair[0], pair[1], colors[3]};
    }
    const List& words = list_of(stored, shiny ? "shiny" : "normal");
    if (data_.generation() == RomRegistry::GEN3) {
        // Forms lie one after another, so form 1 starts at colour 16. The product is taken in 64
        // bits, as a large form number would overflow an int.
        return colors_of(words, std::int64_t{form} * GEN3_PALETTE_COLORS, GEN3_PALETTE_COLORS);
    }
    return pair_palette(words);
}

int SpeciesData::gen1_dex_of_index(int index) const {
    // A linear search that fetches one row per step, so it is costly to repeat. The lowest species
    // number wins, and species of mods are not searched. The has() test keeps a row without an
    // index from matching by a default value.
    for (int number = 1; number <= species_count(); ++number) {
        const SharedRecord row = species(number);
        if (has(*row, "index") && int_of(*row, "index") == index) {
            return number;
        }
    }
    return 0;
}

int SpeciesData::gen1_pic_load_frames(int number) const {
    const SharedRecord row = species(number);
    const List& tiles = list_of(*row, "front_tiles");
    if (data_.generation() != RomRegistry::GEN1 || tiles.empty()) {
        return 0;
    }
    // Held small: a stored row may hold anything.
    const auto count = static_cast<int>((int_at(tiles, 0) & 0xFF) * (int_at(tiles, 1) & 0xFF));
    // With both factors masked to a byte, count is at most 255 * 255 = 65025; 7 by 7 tiles give
    // 49. The packed size is held to 16 bits in the same way.
    return Gen1Layout::pic_load_frames(count, small_int_of(*row, "front_bytes") & 0xFFFF);
}

} // namespace tavrel
