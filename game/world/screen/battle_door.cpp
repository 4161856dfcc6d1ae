/*
 * Settles battles without showing them: a wild creature is noted and goes away, and a battle that
 * a script asked for is reported as won.
 */
#include "game/world/screen/battle_door.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/world/overworld/dispatch.h"
#include "game/world/rules/encounter_request.h"
#include "game/world/screen/script_results.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/battle_request.h"
#include "game/world/script/script_result.h"

namespace tavrel {

bool meet_wild(WorldStage& stage, const EncounterRequest& encounter) {
    stage.note("No battle screen: " + stage.data.creatures().species(encounter.species).name +
               " (" + std::to_string(encounter.level) + ") goes away");
    return false;
}

void start_script_battle(WorldStage& stage, const BattleSetup&) {
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    stage.note("No battle screen: the battle counts as won");
    // Completing the pending request with its usual answer lets the waiting script go on, and what
    // follows from it is shown at once.
    show_script_results(stage,
                        complete_runtime_request(stage.world, form_of(*request).usual(*request)));
}

} // namespace tavrel
