/*
 * Leads a cast from the first text to a fight or a refusal. The rules keep the state, and each
 * text that is read away calls pull_line, which moves them on by one step and shows what came of
 * it.
 */
#include "game/world/screen/map/fishing_line.h"

#include "game/world/overworld/encounters/encounter_state.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

bool cast_line(WorldStage& stage, EncounterMethod rod, bool forced) {
    if (const Result cast = fishing_request(stage.world, rod, stage.encounter_random, forced);
        !cast) {
        stage.note("Fishing failed: " + cast.reason);
        return false;
    }
    stage.redraw = true;
    show_map_texts(stage, {"…"}, [&stage] { pull_line(stage); }); // its arrow asks for the press
    return true;
}

// A bite brings it here twice: the first call shows the text, and reading that makes the second,
// which may start the battle.
void pull_line(WorldStage& stage) {
    using Step = Gen2WorldFishing::Step;
    const Gen2WorldFishing::Outcome outcome = stage.world.encounters.fishing->advance();
    stage.redraw = true;
    switch (outcome.step) {
        case Step::BITE:
            // Read away, the text pulls the line in.
            show_map_texts(stage, {"Oh!\nA bite!"}, [&stage] { pull_line(stage); });
            return;
        case Step::BATTLE:
            // An encounter has to come with this step; it is read without a test.
            meet_wild(stage, *outcome.encounter);
            return;
        case Step::NO_BITE:
            show_map_texts(stage, {"Not even a nibble!"});
            return;
        case Step::NO_FISH:
            show_map_texts(stage, {"Looks like there's\nnothing here…"});
            return;
        case Step::NOT_STARTED:
            return;
    }
}

} // namespace tavrel
