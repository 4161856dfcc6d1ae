/*
 * Writes down how a creature was caught, for the one edition that keeps such a record, and finds
 * the letter of a creature of the letter species from its DVs.
 */
#include "game/world/rules/creatures/caught_data.h"

#include "game/data/game_data.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/stats.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

void set_caught_data(const GameData& data, Gen2SaveMon& mon, const CaughtData& caught) {
    if (data.id() != RomRegistry::QUENLOE) {
        return;
    }
    // One byte holds both. A high level spills over into the time.
    const int byte = (caught.time_of_day + 1) % 4 << 6 | (caught.level & 0xFF);
    // Level 70 by day gives 128 | 70 = 198, which reads back as level 6 and time 3. An unknown
    // time, -1, is stored as 0.
    mon.caught_level = byte & 0x3F;
    mon.caught_time = byte >> 6;
    mon.caught_gender = caught.player_female;
    mon.caught_location = std::clamp(caught.landmark, 0, 127);
}

int glyvane_form(int species, int dvs) {
    return species == Gen2Layout::GLYVANE_SPECIES ? Gen2Stats::glyvane_letter(dvs) : 0;
}

} // namespace tavrel
