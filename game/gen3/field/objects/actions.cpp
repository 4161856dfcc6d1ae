/*
 * Tells which motion lies behind an action's number and which number an action has, for three
 * groups that number them differently. Two constant lists give the rows with their numbers:
 * families, which stand for four rows by direction, and singles. On first use they are spread into
 * one table for each group, with rows by number and first numbers by Gen3Action. Both lookups read
 * these tables, which do not change afterwards; what a group lacks comes back as null or -1.
 */
#include "game/gen3/field/objects/actions.h"

#include <array>
#include <iterator>

#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

using Row = Gen3ActionRow;
using Motion = Row::Motion;
using Action = Gen3Action;

// The highest number in use is 169, the last of the family that starts at 166 in HAWE. add does
// not check the range, so a higher number needs a larger table.
constexpr int MOST_ACTIONS = 170, GROUPS = 3, NONE = -1;
// Takes REVEAL for the last Gen3Action; one placed after it would index past the end of numbers.
constexpr int ACTION_NAMES = static_cast<int>(Action::REVEAL) + 1;

/// The first sequences of wheelies and of a bike that spins.
constexpr int WHEEL_UP = 20, WHEEL_DOWN = 28, WHEELIE_STEPS = 36, SPIN_STEPS = 24;

/// Rows that the editions number one after another, with the first number in each group.
struct Numbers {
    // NONE where the group has no such row.
    int fp, thessol, hawe;
    constexpr int in(Gen3Group group) const {
        // Whatever is neither FP nor HAWE gets Thessol's number.
        return group == Gen3Group::FP ? fp : group == Gen3Group::HAWE ? hawe : thessol;
    }
};

/// Four rows, one for each direction.
struct Family {
    // The number for SOUTH; the other directions take the three after it.
    Numbers first;
    // A pattern: table_of fills in the direction and the family mark for each of the four.
    Row row;
    int name = NONE; ///< its Gen3Action
};

constexpr int name(Action action) {
    return static_cast<int>(action);
}

