#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/game_topic.h"
#include "game/data/place_table.h"
#include "game/data/records/map_place.h"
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

/// A menu that scripts load.
struct ScriptMenu {
    int left = 0, top = 0, right = 0, bottom = 0; ///< tiles of its box
    int selected = 1;                             ///< at first, counted from 1
    std::optional<int> data_flags;                ///< of Gen2MenuBox
    std::optional<int> rows, columns, spacing;    ///< only where options stand in columns
    std::vector<std::string> options;
    std::string decode_error; ///< why the cartridge's data are no menu
};

struct MartItem {
    int item = 0;
    std::optional<int> price; ///< without one the item's own
    bool operator==(const MartItem&) const = default;
};

struct PhoneContact {
    int trainer_class = 0; ///< 0: not a trainer, but `label`
    int trainer_number = 0;
    std::string label;
    MapId map;           ///< where the contact lives
    int callee_time = 0; ///< when it answers, a bit for each time of day
    std::optional<BankedAddress> callee_script;
    int caller_time = 0; ///< when it calls
    std::optional<BankedAddress> caller_script;
};

struct SpecialPhoneCall {
    enum class Condition { UNKNOWN, OUTSIDE, ANYWHERE }; ///< where the player must be
    Condition condition = Condition::UNKNOWN;
    int contact = 0;
    std::optional<BankedAddress> script;
};

struct PhoneInfo {
    std::optional<BankedAddress> just_talk_script; ///< for whoever stands beside the player
    std::optional<BankedAddress> out_of_area_script;
    std::string hang_up_click, hang_up_ellipse;
};

/// A trade with somebody in the game.
struct NpcTrade {
    int dialog = 0; ///< which set of texts
    int requested_species = 0, offered_species = 0;
    std::string nickname;
    int dvs = -1; ///< -1: drawn when the trade happens, also the trainer id
    int item = 0;
    int ot_id = -1;
    std::string ot_name;
    int gender = 0; ///< of the creature asked for: 0 either, 1 male, 2 female
};

/// The cartridge's menus, marts, fruit trees, places to arrive at, phone and trades. Only trades
/// exist in the first generation too. Numbers count from 0 unless said otherwise; pointers are null
/// for what does not exist.
class FacilityData : GameTopic {
public:
    explicit FacilityData(const GameData& data);

    std::optional<ScriptMenu> script_menu(int bank, int address) const;

    int mart_count() const;

    /// What a mart sells; a number beyond the list gives the default mart.
    std::vector<MartItem> mart(int number) const;
    std::vector<MartItem> special_mart(std::string_view variant) const;

    int fruit_tree_item(int tree) const; ///< trees count from 1

    int spawn_point_count() const;
    std::optional<SpawnPoint> spawn_point(int index) const;
    int flypoint_count() const;
    std::optional<Flypoint> flypoint(int index) const;

    int phone_contact_count() const { return static_cast<int>(phone_contacts().size()); }
    const PhoneContact* phone_contact(int number) const;
    const SpecialPhoneCall* special_phone_call(int number) const;
    const PhoneInfo& phone() const;

    const NpcTrade* npc_trade(int number) const;

private:
    const std::vector<PhoneContact>& phone_contacts() const;

    PlaceTable menus_;
    mutable std::optional<std::vector<PhoneContact>> contacts_;
    mutable std::optional<std::vector<SpecialPhoneCall>> special_calls_;
    mutable std::optional<PhoneInfo> phone_;
    mutable std::optional<std::vector<NpcTrade>> trades_;
};

} // namespace tavrel
