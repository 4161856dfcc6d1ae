/*
 * Carries out in the overworld what a script has asked for, event by event in their order, and
 * collects the events that answer. apply_script_events gives each event to Effects, where the
 * overload of on() for its type does the work; types without one fall to the empty template.
 * Changes to objects mostly just note that a reload is due, which finish() then does once for the
 * whole batch. The armed warp check lives in world.scripts, so it can be set by one event and used
 * up by a later one or by take_warp_check.
 */
#include "game/world/overworld/events/script_effects.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/events/command_queues.h"
#include "game/world/overworld/events/event_selection.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/maps/warps.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_loading.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/overworld/people/trainer_approach.h"
#include "game/world/rules/field/collision.h"
#include "game/world/script/script_event.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// One event after the other, each by its type.
class Effects {
public:
    explicit Effects(Overworld& world) : world_(world) {}

    void apply(const ScriptEvent& event) {
        // Set before the event is handled: handlers compare it with the current map, which an
        // earlier warp in the same batch may have changed.
        map_ = event.map;
        event.what.visit([this](const auto& what) { on(what); });
    }

    /// What was produced. Objects that were changed show it now.
    std::vector<ScriptEvent> finish() {
        // The reload comes last, when all events have had their say. The replies are moved out, so
        // finish is called once.
        show_changes();
        return std::move(replies_);
    }

private:
    // The map

    void on(const events::MapBlockChanged& change) {
        // An event meant for a map that has been left must not write into the blocks of the new
        // one.
        if (map_ != world_.map->id()) {
            return fail_map("invalid_map");
        }
        // The event counts in cells, while change_block wants the block that holds the cell.
        const auto changed = change_block(world_, block_of(Cell{change.x, change.y}), change.block);
        if (!changed.ok) {
            fail_map(changed.reason);
        }
    }

    void on(const events::MapBlocks& blocks) {
        const Gen2WorldMap& map = *world_.map;
        const ByteView bytes = world_.data.maps().world_script_at(blocks.bank, blocks.address);
        // Data that is too short is refused before the first block is written, so the map is not
        // left half changed.
        if (map_ != map.id() || bytes.size() < map.blocks.size()) {
            return fail_map(map_ != map.id() ? "invalid_map" : "missing_blocks");
        }
        // One byte for each block, row after row: in a map 10 blocks wide, block (3, 2) takes byte
        // 23.
        std::size_t place = 0;
        for (Cell block; block.y < map.height_blocks; ++block.y) {
            for (block.x = 0; block.x < map.width_blocks; ++block.x) {
                change_block(world_, block, bytes[place++]);
            }
        }
    }

    void on(const events::MapReload&) {
        reload_current_map(world_);
        reply(events::MapReloaded{world_.map->id(), world_.player.cell});
    }
    // The same reload as for MapReload, but nobody is told of it.
    void on(const events::BattleMapReload&) { reload_current_map(world_); }
    // Changes nothing in the world; the reply alone asks for the refresh.
    void on(const events::MapRefresh&) { reply(events::MapRefreshed{world_.map->id()}); }

    void on(const events::CommandQueueWritten& queue) {
        write_command_queue(world_, queue.bank, queue.address);
    }
    void on(const events::CommandQueueDeleted& queue) {
        delete_command_queue(world_, queue.queue_type);
    }

    // Ways elsewhere

    void on(const events::WarpCheckRequested&) {
        // The result is kept as well as told, because the warp itself comes with a later event.
        world_.scripts.warp_check_armed = warp_opens(world_, world_.player.cell);
        reply(events::WarpCheck{world_.scripts.warp_check_armed});
    }

    void on(const events::MapEntryMethod& entry) {
        // Works only after a check that found an open warp, and uses that check up: a second entry
        // without a new check does nothing.
        if (!std::exchange(world_.scripts.warp_check_armed, false)) {
            return;
        }
        arrived(try_warp(world_, world_.player.cell, static_cast<MapEntry>(entry.method)));
    }
    void on(const events::WarpRequested& asked) { arrived(apply_script_warp(world_, asked.warp)); }

    void on(const events::WarpToSpawnPoint&) { warp_to_spawn_point(world_); }
    void on(const events::BlackoutDestinationChanged& destination) {
        world_.warps.last_spawn_map = destination.map;
    }
    void on(const events::BackupWarpChanged& backup) {
        world_.warps.backup = {backup.warp, backup.map};
    }