// What a parameter means depends on the motion: a pace for WALK, frames for IN_PLACE, a shape for
// JUMP, a first sequence for ANIM. Two names may share numbers: outside HAWE, CREEP and WALK_SLOW
// both start at 4 with equal rows, so it does not matter which is stored last. Rows that differ
// must not overlap in a group, because the later one would replace the earlier.
constexpr Family FAMILIES[] = {
    {{0, 0, 0}, {Motion::FACE}, name(Action::FACE)},
    {{NONE, NONE, 4}, {.motion = Motion::FACE, .fast = true}},

    {{4, 4, 8}, {Motion::WALK, NOWHERE, Row::SLOW}, name(Action::CREEP)},
    {{4, 4, NONE}, {Motion::WALK, NOWHERE, Row::SLOW}, name(Action::WALK_SLOW)},
    {{NONE, NONE, 12}, {Motion::WALK, NOWHERE, Row::HAWE_SLOW}, name(Action::WALK_SLOW)},
    {{8, 8, 16}, {Motion::WALK, NOWHERE, Row::NORMAL}, name(Action::WALK)},
    {{21, 21, 29}, {Motion::WALK, NOWHERE, Row::FAST}, name(Action::WALK_FAST)},
    {{41, 41, 49}, {Motion::WALK, NOWHERE, Row::CURRENT}, name(Action::RIDE_CURRENT)},
    {{45, 45, 53}, {Motion::WALK, NOWHERE, Row::FASTER}, name(Action::WALK_FASTER)},
    {{49, 49, 57}, {Motion::WALK, NOWHERE, Row::SLIDE}, name(Action::SLIDE)},
    {{53, 53, 61}, {Motion::WALK, NOWHERE, Row::RUN}, name(Action::RUN)},
    {{NONE, NONE, 65}, {Motion::WALK, NOWHERE, Row::RUN_SLOW}, name(Action::RUN_SLOW)},
    {{NONE, NONE, 155}, {Motion::WALK, NOWHERE, Row::SLOWEST}},
    {{NONE, NONE, 148},
     {.motion = Motion::WALK, .parameter = Row::FAST, .step_base = SPIN_STEPS},
     name(Action::SPIN)},
    {{NONE, NONE, 160}, {.motion = Motion::WALK, .parameter = Row::FAST, .glide = true}},

    {{25, 25, 33}, {Motion::IN_PLACE, NOWHERE, 32}, name(Action::STEP_SLOW)},
    {{29, 29, 37}, {Motion::IN_PLACE, NOWHERE, 16}, name(Action::STEP)},
    {{33, 33, 41}, {Motion::IN_PLACE, NOWHERE, 8}, name(Action::STEP_FAST)},
    {{37, 37, 45}, {Motion::IN_PLACE, NOWHERE, 4}, name(Action::STEP_FASTER)},

    {{12, 12, 20}, {Motion::JUMP, NOWHERE, Row::FAR}, name(Action::JUMP_FAR)},
    {{58, 58, 70}, {Motion::JUMP, NOWHERE, Row::SPECIAL}, name(Action::JUMP_ON)},
    {{58, 58, 166}, {Motion::JUMP, NOWHERE, Row::SPECIAL}, name(Action::JUMP_OFF)},
    {{66, 66, 78}, {Motion::JUMP, NOWHERE, Row::JUMP}, name(Action::JUMP)},
    {{70, 70, 82}, {Motion::JUMP, NOWHERE, Row::IN_PLACE}, name(Action::JUMP_IN_PLACE)},
    {{74, 74, 86}, {Motion::JUMP, NOWHERE, Row::TURN}, name(Action::JUMP_TURN_AWAY)},

    {{98, 100, 112},
     {.motion = Motion::FACE, .step_base = WHEELIE_STEPS},
     name(Action::WHEELIE_FACE)},
    {{102, 104, 116}, {Motion::ANIM, NOWHERE, WHEEL_UP}, name(Action::WHEELIE_RISE)},
    {{106, 108, 120}, {Motion::ANIM, NOWHERE, WHEEL_DOWN}, name(Action::WHEELIE_LOWER)},
    {{110, 112, 124},
     {Motion::JUMP, NOWHERE, Row::HOP_IN_PLACE},
     name(Action::WHEELIE_HOP_IN_PLACE)},
    {{114, 116, 128}, {Motion::JUMP, NOWHERE, Row::HOP}, name(Action::WHEELIE_HOP)},
    {{118, 120, 132}, {Motion::JUMP, NOWHERE, Row::TRICK_FAR}, name(Action::WHEELIE_HOP_FAR)},
    {{122, 124, 136},
     {.motion = Motion::IN_PLACE, .parameter = 8, .step_base = WHEELIE_STEPS},
     name(Action::WHEELIE_STEP)},
    {{126, 128, 140},
     {.motion = Motion::WALK, .parameter = Row::FAST, .anim = WHEEL_UP},
     name(Action::WHEELIE_RIDE_UP)},
    {{130, 132, 144},
     {.motion = Motion::WALK, .parameter = Row::FAST, .step_base = WHEELIE_STEPS},
     name(Action::WHEELIE_RIDE)},
    {{134, 136, NONE},
     {.motion = Motion::WALK, .parameter = Row::FAST, .anim = WHEEL_DOWN},
     name(Action::WHEELIE_RIDE_DOWN)},
};

// A row with one number in a group, its direction fixed or left open.
struct Single {
    Numbers number;
    Row row;
    int name = NONE;
};

// The value is what the object's flag becomes, except that clearing INANIMATE falls back to the
// object's graphics.
constexpr Row flag(Row::Flag flag, bool value) {
    return {.motion = Motion::SET_FLAG, .parameter = flag, .value = value};
}

