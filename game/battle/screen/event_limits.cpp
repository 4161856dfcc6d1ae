/*
 * Checks an event that may have been changed against the battle and the game's data, and puts what
 * doesn't fit back to the value of the told event. Nothing is clamped, and a bad number in one of
 * the two tables costs only its own field. Fields that depend on each other, such as hp and max_hp
 * or index and side, are judged together after the tables have been gone through.
 */
#include "game/battle/screen/event_limits.h"

#include <algorithm>

#include "game/battle/screen/battle_core.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/experience.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

using Event = BattleEvent;

constexpr int BYTE = 0xFF, WORD = 0xFFFF, MAX_HP = Gen2Stats::MAX_STAT_VALUE;
constexpr int MAX_POINTS = 0xFFFFFF; ///< of experience, as a save keeps it

/// Numbers that are shown, counted or waited for.
struct Range {
    int Event::*field;
    int low, high;
};
// Both bounds are allowed values, and a low bound of -1 lets -1 through where 0 would refuse it.
// The limit of by is twice that of a stage, room for a change from the lowest to the highest. A
// wait of 601 frames doesn't become 600 but goes back to the told one.
constexpr Range RANGES[] = {
    {&Event::amount, 0, MAX_POINTS},
    {&Event::level, 1, Gen2Experience::MAX_LEVEL},
    {&Event::by, 2 * Gen2Stats::MIN_STAGE, 2 * Gen2Stats::MAX_STAGE},
    {&Event::count, 0, BYTE},
    {&Event::effectiveness, 0, BYTE},
    {&Event::times, 0, BYTE},
    {&Event::turns, 0, BYTE},
    {&Event::magnitude, 0, BYTE},
    {&Event::substitute_hp, 0, MAX_HP},
    {&Event::to_amount, 0, MAX_HP},
    {&Event::screen, 0, BYTE},
    {&Event::hp, 0, MAX_HP},
    {&Event::max_hp, 1, MAX_HP},
    {&Event::glyvane_form, 0, Gen2Layout::GLYVANE_FORMS},
    {&Event::line, 0, 3},
    {&Event::zumbrel_clip, -1, BYTE},
    {&Event::battle_type, -1, BYTE},
    {&Event::attempts, -1, BYTE},
    {&Event::odds, -1, WORD},
    {&Event::range, -1, WORD},
    {&Event::roll, -1, WORD},
    {&Event::exp, 0, MAX_POINTS},
    {&Event::old_level, 1, Gen2Experience::MAX_LEVEL},
    {&Event::new_level, 1, Gen2Experience::MAX_LEVEL},
    {&Event::sfx, 0, WORD},
    {&Event::frames, 0, 600}, // ten seconds: no mod may stop the battle for good
    {&Event::amplitude, 0, 8},
    {&Event::param, 0, BYTE},
    {&Event::after_anim, 0, BYTE},
};

/// Numbers of rows that the cartridge or a mod has.
struct Known {
    int Event::*field;
    bool (*exists)(const GameData& data, int number);
};
// A move or a type exists if its row has a name; creatures and items are judged by the number in
// their row instead.
bool is_move(const GameData& data, int number) {
    return !data.moves().move(number).name.empty();
}
bool is_type(const GameData& data, int number) {
    return !data.types().type(number).name.empty();
}
constexpr Known KNOWN[] = {
    {&Event::species,
     [](const GameData& data, int number) { return data.creatures().species(number).number != 0; }},
    {&Event::move, is_move},
    {&Event::forgot, is_move},
    {&Event::learned, is_move},
    {&Event::item,
     [](const GameData& data, int number) { return data.items().item(number).number != 0; }},
    {&Event::type_number, is_type},
};

bool is_status(int status) {
    return status >= Gen2Status::NONE && status <= Gen2Status::ANY;
}

bool are_within(const auto& numbers, int low, int high) {
    return std::ranges::all_of(numbers,
                               [=](int number) { return number >= low && number <= high; });
}

bool is_possible(const GameData& data, const AnnotationState& state) {
    const auto are_stages = [](const StageValues& stages) {
        return are_within(stages.values, Gen2Stats::MIN_STAGE, Gen2Stats::MAX_STAGE);
    };
    return are_stages(state.player_stages) && are_stages(state.enemy_stages) &&
           is_type(data, state.enemy_types[0]) && is_type(data, state.enemy_types[1]);
}

