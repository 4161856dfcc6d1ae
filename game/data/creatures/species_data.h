#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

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

/// The creatures. Species count from 1; those that mods define from 256.
class SpeciesData : GameTopic {
public:
    int species_count() const; ///< without those of mods
    std::vector<int> mod_species_numbers() const;

    SharedRecord species(int number) const;

    std::vector<LearnsetMove> learnset(int number) const;
    std::vector<Evolution> evolutions(int number) const;
    std::vector<int> egg_moves(int number) const;
    std::vector<int> starting_moves(int number) const; ///< first generation

    /// Up to four moves that a creature caught at this level knows.
    std::vector<int> moves_at_level(int number, int level) const;

    /// What reaching this level teaches; at most one move in the first generation.
    std::vector<int> moves_learned_at(int number, int level) const;

    std::optional<DexEntry> dex_entry(int number) const;

    /// Species in the creature index's two other orders; empty without a whole order.
    const std::vector<int>& dex_order_new() const;
    const std::vector<int>& dex_order_alpha() const;

    /// The colours of its pictures: four, or sixteen in the third generation. Never empty, except
    /// for a form that the third generation does not have.
    Palette palette(int number, bool shiny = false, int form = 0) const;

    /// The species with this internal index, or 0.
    int gen1_dex_of_index(int index) const;

    /// How long the handheld takes to unpack the front picture; 0 beyond the first generation.
    int gen1_pic_load_frames(int number) const;

protected:
    explicit SpeciesData(const GameData& data) : GameTopic(data) {}
    ~SpeciesData() = default;

private:
    mutable std::optional<std::vector<int>> order_new_, order_alpha_;
};

} // namespace tavrel
