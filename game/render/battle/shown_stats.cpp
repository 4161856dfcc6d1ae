/*
 * Chooses the labelled stats a screen prints by the generation of the loaded data. Both tables are
 * static constants, so the returned span outlives the call and needs no copy.
 */
#include "game/render/battle/shown_stats.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

std::span<const ShownStat> shown_stats(const GameData& data) {
    // The one SPECIAL row reads SP_ATTACK; SP_DEFENSE has no row here.
    static constexpr ShownStat FIRST_GENERATION[] = {{"ATTACK", Stat::ATTACK},
                                                     {"DEFENSE", Stat::DEFENSE},
                                                     {"SPEED", Stat::SPEED},
                                                     {"SPECIAL", Stat::SP_ATTACK}};
    static constexpr ShownStat SECOND_GENERATION[] = {{"ATTACK", Stat::ATTACK},
                                                      {"DEFENSE", Stat::DEFENSE},
                                                      {"SPCL.ATK", Stat::SP_ATTACK},
                                                      {"SPCL.DEF", Stat::SP_DEFENSE},
                                                      {"SPEED", Stat::SPEED}};
    // The tables hold 4 and 5 rows, so their types differ and the first arm must become a span by
    // hand.
    return data.generation() == RomRegistry::GEN1 ? std::span<const ShownStat>(FIRST_GENERATION)
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
