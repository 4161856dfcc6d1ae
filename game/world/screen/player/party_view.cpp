/*
 * Carries the player's identity and a summary of the party from the save into the overworld, which
 * keeps its own copy and so goes stale until refresh_party runs again.
 */
#include "game/world/screen/player/party_view.h"

#include "game/save/save_data.h"
#include "game/world/hosts/host_world.h"
#include "game/world/hosts/save_summary.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/screen/scripts/cable_club.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/party_summary.h"

namespace tavrel {

void refresh_party(WorldStage& stage) {
    Overworld& world = stage.world;
    const Gen2SaveData* save = stage.save();
    // Without a save, the party, id and name are cleared so that nothing of an earlier player
    // remains; -1 stands for no id.
    if (!save) {
        world.party.reset();
        set_player_id(world, -1);
        world.player.name.clear();
        return;
    }
    set_player_id(world, save->player_id);
    world.player.name = save->player_name;
    set_player_gender(world, save->gender == Gen2SaveData::GENDER_FEMALE);
    set_party_summary(world, summary_of(stage.data, *save));
    seek_link_partner(stage);
}

int species_of_member(const WorldStage& stage, int member) {
    // The range is tested before the cast, as a negative index would become a huge one.
    const auto& party = stage.world.party;
    return party && member >= 0 && member < party->count()
               ? party->members[static_cast<std::size_t>(member)].species
               : 0;
}

HostWorld host_of(WorldStage& stage) {
    // The api must be set, as it is dereferenced here; the save is passed on as a pointer, even
    // when there is none.
    return host_of(*stage.api, stage.save(), stage.game.store, stage.encounter_random);
}

} // namespace tavrel
