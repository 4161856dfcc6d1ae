/*
 * Turns requests for a battle into one common record and rolls what a wild creature still needs.
 * The two wish_of overloads copy a world or script request into a BattleWish, while mod_wild
 * builds one from a mod's answer and checks it. wild_dvs and wild_held_item then read the wish and
 * draw from the Random they are handed. The order and number of those draws decide what later
 * draws give, so tests that draw must not be reordered.
 */
#include "game/world/hosts/battle_wish.h"

#include "game/battle/rules/battle_music.h"
#include "game/core/mod_hooks.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/experience.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_validator.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/rules/encounters/encounter_request.h"
#include "game/world/rules/encounters/fish_record.h"
#include "game/world/script/battle_request.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

/// Long fish are rare, and short ones too, except at the lake.
bool fish_is_accepted(const BattleWish& wish, int dvs, Random& random) {
    constexpr int HUGE_FEET = 6, HUGE_INCHES = 80, LARGE_INCHES = 64, FLOOR_FEET = 4;
    constexpr int HUGE_SKIP = 12, LARGE_SKIP = 50, FLOOR_SKIP = 100; // of 256
    constexpr int LAKE_GROUP = 9, LAKE_MAP = 6;                      // either will do

    const FlundrelLength length = flundrel_length(dvs, wish.player_id);
    // The byte is drawn just for fish of exactly six feet. It lets 12 in 256 of them, about 5%,
    // past both length tests below.
    if (length.feet == HUGE_FEET && random.byte() >= HUGE_SKIP) {
        if (length.inches >= HUGE_INCHES) {
            return false;
        }
        // The byte comes before the length test, so a shorter fish uses it up too. Swapping the
        // operands would shift the draws that follow.
        if (random.byte() >= LARGE_SKIP && length.inches >= LARGE_INCHES) {
            return false;
        }
    }
    // Returns before the last draw, so short fish are not thinned out here and one byte fewer is
    // used.
    if (wish.map.group == LAKE_GROUP || wish.map.number == LAKE_MAP) {
        return true;
    }
    // The byte is drawn whatever the length. A fish under four feet passes in 100 of 256 cases,
    // about 39%.
    return random.byte() < FLOOR_SKIP || length.feet >= FLOOR_FEET;
}

// Draws values until accept takes one. `last` keeps the latest try, so if draw_until ends without
// an accepted value the caller still gets a rolled one.
int roll_dvs(const BattleWish& wish, Random& random) {
    int last = 0;
    const auto roll = [&] {
        const int high = random.byte();
        // The high byte is drawn in a statement of its own, since C++ does not fix which operand
        // of | is evaluated first. 0x12 and then 0x34 give 0x1234.
        return last = high << 8 | random.byte();
    };
    const auto accept = [&](int dvs) {
        if (wish.species == Gen2Layout::GLYVANE_SPECIES && wish.unlocked_glyvanes != 0 &&
            !glyvane_letter_unlocked(Gen2Stats::glyvane_letter(dvs), wish.unlocked_glyvanes)) {
            return false;
        }
        return wish.species != SPECIES_FLUNDREL || fish_is_accepted(wish, dvs, random);
    };
    return draw_until(roll, accept).value_or(last);
}

} // namespace

BattleWish wish_of(const EncounterRequest& encounter) {
    BattleWish wish;
    wish.battle_type = encounter.battle_type.value_or(BattleType::NORMAL);
    wish.species = encounter.species;
    wish.level = encounter.level;
    wish.dvs = encounter.dvs;
    wish.hp = encounter.hp;
    wish.status = encounter.status;
    wish.asleep = encounter.asleep;
    wish.method = name_of(encounter.method);
    wish.map = encounter.map;
    // A negative id becomes 0 before the fish length is worked out from it.
    wish.player_id = std::max(encounter.player_id, 0);
    wish.mod_tag = encounter.mod_tag;
    return wish;
}

