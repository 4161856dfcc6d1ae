#pragma once

namespace tavrel {

class GameData;

/// What pleases or hurts a creature, as the cartridges number it.
enum class HappinessChange {
    GAIN_LEVEL = 1,
    USED_ITEM,
    USED_X_ITEM,
    GYM_BATTLE,
    LEARN_MOVE,
    FAINTED,
    POISON_FAINT,
    BEATEN_BY_STRONG_FOE,
    OLDER_CUT_1,
    OLDER_CUT_2,
    OLDER_CUT_3,
    YOUNG_CUT_1,
    YOUNG_CUT_2,
    YOUNG_CUT_3,
    BITTER_POWDER,
    ENERGY_ROOT,
    REVIVAL_HERB,
    GROOMING,
    GAIN_LEVEL_AT_HOME,
};

/// Happiness after it, 0 to 255; as before where the cartridge knows no such change.
int change_happiness(const GameData& data, int happiness, HappinessChange change);

/// Growing a level where it was caught pleases a creature more, except in the first two editions of
/// the second generation. `here` is a landmark, or -1.
HappinessChange level_up_happiness(const GameData& data, int caught_location, int here);

} // namespace tavrel
