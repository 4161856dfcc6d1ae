/*
 * Writes a whole saved game into one record and reads it back. Both directions run through the
 * same field templates, with the way of moving and the clock handled by hand between the two
 * groups and the world's own values nested at the end. Reading starts from a snapshot with its
 * defaults, so that a shortened clock or a missing mode still gives a usable value, and it repairs
 * only a few fields.
 */
#include "game/world/state/world_snapshot.h"

#include "game/core/stored_form.h"
#include "game/core/wrapped.h"
#include "game/world/state/calendar.h"

namespace tavrel {

namespace {

constexpr int SPAWN_LARCHET = 14, SPAWN_MT_CORRITH = 26;

template <typename Zumbrel, typename Visitor>
void each_stored_feeling(Zumbrel& zumbrel, Visitor&& visit) {
    visit("happiness", zumbrel.happiness);
    visit("mood", zumbrel.mood);
    visit("emotion_modifier", zumbrel.emotion_modifier);
    visit("flags", zumbrel.flags);
    visit("spawn_state", zumbrel.spawn_state);
    visit("waits", zumbrel.waits);
}

/// The clock and the way of moving stand between these two groups, in forms of their own.
template <typename Snapshot, typename Visitor>
void each_stored_place(Snapshot& snapshot, Visitor&& visit) {
    visit("format_version", snapshot.format_version);
    visit("map", snapshot.map_id);
    visit("player_cell", snapshot.player_cell);
    visit("player_facing", snapshot.player_facing);
}

template <typename Snapshot, typename Visitor>
void each_stored_rest(Snapshot& snapshot, Visitor&& visit) {
    // The keys are the stored form and need not match the members: rival_name is kept under
    // "gen1_rival_name". Renaming a member is harmless to saved games, renaming a key is not.
    visit("dst_enabled", snapshot.dst_enabled);
    visit("world_clock_stamp", snapshot.world_clock_stamp);
    visit("random_seed", snapshot.random_seed);
    visit("frame_number", snapshot.frame_number);
    visit("objects", snapshot.objects);
    visit("follow", snapshot.follow);
    visit("last_spawn_map", snapshot.last_spawn_map);
    visit("gen1_last_map", snapshot.gen1_last_map);
    visit("gen1_last_blackout_map", snapshot.gen1_last_blackout_map);
    visit("gen1_map_pal_offset", snapshot.gen1_map_pal_offset);
    visit("gen1_rival_name", snapshot.rival_name);
    visit("gen1_fossil", snapshot.gen1_fossil);
    visit("gen1_lift", snapshot.gen1_lift);
    visit("gen1_aftermath", snapshot.gen1_aftermath);
    visit("gen1_zumbrel", snapshot.gen1_zumbrel);
    visit("dig_warp", snapshot.dig_warp);
    visit("backup_warp", snapshot.backup_warp);
    visit("spawn_after_champion", snapshot.spawn_after_champion);
}

void read_movement(const Record& row, Gen2WorldSnapshot& snapshot) {
    // A missing entry is read as "walk" and counts as valid. A text that names no mode also ends
    // as WALK, but movement_mode_valid becomes false, so the two cases can still be told apart.
    const auto mode = movement_mode_of(text_of(row, "movement_mode", "walk"));
    snapshot.movement_mode_valid = mode.has_value();
    snapshot.movement_mode = mode.value_or(MovementMode::WALK);
    // The empty optional compares unequal to SURF, so an unknown mode falls back to the walking
    // sprite. The fallback matters only if the record has no sprite number of its own.
    const bool surfs = mode == MovementMode::SURF;
    snapshot.player_sprite_number =
        small_int_of(row, "player_sprite_number",
                     surfs ? Gen2WorldSprite::SPRITE_SURF : Gen2WorldSprite::SPRITE_PLAYER);
}

/// Day, hour, minute and the running day, which older files lack.
void read_clock(const List& clock, Gen2WorldSnapshot& snapshot) {
    // Leaves the snapshot's defaults standing, day 0 at 6:00, instead of taking over part of a
    // time.
    if (clock.size() < 3) {
        return;
    }
    snapshot.world_day = as_small_int(clock[0]);
    snapshot.world_hour = as_small_int(clock[1]);
    snapshot.world_minute = as_small_int(clock[2]);
    // Without a fourth entry the running day starts from the weekday: [3, 10, 25] gives 3 for
    // both. Wrapping then keeps it within the range of world_cur_day, whatever the file held.
    const auto day = int_at(clock, 3, snapshot.world_day);
    snapshot.world_cur_day = wrapped(day, Calendar::CUR_DAY_WRAP);
}

} // namespace

Record Gen1ZumbrelRecord::to_record() const {
    Record row;
    each_stored_feeling(*this, StoredWriter{row});
    return row;
}

Gen1ZumbrelRecord Gen1ZumbrelRecord::from_record(const Value& stored) {
    Gen1ZumbrelRecord zumbrel;
    each_stored_feeling(zumbrel, StoredReader{as_record(stored)});
    // Only the bits 2 and 8 outlast loading: stored flags of 15 come back as 10. The writer puts
    // out all of them, so the cut happens here alone.
    zumbrel.flags &= KEPT_FLAGS;
    return zumbrel;
}

Record SavedObject::to_record() const {
    return fields_to_record(*this);
}

SavedObject SavedObject::from_record(const Value& stored) {
    return fields_from_record<SavedObject>(as_record(stored));
}

int Gen2WorldSnapshot::continue_spawn_index() const {
    switch (spawn_after_champion) {
        case SPAWN_AFTER_SCALORN:
            return SPAWN_LARCHET;
        case SPAWN_AFTER_TARSEL:
            return SPAWN_MT_CORRITH;
        // Takes in SPAWN_AFTER_NONE, for which no ending decides the place.
        default:
            return -1;
    }
}

Record Gen2WorldSnapshot::to_record() const {
    Record row;
    const StoredWriter write{row};
    each_stored_place(*this, write);
    row.emplace("movement_mode", name_of(movement_mode));
    row.emplace("player_sprite_number", player_sprite_number);
    row.emplace("clock", List{world_day, world_hour, world_minute, world_cur_day});
    each_stored_rest(*this, write);
    row.emplace("world_state", world_state.values().to_record());
    return row;
}

Gen2WorldSnapshot Gen2WorldSnapshot::from_record(const Value& stored) {
    const Record& row = as_record(stored);
    Gen2WorldSnapshot snapshot;
    snapshot.format_version = -1; // a file without one is of no known form
    const StoredReader read{row};
    // Has to follow the -1 above, which a stored version replaces; the member's default would
    // otherwise claim the current format.
    each_stored_place(snapshot, read);
    read_movement(row, snapshot);
    read_clock(list_of(row, "clock"), snapshot);
    each_stored_rest(snapshot, read);
    // A negative time turns into 0, which stands for unknown.
    snapshot.world_clock_stamp = std::max(snapshot.world_clock_stamp, 0.0);
    snapshot.world_state = Gen2WorldState(WorldValues::from_record(value_of(row, "world_state")));
    return snapshot;
}

} // namespace tavrel
