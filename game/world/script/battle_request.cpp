/*
 * Puts a battle's setup and outcome into forms that other code can read: names, a number and a
 * record. The record holds what belongs to the kind of battle, and most optional values only when
 * they are set, so a reader must be ready for missing keys.
 */
#include "game/world/script/battle_request.h"

#include "game/core/fields.h"

namespace tavrel {

namespace {

// Both lists are indexed by the enum's value and must keep its order: TOWER is 3 and gives
// "battle_tower".
constexpr std::string_view OUTCOMES[] = {"", "won", "lost", "caught", "ran", "cancelled"};
constexpr std::string_view KINDS[] = {"", "wild", "trainer", "battle_tower"};

Record enemy_record(const Gen2SaveMon& mon) {
    return {{"species", mon.species},
            {"level", mon.level},
            {"item", mon.item},
            {"moves", field_value(std::vector<int>(mon.moves.begin(), mon.moves.end()))},
            {"dvs", mon.dvs},
            {"hp", mon.hp},
            {"nickname", mon.nickname}};
}

} // namespace

std::span<const std::string_view> enum_names(BattleOutcome) {
    return OUTCOMES;
}

int gen1_result_of(BattleOutcome outcome) {
    switch (outcome) {
        case BattleOutcome::LOST:
            return 1;
        case BattleOutcome::CAUGHT:
        case BattleOutcome::RAN:
            return 2;
        // Won, cancelled and no outcome at all share the 0.
        default:
            return 0;
    }
}

Record BattleSetup::to_record() const {
    Record record{{"kind", KINDS[static_cast<int>(kind)]}};
    if (kind == Kind::WILD) {
        record["mirelk"] = mirelk;
        record["level"] = level;
    }
    if (kind == Kind::TRAINER) {
        record["trainer_group"] = trainer_group;
        record["trainer_id"] = trainer_id;
        record["trainer_flag"] = trainer_flag;
        if (lone_attack > 0) {
            record["lone_attack"] = lone_attack;
        }
        if (rival_starter > 0) {
            record["rival_starter"] = rival_starter;
        }
    }
    if (!trainer_name.empty()) {
        record["trainer_name"] = trainer_name;
    }
    if (kind == Kind::TOWER) {
        // The tower uses the same field as a trainer battle, but under another key and without an
        // id.
        record["trainer_class"] = trainer_group;
        record["win_text"] = win_line;
        record["loss_text"] = loss_line;
        List& party = record["enemy_party"].emplace_array();
        for (const Gen2SaveMon& mon : enemy_party) {
            party.push_back(enemy_record(mon));
        }
    }
    // These are the keys of the tower's lines, so an address that is set replaces the line written
    // above.
    for (const auto& [key, text] : {std::pair{"win_text", win_text}, {"loss_text", loss_text}}) {
        if (text) {
            record[key] = Record{{"bank", text->bank}, {"address", text->address}};
        }
    }
    // Whether a loss is allowed follows from the type in set_type, so it is written only together
    // with it.
    if (battle_type) {
        record["battle_type"] = *battle_type;
        record["can_lose"] = can_lose;
    }
    if (gen1_type != 0) {
        record["gen1_battle_type"] = gen1_type;
    }
    if (tutorial) {
        record["tutorial"] = true;
    }
    return record;
}

} // namespace tavrel