// Rows that do not come in fours by direction. Diagonal walks stand here because a family covers
// just the four straight directions, and walks with an affine sequence because each has one fixed
// direction. A row without a name can be reached by its number alone.
constexpr Single SINGLES[] = {
    {{16, 16, 24}, {Motion::DELAY, NOWHERE, 1}, name(Action::WAIT_1)},
    {{17, 17, 25}, {Motion::DELAY, NOWHERE, 2}, name(Action::WAIT_2)},
    {{18, 18, 26}, {Motion::DELAY, NOWHERE, 4}, name(Action::WAIT_4)},
    {{19, 19, 27}, {Motion::DELAY, NOWHERE, 8}, name(Action::WAIT_8)},
    {{20, 20, 28}, {Motion::DELAY, NOWHERE, 16}, name(Action::WAIT_16)},

    {{64, 64, 76}, {Motion::LOCK}},
    {{65, 65, 77}, {Motion::UNLOCK}},
    {{62, 62, 74}, {Motion::CONTEXT_FACE, NOWHERE, Row::PLAYER}, name(Action::FACE_PLAYER)},
    {{63, 63, 75}, {Motion::CONTEXT_FACE, NOWHERE, Row::AWAY_PLAYER}},
    {{78, 78, 90}, {Motion::CONTEXT_FACE, NOWHERE, Row::ORIGINAL}},

    // The flag says that no landing effect is shown.
    {{80, 80, 92}, flag(Row::LANDING_EFFECT, false)},
    {{81, 81, 93}, flag(Row::LANDING_EFFECT, true)},
    {{82, 82, 94}, flag(Row::INANIMATE, true)},
    {{83, 83, 95}, flag(Row::INANIMATE, false)},
    {{84, 84, 96}, flag(Row::INVISIBLE, true)},
    {{85, 85, 97}, flag(Row::INVISIBLE, false)},
    {{92, 92, 106}, flag(Row::FIXED_PRIORITY, true)},
    {{93, 93, 107}, flag(Row::FIXED_PRIORITY, false)},
    {{NONE, 96, NONE}, flag(Row::HIDE_REFLECTION, true)},
    {{NONE, 97, NONE}, flag(Row::HIDE_REFLECTION, false)},

    {{86, 86, 98}, {Motion::EMOTE, NOWHERE, Gen3Effect::ICONS[0]}},
    {{87, 87, 99}, {Motion::EMOTE, NOWHERE, Gen3Effect::ICONS[1]}},
    {{88, 88, 100}, {Motion::EMOTE, NOWHERE, Gen3Effect::ICONS[2]}},
    {{NONE, NONE, 101}, {Motion::EMOTE, NOWHERE, Gen3Effect::ICONS[3]}},
    {{NONE, NONE, 102}, {Motion::EMOTE, NOWHERE, Gen3Effect::ICONS[4]}},

    {{89, 89, 103}, {Motion::REVEAL}, name(Action::REVEAL)},
    {{90, 90, 104}, {Motion::OBSTACLE}, name(Action::GIVE_WAY)},
    {{91, 91, 105}, {Motion::OBSTACLE}},
    {{94, 94, 108}, {Motion::AFFINE, NOWHERE, true}},
    {{95, 95, 109}, {Motion::AFFINE, NOWHERE, false}},

    {{57, 57, 69}, {Motion::ANIM, NOWHERE, Row::RUNNING_ANIM}, name(Action::RESTART_ANIM)},
    {{79, 79, 91}, {Motion::ANIM, SOUTH, WHEEL_UP}},
    {{96, 98, 110},
     {.motion = Motion::WALK, .direction = SOUTH, .parameter = Row::SLOW, .affine = 0}},
    {{97, 99, 111},
     {.motion = Motion::WALK, .direction = SOUTH, .parameter = Row::SLOW, .affine = 1}},
    {{NONE, 150, NONE},
     {.motion = Motion::WALK, .direction = WEST, .parameter = Row::FAST, .affine = 2}},
    {{NONE, 151, NONE},
     {.motion = Motion::WALK, .direction = EAST, .parameter = Row::FAST, .affine = 3}},

    {{NONE, 140, NONE}, {Motion::WALK, NORTH_WEST, Row::NORMAL}},
    {{NONE, 141, NONE}, {Motion::WALK, NORTH_EAST, Row::NORMAL}},
    {{NONE, 142, NONE}, {Motion::WALK, SOUTH_WEST, Row::NORMAL}},
    {{NONE, 143, NONE}, {Motion::WALK, SOUTH_EAST, Row::NORMAL}},
    {{NONE, 144, NONE}, {Motion::WALK, NORTH_WEST, Row::SLOW}},
    {{NONE, 145, NONE}, {Motion::WALK, NORTH_EAST, Row::SLOW}},
    {{NONE, 146, NONE}, {Motion::WALK, SOUTH_WEST, Row::SLOW}},
    {{NONE, 147, NONE}, {Motion::WALK, SOUTH_EAST, Row::SLOW}},

    {{NONE, 148, NONE}, {Motion::LOCK_ANIM, NOWHERE, true}},
    {{NONE, 149, NONE}, {Motion::LOCK_ANIM, NOWHERE, false}},
    {{NONE, 152, NONE}, {Motion::LEVITATE, NOWHERE, Row::LEVITATE_START}},
    {{NONE, 153, NONE}, {Motion::LEVITATE, NOWHERE, Row::LEVITATE_STOP}},
    {{NONE, 154, NONE}, {Motion::LEVITATE, NOWHERE, Row::LEVITATE_WAIT}},
    {{NONE, 155, NONE}, {Motion::FIGURE_8}},
    {{NONE, 156, 164}, {Motion::FLY, NOWHERE, Row::FLY_UP}},
    {{NONE, 157, 165}, {Motion::FLY, NOWHERE, Row::FLY_DOWN}},

    {{NONE, NONE, 152}, {.motion = Motion::START_ANIM, .parameter = WHEEL_UP, .mode = Row::PLAY}},
    {{NONE, NONE, 153}, {.motion = Motion::START_ANIM, .parameter = WHEEL_UP, .mode = Row::HOPS}},
    {{NONE, NONE, 154}, {.motion = Motion::START_ANIM, .parameter = WHEEL_UP, .mode = Row::SHAKE}},
    {{NONE, NONE, 159}, {.motion = Motion::START_ANIM, .parameter = WHEEL_DOWN, .mode = Row::PLAY}},
};

