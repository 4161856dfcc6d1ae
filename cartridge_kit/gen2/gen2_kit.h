#pragma once

#include <span>
#include <string_view>

#include "cartridge_kit/kit_cartridge.h"
#include "cartridge_kit/script/script_assembler.h"
#include "game/gen2/layout/layout_profile.h"

namespace tavrel {

/// A cartridge of the second generation in the making.
///
/// Each topic of the import has a writer here, in a file of its own, named like the importer's:
///
///     void write_moves(Gen2Kit& kit) {
///         KitBlock data;
///         for (const Move& move : MOVES) { ... }
///         kit.place("@move_data", std::move(data));
///     }
///
/// Write from tables of your own and never from a constant that the importer reads: a value that
/// both take from one place proves nothing. A test composes the topic alone and runs the importer's
/// checks and steps on it:
///
///     Gen2Kit kit("belvan");
///     write_moves(kit);
///     const RomFile rom = RomFile::from_bytes(kit.compose().dump, "belvan");
///     EXPECT_TRUE(Gen2Import::verify_move_data(rom, kit.layout).ok);
class Gen2Kit : public KitCartridge {
public:
    explicit Gen2Kit(std::string_view id);

    /// What is known before the cartridge is laid out: counts, banks, what a topic must pin. Set
    /// work-memory addresses here yourself; places are filled in by their "@" labels.
    Gen2Layout::LayoutProfile layout;

    /// A folder with further "places", as our country has: only tests play them.
    std::string annex;

    /// The third edition has more of everything than the first two, which are alike.
    bool third() const { return third_; }
    ScriptNumbering numbering() const {
        return third_ ? ScriptNumbering::QUENLOE : ScriptNumbering::FIRST_TWO;
    }

    /// Puts the scripts of a file of our country in. "town.fisher" is then the label of what the
    /// file "town" calls fisher. declare_events() must have seen all files before.
    void place_scripts(const std::string& file, std::span<const SourceLine> lines,
                       Place where = Place::anywhere());

    /// Pictures lie where a picture's pointer can lead; use KitBlock::add_far_picture() for those.
    Place picture_place() const;

private:
    bool third_;
};

/// The whole cartridge: all topics in their order.
ComposedCartridge compose_gen2(std::string_view id, const std::string& annex = "");

struct Gen2Topic {
    using Function = void(Gen2Kit&);

    std::string_view name;
    Function* write;
};
std::span<const Gen2Topic> gen2_topics();

// The topics, each in the file that bears its name, in folders like the importer's: write_names()
// in texts/name.cpp, write_movies() in screens/movie.cpp.
Gen2Topic::Function write_moves, write_items, write_types, write_species, write_trades,
    write_trainers, write_battle_tower, write_town_map, write_places, write_walkers, write_pictures,
    write_sheets, write_palettes, write_names, write_texts, write_services, write_home,
    write_movies, write_minigames, write_links, write_encounters, write_world_services,
    write_telephone, write_battle_anims, write_world;

} // namespace tavrel