// Given DVs, HP and status stay empty here, so wild_dvs rolls for a creature that a script asks
// for.
BattleWish wish_of(const BattleSetup& asked) {
    BattleWish wish;
    wish.battle_type = asked.battle_type.value_or(BattleType::NORMAL);
    wish.gen1_type = asked.gen1_type;
    wish.tutorial = asked.tutorial;
    wish.species = asked.mirelk;
    wish.level = asked.level;
    wish.trainer_class = asked.trainer_group;
    wish.trainer_index = asked.trainer_id;
    wish.trainer_moves = {asked.lone_attack, asked.rival_starter};
    wish.enemy_party = asked.enemy_party;
    // Whatever is neither TRAINER nor TOWER becomes WILD; LINK does not come from here.
    wish.kind = asked.kind == BattleSetup::Kind::TRAINER ? BattleWish::Kind::TRAINER
                : asked.kind == BattleSetup::Kind::TOWER ? BattleWish::Kind::BATTLE_TOWER
                                                         : BattleWish::Kind::WILD;
    return wish;
}

// Given DVs win over a forced shiny, and neither draws from the generator.
int wild_dvs(const BattleWish& wish, Random& random, ModHooks* mods) {
    if (wish.dvs) {
        return *wish.dvs;
    }
    if (wish.battle_type == BattleType::FORCESHINY) {
        return Gen2Stats::SHINY_DVS;
    }
    int rolls = 1;
    if (mods) {
        // The cap works from above only. A count of 0 or less still gives one roll, since the
        // first one stands before the loop.
        rolls =
            std::min(mods->of<OverworldMods>().shiny_roll_count({{"species", wish.species},
                                                                 {"level", wish.level},
                                                                 {"method", wish.method},
                                                                 {"map_group", wish.map.group},
                                                                 {"map_number", wish.map.number}}),
                     OverworldMods::MAX_SHINY_ROLLS);
    }
    int dvs = roll_dvs(wish, random);
    // Stops at the first shiny value. With rolls at 3 there are at most two more tries, each under
    // the same letter and length rules.
    for (int roll = 1; roll < rolls && !Gen2Stats::is_shiny(dvs); ++roll) {
        dvs = roll_dvs(wish, random);
    }
    return dvs;
}

int wild_held_item(const GameData& data, const BattleWish& wish, Random& random) {
    constexpr int NOTHING = 192, RARE = 20; // of 256
    const auto& [common, rare] = data.creatures().species(wish.species).held_items;
    if (wish.battle_type == BattleType::FORCEITEM) {
        return common;
    }
    // Three in four hold nothing. Of the remaining 64 in 256, 20 in 256 get the rare item: about
    // 2% of all, against 23% for the common one.
    if (random.byte() < NOTHING) {
        return 0;
    }
    return random.byte() < RARE ? rare : common;
}

ModWild mod_wild(const GameData& data, const Record& answer) {
    const auto given = [&](std::string_view key) -> std::optional<int> {
        // A missing key stays empty instead of becoming 0, so it skips the range checks below and
        // can be rolled later.
        return answer.contains(key) ? std::optional(small_int_of(answer, key)) : std::nullopt;
    };
    ModWild wild;
    BattleWish& wish = wild.wish;
    wish.species = small_int_of(answer, "species");
    wish.level = small_int_of(answer, "level");
    wish.dvs = given("dvs");
    wish.hp = given("hp");
    wish.status = given("status");

    // A refusal starts from a fresh ModWild, so none of the rejected values reach the caller.
    const auto refuse = [&](const char* reason) { return ModWild{Result::failure(reason)}; };
    if (data.creatures().species(wish.species).number == 0) {
        return refuse("unknown_wild_species");
    }
    if (wish.level < 1 || wish.level > Gen2Experience::MAX_LEVEL) {
        return refuse("invalid_wild_level");
    }
    // DVs are packed into 16 bits, the same range that the two bytes in roll_dvs cover.
    if (wish.dvs && (*wish.dvs < 0 || *wish.dvs > 0xFFFF)) {
        return refuse("invalid_wild_dvs");
    }
    if (wish.hp && *wish.hp < 1) {
        return refuse("invalid_wild_hp");
    }
    if (wish.status && !Gen2SaveValidator::is_valid_status(*wish.status)) {
        return refuse("invalid_wild_status");
    }
    return wild;
}

int battle_music(const BattleWish& wish, int landmark, int time_of_day, const GameData& data) {
    // Tower and link battles count as no trainer here: their class and number go on as 0.
    const bool trainer = wish.kind == BattleWish::Kind::TRAINER;
    return battle_music(data, {.battle_type = wish.battle_type,
                               .trainer_class = trainer ? wish.trainer_class : 0,
                               .trainer_number = trainer ? wish.trainer_index : 0,
                               .landmark = landmark,
                               .time_of_day = time_of_day});
}

} // namespace tavrel
