#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/records/picture_place.h"
#include "game/data/records/stat_values.h"
#include "game/data/row_table.h"

namespace tavrel {

struct LearnsetMove {
    int level = 0, move = 0;
    bool operator==(const LearnsetMove&) const = default;
};

struct Evolution {
    int method = 0, parameter = 0, condition = 0, target = 0;
    bool operator==(const Evolution&) const = default;
};

struct DexEntry {
    std::string category;
    int height = 0, weight = 0;
    std::vector<std::string> pages;
};

/// What the cartridge or a mod knows of a species.
struct Species {
    static constexpr int GENDERLESS = 255;

    int number = 0; ///< 0: there is no such species
    int index = 0;  ///< the cartridge's own number of it, in the first and third generation
    std::string name;

    StatValues stats; ///< the first generation has one special stat, which stands in both places
    std::array<int, 2> types{};
    int catch_rate = 0, base_exp = 0, growth_rate = 0;
    std::array<int, 2> held_items{}; ///< of wild ones: common, rare
    int gender_ratio = GENDERLESS;
    int hatch_cycles = 0;
    std::array<int, 2> egg_groups{15, 15};

    std::vector<int> starting_moves;    ///< first generation
    std::vector<LearnsetMove> learnset; ///< as stored: one species' list does not ascend
    std::vector<int> egg_moves;
    std::uint64_t tmhm = 0; ///< see learns_machine()
    std::vector<Evolution> evolutions;

    std::optional<DexEntry> dex;

    // Its pictures.
    struct Sides {
        int front = 0, back = 0;
        int of(bool is_back) const { return is_back ? back : front; }
    };
    Size front_tiles;                     ///< columns and rows
    int front_bytes = 0;                  ///< first generation: compressed
    int icon = 0;                         ///< a menu icon that a mod chose
    Sides own_pic_tiles;                  ///< side of the pictures that a mod brings
    Sides pic_frames, pic_default_frames; ///< third generation

    // Third generation.
    StatValues effort;
    std::array<int, 2> abilities{};
    int friendship = 0, safari_flee_rate = 0;
    int regional_number = 0;
    int body_color = 0;
    bool no_flip = false; ///< its picture is never mirrored
    PicturePlace front_place, back_place;

    /// Whether a TM or HM, counted from 1, can be taught.
    bool learns_machine(int machine) const {
        return machine >= 1 && machine <= 64 && (tmhm >> (machine - 1) & 1) != 0;
    }
};

/// The creatures. Species count from 1; those that mods define from 256.
class CreatureData : GameTopic {
public:
    explicit CreatureData(const GameData& data);

    const Species& species(int number) const { return species_[number]; }
    SharedRecord species_record(int number) const; ///< as mods and files see it

    int species_count() const; ///< without those of mods
    std::vector<int> mod_species_numbers() const;

    /// Up to four moves that a creature caught at this level knows.
    std::vector<int> moves_at_level(int number, int level) const;

    /// What reaching this level teaches; at most one move in the first generation.
    std::vector<int> moves_learned_at(int number, int level) const;

    /// How an event changes the happiness of a creature that is wary, friendly or devoted. Kinds
    /// count from 1.
    std::vector<int> happiness_changes(int kind) const;

    /// Species in the creature index's two other orders; empty without a whole order.
    const std::vector<int>& dex_order_new() const;
    const std::vector<int>& dex_order_alpha() const;

    /// The colours of its pictures: four, or sixteen in the third generation. Never empty, except
    /// for a form that the third generation does not have.
    const Palette& palette(int number, bool shiny = false, int form = 0) const;

    /// The species with this internal index, or 0.
    int gen1_dex_of_index(int index) const;

    /// How long the handheld takes to unpack the front picture; 0 beyond the first generation.
    int gen1_pic_load_frames(int number) const;

private:
    struct Colors {
        bool stored = false;
        std::vector<Palette> forms; ///< one, except in the third generation
    };

    Colors colors_of_record(const Record& species, int number, bool shiny) const;

    RowTable<Species> species_;
    RowTable<Colors> colors_, shiny_colors_;
    mutable std::optional<std::vector<int>> order_new_, order_alpha_;
};

} // namespace tavrel