struct Table {
    struct Entry {
        // Stays false for numbers that no row claims, which tells them apart from a row full of
        // defaults.
        bool exists = false;
        Row row;
    };
    std::array<Entry, MOST_ACTIONS> rows;
    // The first number of each Gen3Action, NONE where the group lacks it.
    std::array<int, ACTION_NAMES> numbers;
};

Table table_of(Gen3Group group) {
    Table table;
    // Zero would not do as the mark for a missing action: it is the number of FACE to the south.
    table.numbers.fill(NONE);
    const auto add = [&](int number, const Row& row, int name) {
        table.rows[static_cast<std::size_t>(number)] = {true, row};
        // The first number stays, which for a family is that of SOUTH. Its other three rows carry
        // the same name and would otherwise overwrite it, and gen3_action would count from the
        // wrong place.
        if (name != NONE && table.numbers[static_cast<std::size_t>(name)] == NONE) {
            table.numbers[static_cast<std::size_t>(name)] = number;
        }
    };
    for (const Single& single : SINGLES) {
        if (single.number.in(group) != NONE) {
            add(single.number.in(group), single.row, single.name);
        }
    }
    for (const Family& family : FAMILIES) {
        // SOUTH has to come first, as its number is the one kept under the name. WALK in HAWE
        // starts at 16, so a direction three past SOUTH gets 19.
        for (const Gen3Direction direction : {SOUTH, NORTH, WEST, EAST}) {
            if (family.first.in(group) != NONE) {
                Row row = family.row;
                row.direction = direction;
                row.family = true;
                add(family.first.in(group) + direction - SOUTH, row, family.name);
            }
        }
    }
    return table;
}

const Table& table(Gen3Group group) {
    // Built once, on the first call, even if several threads arrive together. The order has to be
    // that of Gen3Group's values, since the group is the index below.
    static const std::array<Table, GROUPS> TABLES = {
        table_of(Gen3Group::FP), table_of(Gen3Group::HAWE), table_of(Gen3Group::THESSOL)};
    return TABLES[static_cast<std::size_t>(group)];
}

} // namespace

// Singles give their number whatever the direction. A family counts on from SOUTH: WALK in FP
// starts at 8, so a direction two past SOUTH gives 10. A direction that is not straight gives
// SOUTH's number.
int gen3_action(Gen3Group group, Gen3Action action, Gen3Direction direction) {
    const int first = table(group).numbers[static_cast<std::size_t>(action)];
    // If the group lacks the action, first is -1, the row is null, and -1 goes back to the caller.
    const Gen3ActionRow* const row = gen3_action_row(group, first);
    return row && row->family && is_straight(direction) ? first + direction - SOUTH : first;
}

// The pointer leads into a static table, so it stays valid after the call and must not be freed.
const Gen3ActionRow* gen3_action_row(Gen3Group group, int action) {
    // Takes in the -1 that gen3_action gives for a missing action, so its result can be passed on
    // unchecked.
    if (action < 0 || action >= MOST_ACTIONS) {
        return nullptr;
    }
    const Table::Entry& entry = table(group).rows[static_cast<std::size_t>(action)];
    // There are gaps inside the range too: 138, for instance, has no row in FP.
    return entry.exists ? &entry.row : nullptr;
}

} // namespace tavrel
