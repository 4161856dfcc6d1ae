/*
 * Brings the running game into its save, writes it to the store and tells whether anything would
 * be lost by leaving. take_world() first copies the live world into the save held in memory, and
 * the store then writes that. A stage may lack a save or a store, so most ways in check for both.
 * `begun_with` holds the game as play began and is what unsaved progress is measured against.
 * Restarting after a save is decided here as well.
 */
#include "game/world/screen/world_saving.h"

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "game/core/log.h"
#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/save/save_store.h"
#include "game/world/hosts/host_world.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/world_stage.h"
#include "services/game_runtime.h"

namespace tavrel {
namespace {

/// What a player would miss if it were gone: not what passes by itself.
struct Deeds {
    MapId map;
    Cell cell;
    std::vector<Gen2SaveMon> party;
    std::array<Gen2SaveBox, Gen2SaveData::BOX_COUNT> boxes;
    WorldValues values;
    // Compares all members, so a field added above also counts as something to lose.
    bool operator==(const Deeds&) const = default;
};

Deeds deeds_in(const Gen2SaveData& save) {
    // A save without a world is compared as if it had an empty snapshot.
    const Gen2WorldSnapshot world = save.world.value_or(Gen2WorldSnapshot());
    Deeds deeds{world.map_id, world.player_cell, save.party, save.boxes,
                world.world_state.values()};
    const WorldValues usual;
    // These change without the player's doing. Given the usual values on both sides, they can't
    // make two games differ.
    deeds.values.phone_receive_cycle = usual.phone_receive_cycle;
    deeds.values.phone_receive_minutes = usual.phone_receive_minutes;
    deeds.values.roaming_mons = usual.roaming_mons;
    deeds.values.battle_tower.on_save(); // as whatever is written
    return deeds;
}

constexpr OverlaySlot GAMES[] = {OverlaySlot::SLOT_MACHINE, OverlaySlot::CARD_FLIP,
                                 OverlaySlot::GLYVANE_PUZZLE, OverlaySlot::SURFING};

// Works on a copy and leaves the stage's save as it was. There must be a save.
Gen2SaveData save_of_now(WorldStage& stage) {
    Gen2SaveData save = *stage.save();
    take_world(save, host_of(stage).saved);
    return save;
}

// A failure is only logged, and play goes on.
void tell_unkept(const WorldStage& stage, const char* what, const Result& kept) {
    if (!kept) {
        stage.services.log.error("world",
                                 std::string("Could not save the ") + what + ": " + kept.message);
    }
}

} // namespace

Result save_world(WorldStage& stage) {
    Gen2SaveData* save = stage.save();
    if (!save) {
        return Result::failure("missing_save");
    }
    // Must come before take_world(), so that the copy contains its effect.
    stage.world.state->battle_tower().on_save();
    take_world(*save, host_of(stage).saved);
    save->world->gen1_aftermath.reset(); // it lives only while the game runs
    save->save_file_exists = true;
    // Without a store the save in memory is all there is, and that counts as success.
    return stage.game.store ? stage.game.store->save(*save, stage.data) : Result::success();
}

void remember_beginning(WorldStage& stage) {
    // Only the first call has an effect. Without a store nothing is remembered, so
    // play_is_unsaved() may use the store unchecked once `begun_with` is set.
    if (!stage.begun_with && stage.save() && stage.game.store) {
        stage.begun_with = std::make_shared<Gen2SaveData>(save_of_now(stage));
    }
}

bool play_is_unsaved(WorldStage& stage) {
    if (!stage.begun_with) {
        return false;
    }
    if (battle_under_way(stage) || std::ranges::any_of(GAMES, [&](OverlaySlot game) {
            return stage.overlays.is_open(game);
        })) {
        return true; // the world hears of what is won there only at the end
    }
    const Deeds now = deeds_in(save_of_now(stage));
    // The cheap comparison comes first. Who walked one cell and saved differs from the beginning
    // but equals the stored game, so nothing is unsaved. A stored game that can't be read counts
    // as unsaved.
    if (now == deeds_in(*stage.begun_with)) {
        return false;
    }
    const auto stored = stage.game.store->peek(stage.save()->slot, stage.data);
    return !stored || now != deeds_in(*stored.save);
}

void ask_to_save(WorldStage& stage, std::function<void(bool)> then) {
    constexpr int QUICK_SAVE_FRAMES = 30;
    // Shared by the writing and the closing of the menu, which happen at different times. It stays
    // false if the player closes the menu without saving.
    const auto saved = std::make_shared<bool>(false);
    const MenuWorld game = menu_world(stage);
    auto screen = std::make_unique<MenuScreen>(game);
    screen
        ->open<SaveQuestion>(
            Gen2SavePrompt::Kind::LINK, [](bool) {},
            [saved, write = game.write] {
                const Result written = write();
                *saved = written.ok;
                return written;
            })
        .linger(QUICK_SAVE_FRAMES);
    open_service(stage, std::move(screen), [saved, then = std::move(then)] { then(*saved); });
}

void ask_about_another_window(WorldStage& stage) {
    const bool busy =
        start_menu_blocked(stage) || input_locked(stage) || stage.world.step.in_progress();
    // The store is asked last, so that no question is taken from it while the player could not
    // answer.
    if (stage.game.store && !busy && stage.game.store->take_question()) {
        ask_to_save(stage, [](bool) {});
    }
}

void keep_party(WorldStage& stage, const char* what) {
    if (stage.save() && stage.game.store) {
        // The save in memory is brought up to date even if the store then fails to take it.
        take_world(*stage.save(), host_of(stage).saved);
        tell_unkept(stage, what, stage.game.store->update(*stage.save(), stage.data));
    }
}

void keep_party_with_script(WorldStage& stage, const char* what) {
    tell_unkept(stage, what, keep_party_and_world(host_of(stage)));
}

void change_written_game(WorldStage& stage, const char* what,
                         const std::function<bool(Gen2SaveData&)>& change) {
    Gen2SaveStore* store = stage.game.store;
    // Changes the game as it lies in the store, not the one being played. Nothing is written if it
    // can't be read or if `change` returns false.
    const auto written =
        store && stage.save() ? store->peek(stage.save()->slot, stage.data).save : nullptr;
    if (written && change(*written)) {
        tell_unkept(stage, what, store->save(*written, stage.data));
    }
}

void keep_what_scripts_did(WorldStage& stage) {
    // What is owed is taken only once the map has stopped changing; until then it stays with the
    // store.
    if (stage.game.store && !map_is_changing(stage) && stage.game.store->take_owed()) {
        keep_party(stage, "end of a script");
    }
}

void restart(WorldStage& stage, bool counted) {
    Gen2GameRuntime* session = stage.services.session;
    // Without a session there is nothing to restart, and a note says so instead.
    if (!session) {
        stage.note("The game would begin anew");
    } else if (counted) {
        session->soft_reset();
    } else {
        session->restart();
    }
}

void save_and_restart(WorldStage& stage) {
    // A game that is saved later goes on where the player stands then.
    const auto play_on = [&stage] {
        stage.world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_NONE;
    };
    const Result saved = save_world(stage);
    if (saved) {
        restart(stage, false);
    } else if (saved.reason == Gen2SaveStore::CHANGED_ELSEWHERE) {
        ask_to_save(stage,
                    [&stage, play_on](bool saved) { saved ? restart(stage, false) : play_on(); });
    } else {
        play_on();
        show_map_texts(stage, {"The game could not\nbe saved."});
    }
}

} // namespace tavrel