    // The player

    void on(const events::PlayerFacing& event) { world_.player.facing = event.facing; }
    void on(const events::PlayerFaceObject& event) {
        // names_loaded_object accepts the player's index too, so the first test keeps a negative
        // number from reaching the list of objects.
        if (event.target_index >= 0 && names_loaded_object(world_, map_, event.target_index)) {
            world_.player.facing =
                facing_toward(world_.player.cell, world_.objects[event.target_index].cell);
        }
    }
    void on(const events::PlayerMovement& event) { take(move_by_script(world_, map_, event)); }
    void on(const events::RivalNameChanged& event) { world_.rival_name = event.name; }

    // Objects

    void on(const events::ObjectMovement& event) { take(move_by_script(world_, map_, event)); }

    void on(const events::ObjectWritePosition& event) {
        // Only members of the object list have a cell to write down here, hence the separate test
        // for negative numbers.
        if (event.object_index < 0 || !names_loaded_object(world_, map_, event.object_index)) {
            return reply(events::ObjectChangeFailed{"invalid_object"});
        }
        // The event brings no cell: what is kept, under map and index, is where the object stands
        // at this moment.
        const Cell cell = world_.objects[event.object_index].cell;
        world_.object_overrides.cells[{map_, event.object_index}] = cell;
        reply(events::ObjectPositionWritten{event.object_index, cell});
    }

    void on(const events::ObjectDeleted& event) {
        if (Gen2WorldObject* object = loaded(event.object_index)) {
            // The player's object is known by its pointer and is removed under PLAYER; others go
            // by the index they carry themselves.
            remove_object(world_, object == world_.player_object.get() ? PLAYER : object->index);
        }
    }
    void on(const events::ObjectEmote& event) {
        if (Gen2WorldObject* object = loaded(event.object_index)) {
            // Acts on the loaded object directly, so no reload is noted.
            object->set_emote(event.emote_id, event.visible, event.duration);
        }
    }

    void on(const events::ObjectPosition& event) {
        // place_object and its like tell whether the objects must be loaded again; changed()
        // remembers that for the end of the batch.
        changed(place_object(world_, map_, event.object_index, event.cell));
    }
    void on(const events::ObjectVisibility& event) {
        changed(show_object(world_, map_, event.object_index, event.active));
    }
    void on(const events::ObjectFacing& event) {
        changed(turn_object(world_, map_, event.object_index, event.facing));
    }
    void on(const events::ObjectFacePlayer& event) {
        changed(turn_object_to_player(world_, map_, event.object_index));
    }
    void on(const events::ObjectFaceObject& event) {
        changed(turn_object_to_object(world_, map_, event.object_index, event.target_index));
    }

    void on(const events::BattleTowerOpponent& opponent) {
        set_object_sprite(world_, opponent.object, opponent.sprite);
    }

    void on(const events::ObjectFollow& event) {
        // A follow from another map is dropped without a complaint.
        if (map_ == world_.map->id()) {
            show_changes(); // nobody follows who is not there yet
            start_object_follow(world_, event.object_index, event.target_index, event.exact);
        }
    }
    void on(const events::ObjectStopFollow&) { stop_object_follow(world_); }

    void on(const events::VariableSpriteChanged& event) {
        // The slot is the distance from VariableSprites::FIRST, so FIRST + 2 is slot 2. It is
        // tested before it indexes the array.
        const int slot = event.variable_sprite - VariableSprites::FIRST;
        if (slot < 0 || slot >= VariableSprites::COUNT || event.sprite < 0) {
            return reply(events::VariableSpriteChangeFailed{});
        }
        world_.state->change([&](WorldValues& values) {
            values.variable_sprites.sprites[slot] = event.sprite;
            return true;
        });
        world_.connected = {};
        // A slot is not tied to one object, so the reload is due in any case.
        changed(true);
    }

    // The rules of the field

    void on(const events::WildEncountersChanged& event) {
        // The state keeps the opposite of the event: it says whether encounters are off.
        world_.state->set(&WorldValues::wild_encounters_off, !event.enabled);
    }
    void on(const events::BugContestStarted&) { start_bug_contest(world_); }
    void on(const events::BugContestantsSelected& event) {
        withdraw_bug_contestants(world_, event.withdrawn);
    }
    void on(const events::ContestMonsDroppedOff& event) {
        world_.state->set(&WorldValues::contest_second_party_species, event.second_species);
    }
    void on(const events::ContestMonsReturned&) {
        // 0 takes back the species that ContestMonsDroppedOff stored.
        world_.state->set(&WorldValues::contest_second_party_species, 0);
    }

