/*
 * Overwrites a game in place with the largest numbers its pages may have to show. The world state
 * comes first, through the inventory, the decorations, the caught species and the engine flags,
 * and this much is done even when the stage has no save. With a save, the party is filled up, then
 * each member is grown, and only then is the party copied into the boxes, so those three steps
 * must keep their order.
 */
#include "workbench/limits.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/growth/experience.h"
#include "game/save/save_data.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/world_stage.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/engine_flags.h"

namespace tavrel::workbench {

namespace {

constexpr const char* NICKNAME = "WILHELMINA";
constexpr int MOST = 999;

// The species stays as it was, and its growth rate decides how much experience belongs to the
// highest level. The level has to be set before the experience, which is worked out from it.
void grow(const GameData& data, Gen2SaveMon& mon, const std::string& trainer) {
    mon.nickname = NICKNAME;
    mon.original_trainer = trainer;
    mon.ot_id = 65535;
    mon.level = Gen2Experience::MAX_LEVEL;
    mon.exp = Gen2Experience::total_exp_at(data.creatures().species(mon.species).growth_rate,
                                           mon.level, {}, true);
    mon.caught_gender = 1;
    mon.hp = MOST;
    // Replaces whatever stats were there, or creates them if there were none, before all of them
    // are filled.
    mon.stats.emplace().values.fill(MOST);
}

} // namespace

void go_to_limits(WorldStage& stage, const std::string& name) {
    const GameData& data = stage.data;
    Overworld& world = stage.world;
    Gen2WorldState& state = *world.state;
    Gen2WorldInventory inventory(data, state);
    for (int item = 1; item <= data.items().item_count(); ++item) {
        inventory.set_item_quantity(item, 99);
    }
    // Item numbers from 1 up to the capacity give the PC as many different entries as it has
    // places.
    state.change([](WorldValues& values) {
        for (int item = 1; item <= WorldValues::PC_ITEM_CAPACITY; ++item) {
            values.pc_items.set(item, 99);
        }
        return true;
    });
    for (int thing = 0; thing < data.household().decoration_count(); ++thing) {
        Gen2WorldDecoration::set_owned(data, state, thing, true);
    }
    inventory.set_money(WorldValues::YOUR_MONEY, Gen2WorldInventory::MAX_MONEY);
    inventory.set_money(WorldValues::MOMS_MONEY, Gen2WorldInventory::MAX_MONEY);
    inventory.set_coins(9999);
    for (int species = 1; species <= data.creatures().species_count(); ++species) {
        set_species_caught(state, species);
    }
    for (const int flag :
         {ENGINE_VELLDEX, ENGINE_VELLGEAR, ENGINE_PHONE_CARD, ENGINE_MAP_CARD, ENGINE_RADIO_CARD}) {
        state.set_engine_flag(flag);
    }
    for (int badge = 0; badge < BADGE_COUNT; ++badge) {
        state.set_engine_flag(badge_flag(badge, world.quenloe));
    }
    Gen2SaveData* save = stage.save();
    if (!save) {
        return;
    }
    save->player_name = name;
    save->player_id = 65535;
    save->game_time.hours = PlayTimeEnd::of(data).hours;
    save->game_time.minutes = 59;
    // Copies of the first member fill the free places behind those already there. An empty party
    // has nobody to copy and stays empty, which the first condition sees to before front() is
    // called.
    while (!save->party.empty() && save->party.size() < Gen2SaveData::MAX_PARTY) {
        save->party.push_back(save->party.front());
    }
    for (Gen2SaveMon& mon : save->party) {
        grow(data, mon, save->player_name);
    }
    for (Gen2SaveBox& box : save->boxes) {
        box.mons = save->party;
    }
    refresh_party(stage);
}

} // namespace tavrel::workbench
