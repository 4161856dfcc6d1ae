/*
 * Builds saves that have not been played: a full new game, a small one for development, and the
 * world for a save that has only a player and party. create_new_game() and begin_story() take the
 * world from the same snapshot, but only begin_story() sets its day and time from the clock.
 */
#include "game/save/new_game.h"

#include <algorithm>

#include "game/core/clock.h"
#include "game/core/mod_hooks.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_slots.h"
#include "game/world/state/world_spawn.h"

namespace tavrel {

namespace {

constexpr int DEVELOPMENT_PLAYER_ID = 6699, DEVELOPMENT_LEVEL = 5;
constexpr std::array GEN1_PARTY = {1, 2}, GEN2_PARTY = {155, 156};

constexpr bool is_slot(int slot) {
    return slot >= 0 && slot < SaveSlots::COUNT;
}

} // namespace

std::optional<Gen2SaveData> create_new_game(const GameData& data, int slot,
                                            const std::string& player_name, Random& random,
                                            std::vector<Gen2SaveData::RunMod> mods) {
    // The length is counted as the game's text encodes it, which can differ from the bytes of the
    // string.
    if (!is_slot(slot) || player_name.empty() ||
        Gen2Text::encoded_length(player_name) > Gen2SaveData::MAX_PLAYER_NAME) {
        return std::nullopt;
    }
    Gen2SaveData save;
    save.game_id = data.id();
    save.rom_sha1 = data.sha1();
    save.slot = slot;
    save.player_name = player_name;
    // Drawn before the seed: the same random sequence gives the same game only while this order
    // stands.
    save.player_id = random.between(0, Word::HIGH);
    // Draws again on 0, so that a finished save never has that seed.
    while (save.run_seed == 0) {
        save.run_seed = random.draw();
    }
    save.run_mods = std::move(mods);
    save.save_file_exists = false;
    save.world = Gen2WorldSpawn::new_game_snapshot(data);
    if (save.world) {
        save.world->random_seed = save.run_seed;
    }
    return save;
}

void begin_story(Gen2SaveData& save, const GameData& data, const Clock& clock) {
    // A world that exists is never replaced, so calling this for a game under way changes nothing.
    if (save.world) {
        return;
    }
    save.world = Gen2WorldSpawn::new_game_snapshot(data);
    if (save.world) {
        const LocalTime now = clock.local_time();
        save.world->world_day = save.world->world_cur_day = now.weekday;
        save.world->world_hour = now.hour;
        save.world->world_minute = now.minute;
        // Only hour and minute are set above, so the stamp goes back to the start of the minute:
        // at 10:15:42 it lies 42 seconds before now.
        save.world->world_clock_stamp = static_cast<double>(clock.unix_seconds() - now.second);
        save.note_all_owned();
    }
}

std::vector<Gen2SaveData::RunMod> mods_in_use(const ModHooks& mods) {
    std::vector<Gen2SaveData::RunMod> used;
    for (const ModStatus& mod : mods.manifests()) {
        if (mod.enabled) {
            used.push_back({mod.id, mod.version});
        }
    }
    // Sorted so that the same mods give the same list, whatever order the manifests come in.
    std::ranges::sort(used, {}, &Gen2SaveData::RunMod::id);
    return used;
}

std::optional<Gen2SaveData> create_development_save(const GameData& data, int slot,
                                                    const Gen2Rules& rules) {
    if (!is_slot(slot)) {
        return std::nullopt;
    }
    Gen2SaveData save;
    save.game_id = data.id();
    save.rom_sha1 = data.sha1();
    save.slot = slot;
    save.player_name = "PLAYER";
    save.player_id = DEVELOPMENT_PLAYER_ID;
    // Both parties need the same length, since the choice between them requires a single array
    // type.
    for (const int species : data.generation() == RomRegistry::GEN1 ? GEN1_PARTY : GEN2_PARTY) {
        const auto moves = data.creatures().moves_at_level(species, DEVELOPMENT_LEVEL);
        const auto mon = BattleMon::create(data, rules, species, DEVELOPMENT_LEVEL, moves);
        if (!mon) {
            return std::nullopt;
        }
        save.party.push_back(SaveBattleAdapter::from_battle_mon(*mon));
    }
    return save;
}

void repair_gen1_starter(Gen2SaveData& save, const GameData& data) {
    if (!save.world) {
        return;
    }
    Gen2WorldState& state = save.world->world_state;
    // 0 means not known yet; a number that is already there is not overwritten.
    if (state.values().starter_species == 0) {
        state.set(&WorldValues::starter_species,
                  data.creatures().gen1_dex_of_index(state.values().gen1_starters.player));
    }
}

} // namespace tavrel
