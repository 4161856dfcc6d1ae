#pragma once

#include <span>
#include <string_view>

#include "cartridge_kit/kit_cartridge.h"
#include "cartridge_kit/machine_code/machine_assembler.h"
#include "game/gen1/layout/layout_profile.h"

namespace tavrel {

/// A cartridge of the first generation in the making. Its writers work as those of Gen2Kit: one for
/// each topic, from tables of their own, with "@" labels for the places of the layout.
///
///     void write_moves(Gen1Kit& kit) {
///         KitBlock data;
///         ...
///         kit.place("@moves", std::move(data));
///     }
///
/// Places that are addresses, of routines and in memory, are never read by the program, only
/// recognised in machine code. All have numbers from the start, those of the layout where it knows
/// them; scripts that need another one set it before they use it.
class Gen1Kit : public KitCartridge {
public:
    explicit Gen1Kit(std::string_view id);

    Gen1Layout::LayoutProfile layout;

    /// A folder with what only tests play: further "places", a "tilesets.txt" for them, and a
    /// "scripts.txt" with what is told otherwise, as our country has them. Empty for none.
    std::string annex;
    std::vector<std::string> annexes() const; ///< with its folder "third" for the third edition

    /// The third edition has colours of its own, a companion, a beach and a printer.
    bool third() const { return third_; }

    /// The cartridge's own number of a species, by its number in the index. Scripts, parties and
    /// wild creatures use it; names.find("species", ...) gives it at once.
    static int index_of(int dex);

    /// A text that lies in a block of its own, and the five bytes that lead there.
    void add_far_text(KitBlock& block, const std::string& label, std::string_view words);

    /// The numbers of the layout's places, for machine code to call them by name.
    MachineNumbers numbers() const;

    /// Puts in the machine code of a file of our country. Code that cannot be read fails the
    /// cartridge.
    void place_code(const std::string& file, Place where);

private:
    bool third_;
};

/// The whole cartridge: all topics in their order.
ComposedCartridge compose_gen1(std::string_view id, const std::string& annex = "");

/// The same without laying it out, for tests that add to it.
void write_gen1(Gen1Kit& kit);

// The topics, each in the file that bears its name, in folders like the importer's.
namespace Gen1Topics {
using Function = void(Gen1Kit&);
Function write_moves, write_items, write_types, write_species, write_trainers, write_pictures,
    write_sheets, write_cards, write_palettes, write_texts, write_names, write_club, write_safari,
    write_prizes, write_field_rules, write_town_map, write_movies, write_screen_colours,
    write_beach, write_printer, write_companion, write_slot_machine, write_battle_anims,
    write_sounds, write_small_pictures, write_trades, write_help, write_wild, write_banked_routines,
    write_map_scripts, write_world;
} // namespace Gen1Topics

} // namespace tavrel
