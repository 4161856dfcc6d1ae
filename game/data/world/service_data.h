#pragma once

#include <optional>
#include <string_view>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/place_table.h"
#include "game/rom/rom_file.h"

namespace tavrel {

struct SpawnPoint {
    int map_group = 0, map_number = 0, x = 0, y = 0;
    bool operator==(const SpawnPoint&) const = default;
};

struct Flypoint {
    int landmark = 0, spawn = 0;
    bool operator==(const Flypoint&) const = default;
};

struct WorldServiceCounts {
    int menus = 0, marts = 0, phone_contacts = 0, music = 0, sfx = 0, cries = 0;
    bool operator==(const WorldServiceCounts&) const = default;
};

/// The second generation's menus, marts, fruit trees, places to arrive at, and its phone. Numbers
/// count from 0 unless said otherwise.
class ServiceData : GameTopic {
public:
    explicit ServiceData(const GameData& data);

    int world_menu_count() const;
    const Record& world_menu(int bank, int address) const;

    int world_mart_count() const;
    const Record& world_mart(int index) const; ///< the default mart beyond the list
    const List& world_mart_special(std::string_view variant) const; ///< its items

    int world_fruit_tree_item(int tree) const; ///< trees count from 1

    int spawn_point_count() const;
    std::optional<SpawnPoint> spawn_point(int index) const;
    int flypoint_count() const;
    std::optional<Flypoint> flypoint(int index) const;

    int world_phone_contact_count() const;
    const Record& world_phone_contact(int index) const;
    const Record& world_special_phone_call(int index) const;
    const Record& world_phone_metadata() const;

    /// What is heard when somebody just talks ("just_talk") or, for any other kind, cannot be
    /// reached.
    std::optional<BankedAddress> world_phone_script(std::string_view kind) const;

    /// Trades with people.
    int world_trade_count() const;
    const Record& world_trade(int index) const;

    WorldServiceCounts world_service_counts() const;

private:
    PlaceTable menus_;
};

} // namespace tavrel
