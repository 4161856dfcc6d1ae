#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/core/sound/sound.h"
#include "game/data/game_topic.h"
#include "game/data/records/picture_place.h"
#include "game/data/row_table.h"

namespace tavrel {

struct TrainerMon {
    int level = 0, species = 0, item = 0;
    int iv = 0;             ///< third generation
    std::vector<int> moves; ///< empty: those of its level
    bool operator==(const TrainerMon&) const = default;
};

/// First generation: a move that a party's creature is given after the party has been made.
struct SpecialMove {
    static constexpr int ALWAYS = -1;
    struct ByStarter {
        int species = 0; ///< of the rival's starter, by the cartridge's own number; 0: any other
        int move = 0;
        bool operator==(const ByStarter&) const = default;
    };

    int member = 0, slot = 0; ///< both from 1
    int move = 0;
    int lone = ALWAYS;                 ///< only when the battle's lone-attack number is this one
    std::vector<ByStarter> by_starter; ///< if any, these decide the move
    bool operator==(const SpecialMove&) const = default;
};

struct TrainerParty {
    std::string name; ///< empty in the first generation
    int type = 0;     ///< bit 0: with moves, bit 1: with items
    std::vector<TrainerMon> party;
    std::vector<SpecialMove> special_moves;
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
    std::array<int, 4> items{};
    int ai_flags = 0, base_money = 0;
    bool double_battle = false;
};

/// A class of trainers with all its parties; in the third generation a single trainer with one.
struct TrainerClass {
    static constexpr int PERFECT_DVS = 0xFFFF;

    int number = 0; ///< 0: there is no such class
    std::string name;
    std::vector<TrainerParty> parties;
    TrainerAttributes attributes;
    int dvs = PERFECT_DVS;    ///< the first two generations
    int encounter_music = -1; ///< 0 and less: none
    Palette palette{WHITE, WHITE, BLACK, BLACK};
    int own_pic_tiles = 0; ///< side of the picture that a mod brings

    // Third generation.
    int class_number = 0;
    std::string class_name;
    bool female = false;
    int picture = -1;
    int pic_size = 0; ///< bytes that the cartridge sets aside for it
    PicturePlace pic_place;
};

/// Trainers. A number is a trainer class, counted from 1, whose trainers count from 0; in the third
/// generation it is a single trainer.
class TrainerData : GameTopic {
public:
    explicit TrainerData(const GameData& data);

    const TrainerClass& trainer_class(int number) const { return classes_[number]; }
    SharedRecord trainer_record(int number) const; ///< as mods and files see it
    int trainer_count() const;                     ///< without those of mods

    /// Null for a trainer that does not exist.
    const TrainerParty* trainer_party(int number, int index = 0) const;

    /// The music that announces the trainer.
    Sound trainer_encounter_music(int number) const;

    // The battle tower of the third second-generation edition.

    bool has_battle_tower() const;
    const Record& battle_tower() const;

    /// A creature as the cartridge writes it, by its level group.
    ByteView battle_tower_mon(int group, int index) const;

private:
    RowTable<TrainerClass> classes_;
};

} // namespace tavrel
