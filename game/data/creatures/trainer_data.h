#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

struct TrainerMon {
    int level = 0, species = 0, item = 0;
    int iv = 0; ///< third generation
    std::vector<int> moves;
    bool operator==(const TrainerMon&) const = default;
};

struct TrainerParty {
    std::string name; ///< empty in the first generation
    int type = 0;     ///< bit 0: with moves, bit 1: with items
    std::vector<TrainerMon> party;
    List special_moves; ///< first generation, as stored
    SharedRecord row;   ///< third generation: all that is known of the trainer
};

struct TrainerAttributes {
    // Second generation.
    int item1 = 0, item2 = 0, ai_move_weights = 0, ai_item_switch = 0;
    int base_reward = 0; ///< first generation too

    // First generation.
    std::vector<int> ai_layers;
    int ai_count = 0;
    std::string ai_routine;

    // Third generation.
    std::vector<int> items;
    int ai_flags = 0, base_money = 0;
    bool double_battle = false;
};

/// Trainers. A number is a trainer class, counted from 1, whose trainers count from 0; in the third
/// generation it is a single trainer.
class TrainerData : GameTopic {
public:
    int trainer_count() const; ///< without those of mods
    SharedRecord trainer(int number) const;
    std::string trainer_name(int number) const;
    Palette trainer_palette(int number) const;

    int trainer_party_count(int number) const;

    /// Nothing for a trainer that does not exist.
    std::optional<TrainerParty> trainer_party(int number, int index = 0) const;
    std::optional<TrainerAttributes> trainer_attributes(int number) const;
    int trainer_dvs(int number) const;

    /// The sound record of the music that announces the trainer.
    Record trainer_encounter_music(int number) const;

    // The battle tower of the third second-generation edition.

    bool has_battle_tower() const;
    const Record& battle_tower() const;

    /// A creature as the cartridge writes it, by its level group.
    ByteView battle_tower_mon(int group, int index) const;

protected:
    explicit TrainerData(const GameData& data) : GameTopic(data) {}
    ~TrainerData() = default;
};

} // namespace tavrel
