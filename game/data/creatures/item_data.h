#pragma once

#include <string>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/row_table.h"

namespace tavrel {

/// What the cartridge or a mod knows of an item.
struct Item {
    static constexpr int HEALS_ALL = 999;

    int number = 0; ///< 0: there is no such item
    std::string name, description;
    int price = 0;
    int effect = 0;
    int parameter = -1; ///< -1 for none
    int permissions = 0;
    int pocket = 0;
    int field_menu = 0, battle_menu = 0; ///< how it is used
    int heal_amount = 0;                 ///< from HEALS_ALL on, all HP
    int status_mask = 0;                 ///< what it cures

    // For mods' items.
    int evolution_method = 0, evolution_parameter = 0; ///< 0: no evolution but the cartridge's
    int field_move = 0;

    // Third generation.
    int hold_effect = 0, hold_effect_parameter = 0;
    int importance = 0, registrability = 0, type = 0, battle_usage = 0, secondary_id = 0;
    bool unused = false; ///< a row that the cartridge never fills in
};

/// The items, counted from 1; those that mods define from 256.
class ItemData : GameTopic {
public:
    explicit ItemData(const GameData& data);

    const Item& item(int number) const { return items_[number]; }
    SharedRecord item_record(int number) const; ///< as mods and files see it
    int item_count() const;                     ///< without those of mods

    /// While the quest of the first two second-generation editions runs, its ball is a key item.
    /// The world that is played says so.
    void set_bc_ball_event(bool running) const;

private:
    mutable bool bc_ball_event_ = false;
    RowTable<Item> items_;
};

} // namespace tavrel
