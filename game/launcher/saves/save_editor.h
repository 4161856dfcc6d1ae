#pragma once

#include <memory>

#include "game/core/result.h"
#include "game/data/records/coin_case.h"
#include "game/growth/battle_mon.h"
#include "game/save/save_store.h"

namespace tavrel {

/// Where a creature lies in a save.
struct MonPlace {
    static constexpr int PARTY = -1;

    int box = PARTY;
    int slot = -1;
    bool operator==(const MonPlace&) const = default;
};

/// Changes a save outside of play: a copy of it, which reaches the disk with commit() only.
///
/// Each operation changes the copy, or refuses with a short sentence and changes nothing. Numbers
/// beyond a range are brought into it. Slots and boxes count from 0.
class Gen2SaveEditor {
public:
    static constexpr int NO_MOVE = 0, MAX_HAPPINESS = 255, MAX_MONEY = WorldValues::MAX_BALANCE;

    Gen2SaveEditor(const Gen2SaveData& save, std::shared_ptr<const GameData> data);

    const Gen2SaveData& save() const { return save_; }
    const GameData& data() const { return *data_; }
    bool dirty() const { return dirty_; }

    Result validate() const;
    Result commit(Gen2SaveStore& store);

    /// Whether the game has such a box, or at least somebody lies in it.
    bool has_box(int box) const;

    /// Null where none lies.
    const Gen2SaveMon* mon(MonPlace place) const;
    Gender gender_of(const Gen2SaveMon& mon) const;
    bool has_world() const { return save_.world.has_value(); }

    // The player.

    Result set_player_name(std::string_view name);
    Result set_label(std::string_view label);

    // Creatures.

    struct Added : Result {
        MonPlace place;
    };
    /// Into the party, or into a box.
    Added add(int box, int species, int level);
    Result remove(MonPlace place);
    Result move_party_member(int from, int to);

    Result set_species(MonPlace place, int species);
    Result set_level(MonPlace place, int level);
    Result set_move(MonPlace place, int slot, int move); ///< NO_MOVE: the later ones move up
    Result set_pp(MonPlace place, int slot, int pp);
    Result set_hp(MonPlace place, int hp);
    Result set_status(MonPlace place, int status);
    Result set_dvs(MonPlace place, int attack, int defense, int speed, int special);
    Result set_gender(MonPlace place, Gender gender); ///< by the smallest change of its DVs
    Result set_stat_exp(MonPlace place, std::string_view stat, int value);
    Result set_held_item(MonPlace place, int item);
    Result set_nickname(MonPlace place, std::string_view nickname);
    Result set_happiness(MonPlace place, int happiness);
    Result set_is_egg(MonPlace place, bool egg);

    // The world.

    Result set_item_quantity(int item, int quantity);
    Result set_money(int account, int balance);
    Result set_coins(int balance);
    Result set_event_flag(int flag, bool on);
    Result set_engine_flag(int flag, bool on);
    Result set_seen_species(int species, bool seen);
    Result set_caught_species(int species);
    Result register_owned(); ///< every creature in party and boxes
    Result set_player_position(MapId map, Cell cell);
    Result set_clock(int day, int hour, int minute, std::int64_t now); ///< now: in Unix seconds

private:
    const Gen2Rules& rules() const;
    Result done();
    template <typename Change>
    Result change(MonPlace place, Change&& work);
    template <typename Change>
    Result change_world(Change&& work);
    void level_again(Gen2SaveMon& mon, int level) const;
    void reckon(Gen2SaveMon& mon, MonPlace place) const;

    Gen2SaveData save_;
    std::optional<Gen2WorldSnapshot> played_; ///< as the player left it
    std::shared_ptr<const GameData> data_;
    bool dirty_ = false;
};

} // namespace tavrel
