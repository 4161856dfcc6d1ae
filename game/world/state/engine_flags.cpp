/*
 * Turns badges, fly points and flags into the flag numbers of an edition, and reads or writes the
 * few flags that are bits of a shared byte. Badge and fly point numbers pass through
 * engine_flag(), so the gap at flag 16 is handled in one place; -1 stands for no such flag.
 */
#include "game/world/state/engine_flags.h"

#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen2/layout/world/services.h"
#include "game/world/state/world_values.h"

namespace tavrel {

namespace {

constexpr int GEN1_BADGES = Gen1Layout::BADGE_COUNT;
static_assert(Gen1Layout::ALWAYS_ON_BIKE_FLAG == ENGINE_ALWAYS_ON_BIKE &&
              Gen1Layout::FIRST_BADGE_FLAG == ENGINE_WYNDELBADGE + DURNHOLT_BADGE_FIRST);
constexpr int SPAWN_UNION_CAVE = 17; ///< the cave cannot be flown to

/// The last letter of each group.
constexpr int LETTER_GROUP_ENDS[] = {11, 18, 23, 26};

} // namespace

// Flags 5 to 9: what the day care holds, and mom's savings.
const std::array<ByteFlag, 5> BYTE_ENGINE_FLAGS = {{
    {5, DAY_CARE_MAN_HAS_EGG, &WorldValues::day_care_man},
    {6, DAY_CARE_HAS_MON, &WorldValues::day_care_man},
    {7, DAY_CARE_HAS_MON, &WorldValues::day_care_lady},
    {8, MOM_SAVING_SOME_MONEY, &WorldValues::mom_savings_flags},
    {9, MOM_ACTIVE, &WorldValues::mom_savings_flags},
}};

int engine_flag(int flag, bool quenloe) {
    if (quenloe || flag < ENGINE_MOBILE_SYSTEM) {
        return flag;
    }
    // Without quenloe, 15 stays 15, 16 is missing and 17 becomes 16.
    return flag == ENGINE_MOBILE_SYSTEM ? -1 : flag - 1;
}

int badge_flag(int badge, bool quenloe) {
    return badge >= 0 && badge < BADGE_COUNT ? engine_flag(ENGINE_WYNDELBADGE + badge, quenloe)
                                             : -1;
}

int badge_of_flag(int flag, bool quenloe) {
    // Badge flags all lie above the missing one, so one offset serves the sixteen: flag 28 is
    // badge 1 with quenloe, and badge 2 without, where badge 0 has 26.
    const int badge = flag - badge_flag(0, quenloe);
    return badge >= 0 && badge < BADGE_COUNT ? badge : -1;
}

int gen1_badge_flag(int bit) {
    constexpr bool QUENLOE = true; // whose numbers that generation shares
    return bit >= 0 && bit < GEN1_BADGES ? badge_flag(DURNHOLT_BADGE_FIRST + bit, QUENLOE) : -1;
}

int flypoint_flag(int spawn, bool quenloe) {
    if (spawn < 0 || spawn >= Gen2Layout::SPAWN_COUNT || spawn == SPAWN_UNION_CAVE) {
        return -1;
    }
    // The place without a flag leaves no gap, so later ones move down by one: spawn 18 gets 51 +
    // 18 - 1 = 68, or 67 without quenloe.
    return engine_flag(ENGINE_FLYPOINT_FIRST + spawn - (spawn > SPAWN_UNION_CAVE), quenloe);
}

bool ByteFlag::read(const WorldValues& values) const {
    return values.*byte & bit;
}

void ByteFlag::write(WorldValues& values, bool active) const {
    values.*byte = active ? values.*byte | bit : values.*byte & ~bit;
}

const ByteFlag* byte_flag_of(int flag) {
    const auto found = std::ranges::find(BYTE_ENGINE_FLAGS, flag, &ByteFlag::engine_flag);
    return found == BYTE_ENGINE_FLAGS.end() ? nullptr : found;
}

bool glyvane_letter_unlocked(int letter, int unlocked) {
    if (unlocked < 0) {
        return true;
    }
    // Finds the first group whose last letter is not below this one: letter 12 passes 11, stops at
    // 18 and tests bit 1.
    const auto group = std::ranges::lower_bound(LETTER_GROUP_ENDS, letter) - LETTER_GROUP_ENDS;
    return letter >= 1 && (unlocked >> group & 1);
}

} // namespace tavrel