    /// All else is told to the screen, or was committed with the script.
    template <typename Other>
    void on(const Other&) {}

    // Helpers

    static constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;

    template <typename What>
    void reply(What what) {
        // Replies bear the map that is current when they are made, so after a warp that is the new
        // map and not the event's.
        replies_.push_back({std::move(what), world_.map->id()});
    }
    // Turns the outcome of any warp tried here into one reply: both ends of the way, or the reason
    // why it failed.
    void arrived(const MoveResult& warp) {
        if (warp.ok) {
            reply(events::Warped{warp.from_map, warp.from_cell, warp.to_map, warp.to_cell});
        } else {
            fail_map(warp.reason);
        }
    }
    void fail_map(std::string reason) { reply(events::MapChangeFailed{std::move(reason)}); }
    void take(std::vector<ScriptEvent> replies) {
        std::move(replies.begin(), replies.end(), std::back_inserter(replies_));
    }
    void show_changes() {
        // The note is cleared as it is read, so a reload done early for a follow is not repeated
        // at the end unless something changes again.
        if (std::exchange(reload_objects_, false)) {
            load_objects(world_, true);
        }
    }
    // Once a reload is due it stays due; a later change that needs none does not cancel it.
    void changed(bool reload) { reload_objects_ = reload_objects_ || reload; }

    /// The object or the player, or null with a complaint.
    Gen2WorldObject* loaded(int index) {
        // On null the complaint has already been sent, so callers simply do nothing. The pointer
        // leads into the world's own objects: use it at once and do not keep it across a reload.
        if (!names_loaded_object(world_, map_, index)) {
            reply(events::ObjectChangeFailed{"invalid_object"});
            return nullptr;
        }
        return index == PLAYER ? world_.player_object.get() : &world_.objects[index];
    }

    Overworld& world_;
    MapId map_;
    std::vector<ScriptEvent> replies_;
    bool reload_objects_ = false;
};

} // namespace

std::vector<ScriptEvent> apply_script_events(Overworld& world,
                                             const std::vector<ScriptEvent>& events) {
    // One Effects serves the whole batch, so that many changes to objects cost a single reload.
    Effects effects(world);
    for (const ScriptEvent& event : events) {
        effects.apply(event);
    }
    return effects.finish();
}

// Looks without changing anything, and names the first obstacle: the map, then its tileset, then
// the cell. Cells count from 0, so with a collision_width of 20 the last valid x is 19.
Result validate_script_warp(const Overworld& world, MapId map, Cell cell) {
    const Gen2WorldMap* target = world.data.maps().world_map(map.group, map.number);
    if (!target) {
        return Result::failure("missing_map");
    }
    if (!world.data.tilesets().world_tileset(target->tileset)) {
        return Result::failure("missing_tileset");
    }
    return cell.x >= 0 && cell.y >= 0 && cell.x < target->collision_width &&
                   cell.y < target->collision_height
               ? Result::success()
               : Result::failure("invalid_target_cell");
}

std::string_view take_warp_check(Overworld& world) {
    // Disarmed whatever the answer, so that one check leads to one warp at most.
    const bool armed = std::exchange(world.scripts.warp_check_armed, false);
    // The warp is looked up again, since the flag says nothing about where the player stands now.
    // A pit gives "fall" only if a warp lies on its cell; otherwise the answer is empty.
    return !armed || !warp_at(world, world.player.cell) ? ""
           : standing_on_pit(world)                     ? "fall"
                                                        : "warp";
}

bool standing_on_pit(const Overworld& world) {
    return Gen2WorldCollision::is_pit_tile(gen2_code_at(world, world.player.cell));
}

bool names_loaded_object(const Overworld& world, MapId map, int index) {
    // An index means something only in its own map's list, so the map is compared first. The
    // player's index is valid even when that list is empty; others run from 0 to one less than its
    // size.
    return map == world.map->id() &&
           (index == Gen2WorldObject::PLAYER_INDEX ||
            (index >= 0 && index < static_cast<int>(world.objects.size())));
}

} // namespace tavrel