bool fits_a_box(const std::string& name) {
    constexpr int LONGEST_NAME = 12;
    // The length is that of the encoded text and not of the string's bytes; 12 still fits, 13
    // doesn't.
    return name.find('\n') == std::string::npos && Gen2Text::encoded_length(name) <= LONGEST_NAME;
}

/// Whether the sides, the member and the move that an event names belong together. One that names
/// no member or move may do so with any side.
bool is_there(const BattleCore& core, const Event& event) {
    if (event.type == BattleEventType::ANIMATION) {
        // The index of an animation is a move or an entry of the animation data, not a party
        // member, so neither side nor slot is looked at. A negative address means that there is no
        // such entry.
        return is_move(core.data, event.index) ||
               core.data.animations().battle_anim_address(event.index) >= 0;
    }
    // The player is asked about the opponent's next one.
    const Side side = event.type == BattleEventType::SWITCH_OFFERED ? opponent_of(event.side)
                      : event.side == Side::NONE                    ? Side::PLAYER
                                                                    : event.side;
    const Party& party = core.battle.party(side);
    const bool member = party.has(event.index);
    // The index counts in the party of side, but the slot belongs to the mover, who may stand on
    // the other side when a target is named.
    const BattleMon& mover = event.target != Side::NONE ? core.battle.mon(event.target)
                             : member                   ? party[event.index]
                                                        : party.active_mon();
    return (member || event.index == -1) && (event.slot == -1 || mover.has_slot(event.slot));
}

} // namespace

void keep_within(const BattleCore& core, const Event& told, Event& event) {
    const auto put_back = [&](auto Event::*field, bool fits) {
        if (!fits) {
            event.*field = told.*field;
        }
    };
    for (const Range& range : RANGES) {
        const int number = event.*range.field;
        put_back(range.field, number >= range.low && number <= range.high);
    }
    for (const Known& known : KNOWN) {
        const int number = event.*known.field;
        // A number that was left alone passes even if no row has it, as in a field that this event
        // doesn't use.
        put_back(known.field, number == told.*known.field || known.exists(core.data, number));
    }
    put_back(&Event::status, is_status(event.status));
    put_back(&Event::statuses,
             !event.statuses || std::ranges::all_of(event.statuses->values, is_status));
    for (const auto stats : {&Event::old_stats, &Event::new_stats}) {
        put_back(stats, are_within((event.*stats).values, 0, MAX_HP));
    }
    const StatExp& gains = event.gains;
    put_back(&Event::gains, are_within(std::array{gains.hp, gains.attack, gains.defense,
                                                  gains.speed, gains.special},
                                       0, Gen2Stats::MAX_STAT_EXP));
    put_back(&Event::annotation_state,
             !event.annotation_state || is_possible(core.data, *event.annotation_state));
    put_back(&Event::name, event.name == told.name || fits_a_box(event.name));
    // The order matters. Told 20 of 30, a changed 50 of 30 is mended here by hp alone. A changed
    // 20 of 10 gets its hp of 20 back, is still too high, and so max_hp returns to 30 in the next
    // step.
    put_back(&Event::hp, event.hp <= event.max_hp);
    put_back(&Event::max_hp, event.hp <= event.max_hp);

    const bool same_place = event.index == told.index && event.slot == told.slot;
    // is_there accepts -1 as nobody, so a member or slot that was told and then blanked out has to
    // be caught here.
    const auto lost = [&](int Event::*field) { return event.*field == -1 && told.*field != -1; };
    if (!same_place && (lost(&Event::index) || lost(&Event::slot) || !is_there(core, event))) {
        event.index = told.index;
        event.slot = told.slot;
    }
    // If the event still doesn't fit, index and slot are the told ones by now, and the sides must
    // give way. Told of the player's member 3 and led to an enemy party with one member, it keeps
    // its index, fails here, and gets side and target back.
    if (!is_there(core, event)) { // with another side's members and moves
        event.side = told.side;
        event.target = told.target;
    }
}

} // namespace tavrel
