#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/data/game_topic.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

/// What stands in small lists of the cartridge: PCs, ratings, decorations, mom's purchases,
/// counters, mail, odd eggs and the words of the ruins. Everything counts from 0 unless said
/// otherwise.
class HouseholdData : GameTopic {
public:
    explicit HouseholdData(const GameData& data) : GameTopic(data) {}

    // PCs.

    std::string hollick_pc_text(std::string_view name) const;
    const List& hollick_ratings() const;
    std::string vellcenter_pc_row(std::string_view name, bool players = false) const;
    std::vector<std::vector<int>> vellcenter_pc_lists(bool players = false) const;
    std::string vellcenter_pc_text(std::string_view name) const;

    // The player's room and mom.

    int decoration_count() const;
    const Record& decoration(int decoration) const;
    int decoration_id_for_flag(int index) const;
    std::string decoration_name_part(int index) const;

    /// Set 0 is bought in order, the other by chance.
    int mom_item_count(int set) const;
    const Record& mom_item(int set, int index) const;
    const Record& mom_phone_script(bool doll) const;

    // Counters of the first generation.

    const List& prize_menus() const;
    const List& vending_rows() const;

    // Mail, eggs and ruins.

    std::vector<int> mail_items() const;
    const List& odd_eggs() const;
    std::optional<Gen2SaveMon> odd_egg_mon(int index) const;
    std::string glyvane_word(int form) const; ///< forms count from 1
    std::string glyvane_wall_word(int index) const;
};

} // namespace tavrel
