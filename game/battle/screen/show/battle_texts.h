#pragma once

#include <string>
#include <vector>

#include "game/battle/rules/battle_event.h"
#include "game/battle/screen/battle_words.h"
#include "game/import/text/text_filling.h"

namespace tavrel {

class GameData;

/// Who is who in a battle's lines.
struct BattleNames {
    std::string enemy_mon; ///< its nickname or species; "GHOST" while nobody knows better
    std::string player_mon;
    std::string enemy_trainer; ///< "Enemy" in the wild
    std::string player;

    /// How lines call a battler: the enemy's is "Enemy" and its name.
    std::string battler(Side side) const {
        return side == Side::ENEMY ? "Enemy " + enemy_mon : player_mon;
    }
};

/// What lines need to know of the battle besides the event.
struct BattleTextContext {
    BattleNames names;
    bool trainer_battle = false, link_battle = false;
    Side winner = Side::NONE;     ///< once it is over
    bool faints_for_good = false; ///< in the one-catch-per-area challenge
    std::string defeated_text;    ///< first generation: that the trainer is beaten
};

/// Every line that a battle says. The second generation's are the cartridge's own texts with names
/// and numbers filled in; the first generation's are worded here as its cartridges do.
class Gen2BattleTexts {
public:
    explicit Gen2BattleTexts(const GameData& data);

    /// What an event says; most say something, the others are empty.
    std::string line(const BattleEvent& event, const BattleTextContext& context) const;

    /// Whether the line goes on by itself, without a button.
    static bool runs_on(const BattleEvent& event);

    /// A text of the cartridge by its label; empty if it has none.
    std::string cartridge_text(std::string_view label, const BattleEvent& event,
                               const BattleNames& names,
                               const std::vector<Filling>& values = {}) const;

    /// What a first-generation cartridge says of bags, flutes and safaris; empty if it says
    /// nothing.
    std::string special_text(std::string_view run, std::string_view key,
                             const BattleNames& names) const;

    std::string species_name(int species) const;
    std::string move_name(int move) const;
    std::string item_name(int item) const;

    /// A text of the cartridge by its label, or `words` where texts have none.
    std::string labelled(std::string_view label, std::string_view words, const BattleEvent& event,
                         const BattleNames& names, const std::vector<Filling>& values = {}) const;

    // Lines that are no event's own.

    std::string used_item(const std::string& player, int item) const;

    /// Said before the line of a flight that an item made possible.
    std::string fled_with_item(const BattleEvent& event, const BattleNames& names) const;

    std::string wild_announcement(const BattleNames& names, int battle_type, bool ghost) const;
    std::string challenge(const BattleNames& names) const;
    std::string sent_out(const BattleNames& names, std::string_view mon) const;
    std::string send_out(int line, std::string_view mon) const;

private:
    std::string own_line(const BattleEvent& event, const BattleTextContext& context) const;
    std::string stat_line(const BattleEvent& event, const BattleNames& names) const;
    std::string cannot_move(const BattleEvent& event, const BattleNames& names) const;
    std::string status_line(const BattleEvent& event, const BattleNames& names) const;
    std::string who(const BattleEvent& event) const; ///< the event's own name, or the species'
    std::vector<Filling> values_of(const BattleEvent& event, std::string_view codes,
                                   const BattleNames& names) const;

    const GameData& data_;
    const BattleWords& words_;
};

} // namespace tavrel
