/*
 * Tests a save against the cartridge data and reports the first problem as a Result. The helpers
 * answer with a text, and an empty text means that nothing is wrong. problem_of() runs them from
 * the outside in: header, world if there is one, then party and boxes. Within a helper, cheap
 * range tests mostly stand before lookups and calculations that use the tested value, so moving a
 * test can change more than the message. Texts about a single mon lack their subject, which
 * problem_of_storage() puts in front.
 */
#include "game/save/save_validator.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/records/coin_case.h"
#include "game/data/world/map_data.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/save/mod_content.h"
#include "game/save/save_data.h"
#include "game/save/save_slots.h"

namespace tavrel {

namespace {

constexpr int MAX_MONEY = WorldValues::MAX_BALANCE;
constexpr int MAX_WORD = 0xFFFF;

// Both ends belong to the range, so a limit that is a count must be passed as count minus one.
constexpr bool is_within(int value, int low, int high) {
    return value >= low && value <= high;
}

// Each of these answers what is wrong, or nothing. Rules stand in the order in which they are
// reported.

std::string problem_of_header(const Gen2SaveData& save, const GameData& data) {
    if (save.format_version != Gen2SaveData::FORMAT_VERSION) {
        return format_text("unsupported save format %d", save.format_version);
    }
    if (save.game_id != data.id()) {
        return "the save belongs to " + save.game_id + ", not " + data.id();
    }
    if (save.rom_sha1 != data.sha1()) {
        return "the save belongs to a different cartridge revision";
    }
    if (!is_within(save.slot, 0, SaveSlots::COUNT - 1)) {
        return format_text("save slot %d is out of range", save.slot);
    }
    if (save.player_name.empty()) {
        return "the player name is empty";
    }
    // The name is measured in its encoded length, not in the characters of the string; the label
    // below is counted in characters.
    if (Gen2Text::encoded_length(save.player_name) > Gen2SaveData::MAX_PLAYER_NAME) {
        return "the player name is too long";
    }
    if (character_count(save.label) > Gen2SaveData::MAX_LABEL) {
        return "the slot name is too long";
    }
    // Only the upper limit is tested, so an empty party passes.
    if (save.party.size() > Gen2SaveData::MAX_PARTY) {
        return "the party cannot contain more than six Mirelk";
    }
    // The boxes are not counted here. The flag has to carry that finding already when the save
    // arrives.
    if (!save.boxes_shape_valid) {
        return format_text("the save does not contain exactly %d PC boxes",
                           Gen2SaveData::BOX_COUNT);
    }
    return {};
}

std::string problem_of_state(const Gen2WorldState& state, const GameData& data) {
    const WorldValues& values = state.values();
    // Looking at the first flag is enough only while the container keeps them in ascending order:
    // then no later flag can be lower.
    if (!values.engine_flags.empty() && *values.engine_flags.begin() < 0) {
        return "the saved world engine flag is invalid";
    }
    for (const auto& [item, quantity] : values.items) {
        // An unknown item is recognised by a record whose number is 0. Species and moves are
        // tested the same way further down.
        if (data.items().item(item).number == 0) {
            return format_text("the saved world contains unknown item %d", item);
        }
    }
    for (const auto& [account, balance] : values.money) {
        if (!is_within(balance, 0, MAX_MONEY)) {
            return "the saved world money balance is invalid";
        }
    }
    return values.coins > MAX_COINS ? "the saved world coin balance is invalid" : "";
}

std::string problem_of_world(const Gen2WorldSnapshot& world, const GameData& data) {
    const auto [group, number] = world.map_id;
    if (world.format_version != Gen2WorldSnapshot::FORMAT_VERSION) {
        return format_text("unsupported world snapshot format %d", world.format_version);
    }
    // The map has to be found before the cell is tested, because its size gives the limits.
    const Gen2WorldMap* map = data.maps().world_map(group, number);
    if (!map) {
        return format_text("the saved world map %d/%d is not in the cartridge cache", group,
                           number);
    }
    // Cells count from 0: a map with a collision width of 20 takes x from 0 to 19, and one with a
    // width of 0 takes none.
    if (!is_within(world.player_cell.x, 0, map->collision_width - 1) ||
        !is_within(world.player_cell.y, 0, map->collision_height - 1)) {
        return format_text("the saved player cell is outside map %d/%d", group, number);
    }
    // Relies on FACING_DOWN being the lowest and FACING_RIGHT the highest of the facing values.
    if (!is_within(world.player_facing, FACING_DOWN, FACING_RIGHT)) {
        return "the saved player facing is invalid";
    }
    if (!world.movement_mode_valid) {
        return "the saved movement mode is invalid";
    }
    if (!is_within(world.world_day, 0, 6) || !is_within(world.world_hour, 0, 23) ||
        !is_within(world.world_minute, 0, 59)) {
        return "the saved world clock is invalid";
    }
    return problem_of_state(world.world_state, data);
}

std::string problem_of_growth(const Gen2SaveMon& mon, const Species& species) {
    if (!is_within(mon.level, 1, Gen2Experience::MAX_LEVEL)) {
        return format_text("has invalid level %d", mon.level);
    }
    if (!is_within(mon.exp, 0, Gen2Experience::MAX_EXP)) {
        return "has invalid experience";
    }
    // Level and experience are each in range by now, but must also fit together. The growth rate
    // of the species decides that, so the same pair can be right for one species and wrong for
    // another.
    if (!Gen2Experience::fits_level(species.growth_rate, mon.level, mon.exp)) {
        return "level and experience disagree";
    }
    if (!is_within(mon.dvs, 0, MAX_WORD)) {
        return "has invalid DVs";
    }
    const auto& trained = mon.stat_exp;
    // The keys appear in the message, and their order decides which fault is named if there are
    // several.
    const std::pair<const char*, int> stat_exp[] = {{"hp", trained.hp},
                                                    {"attack", trained.attack},
                                                    {"defense", trained.defense},
                                                    {"speed", trained.speed},
                                                    {"special", trained.special}};
    for (const auto& [key, value] : stat_exp) {
        if (!is_within(value, 0, MAX_WORD)) {
            return format_text("has invalid %s stat experience", key);
        }
    }
    return {};
}

std::string problem_of_stats(const Gen2SaveMon& mon) {
    // A mon without a stat block is valid; only a block that exists has to be complete.
    if (!mon.stats) {
        return {};
    }
    // All values are searched for the gap marker before any range is tested, so a gap in a later
    // stat is reported ahead of a bad number in an earlier one.
    if (std::ranges::find(mon.stats->values, MISSING_STAT) != mon.stats->values.end()) {
        return "has an incomplete stat block";
    }
    for (const Stat stat : ALL_STATS) {
        if (!is_within((*mon.stats)[stat], 0, MAX_WORD)) {
            return "has invalid stored " + std::string(stat_key(stat));
        }
    }
    return {};
}

// Moves must fill the slots from the front. With the moves 33, 0, 45, 0 the second slot sets
// `ended` and the third is refused; 33, 45, 0, 0 passes, and so do four empty slots.
std::string problem_of_moves(const Gen2SaveMon& mon, const GameData& data) {
    bool ended = false;
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const int move = mon.moves[slot], pp = mon.pp[slot], pp_ups = mon.pp_ups[slot];
        // Tested for empty slots too, and before the number goes into move_max_pp() below.
        if (!is_within(pp_ups, 0, MoveData::MAX_PP_UPS)) {
            return format_text("has invalid PP Ups in slot %d", slot + 1);
        }
        if (move == 0) {
            if (pp != 0 || pp_ups != 0) {
                return "has PP for an empty move";
            }
            ended = true;
            continue;
        }
        if (ended) {
            return "has a move after an empty slot";
        }
        if (data.moves().move(move).number == 0) {
            return format_text("has unknown move %d", move);
        }
        // The limit grows with the PP Ups of this slot, so it is worked out per slot and not per
        // move. The move is known to exist here.
        if (!is_within(pp, 0, data.moves().move_max_pp(move, pp_ups))) {
            return format_text("has invalid PP for move %d", move);
        }
    }
    return {};
}

std::string problem_of_mon(const Gen2SaveMon& mon, const GameData& data) {
    if (mon.is_missing()) {
        return "is missing";
    }
    const Species& species = data.creatures().species(mon.species);
    // Species 0 is refused by itself, whatever record the table gives for it.
    if (mon.species == 0 || species.number == 0) {
        return format_text("has unknown species %d", mon.species);
    }
    if (std::string problem = problem_of_growth(mon, species); !problem.empty()) {
        return problem;
    }
    if (std::string problem = problem_of_stats(mon); !problem.empty()) {
        return problem;
    }
    // Stands after growth and stats because the maximum is worked out from this mon, whose level
    // and stored stats should have passed first. 0 HP is valid.
    if (!is_within(mon.hp, 0, max_hp(mon, data))) {
        return "has invalid HP";
    }
    if (!Gen2SaveValidator::is_valid_status(mon.status)) {
        return "has invalid status";
    }
    if (std::string problem = problem_of_moves(mon, data); !problem.empty()) {
        return problem;
    }
    if (!is_within(mon.catch_rate, 0, 255)) {
        return "has an invalid catch rate";
    }
    if (mon.item < 0) {
        return "has an invalid item";
    }
    // 0 stands for no item and needs no lookup. Negative numbers were turned away above and never
    // reach the table.
    if (mon.item != 0 && data.items().item(mon.item).number == 0) {
        return format_text("has unknown item %d", mon.item);
    }
    return {};
}

std::string problem_of_storage(const Gen2SaveData& save, const GameData& data) {
    // Places are counted from 1 for the message, as in "party member 2 has invalid HP".
    for (int place = 1; const Gen2SaveMon& mon : save.party) {
        if (const std::string problem = problem_of_mon(mon, data); !problem.empty()) {
            return format_text("party member %d ", place) + problem;
        }
        ++place;
    }
    for (int number = 1; const Gen2SaveBox& box : save.boxes) {
        if (!box.shape_valid || box.occupied_count() > Gen2SaveBox::CAPACITY) {
            return format_text("PC box %d has an invalid slot shape", number);
        }
        for (int slot = 1; const Gen2SaveMon& mon : box.mons) {
            if (const std::string problem = problem_of_mon(mon, data); !problem.empty()) {
                return format_text("PC box %d slot %d ", number, slot) + problem;
            }
            ++slot;
        }
        ++number;
    }
    return {};
}

std::string problem_of(const Gen2SaveData* save, const GameData* data) {
    // Both pointers are tested here, so everything below can work with references.
    if (!save) {
        return "the save is missing";
    }
    if (!data) {
        return "the selected cartridge cache is missing";
    }
    if (std::string problem = problem_of_header(*save, *data); !problem.empty()) {
        return problem;
    }
    // A save without a world is valid and goes straight on to its party and boxes.
    if (save->world) {
        if (std::string problem = problem_of_world(*save->world, *data); !problem.empty()) {
            return problem;
        }
    }
    return problem_of_storage(*save, *data);
}

} // namespace

Result Gen2SaveValidator::validate(const Gen2SaveData* save, const GameData* data) {
    std::string problem = problem_of(save, data);
    return problem.empty() ? Result::success() : Result::refusal(std::move(problem));
}

// Whatever settling changes in `save` stays changed even if the validation then refuses it. A
// caller who needs the old record must pass a copy.
Result Gen2SaveValidator::settle_and_validate(Gen2SaveData& save, const GameData& data) {
    ModContent::settle(save, data);
    return validate(save, data);
}

bool Gen2SaveValidator::is_valid_status(int status) {
    // A bit outside the known ones makes the status invalid, which also refuses negative numbers
    // as long as the sign bit is not among them.
    if ((status & ~Gen2Status::ANY) != 0) {
        return false;
    }
    const int ailments = status & ~Gen2Status::SLEEP_MASK;
    // Taking away 1 and masking clears the lowest set bit, so the result is 0 for no bit or a
    // single one. Bits 8 and 16 together give 24 & 23 = 16 and are refused; 8 alone gives 8 & 7 =
    // 0. Sleep allows no other bit beside it.
    return Gen2Status::is_asleep(status) ? ailments == 0 : (ailments & (ailments - 1)) == 0;
}

} // namespace tavrel
