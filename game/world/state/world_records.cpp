/*
 * Turns the small records of the world into stored values and back. The record readers start from
 * a fresh object and take what they can use, and several writers leave out what is zero or unset.
 * ContestMon names its fields in one template that both directions run through, each with its own
 * visitor. Gen1Bytes loads through its own set, so a loaded object keeps the same rules as any
 * other.
 */
#include "game/world/state/world_records.h"

#include "game/core/stored_form.h"

namespace tavrel {

namespace {

struct Pair {
    int first = -1, second = -1;
};

/// A list of two numbers, or a record with "x" and "y".
Pair pair_of(const Value& stored) {
    // Entries past the second are ignored, so [24, 7, 9] gives 24 and 7. A shorter list falls
    // through to the lookup by name, where a missing half becomes -1 and does not pass for 0.
    if (const List& list = as_list(stored); list.size() >= 2) {
        return {as_small_int(list[0]), as_small_int(list[1])};
    }
    const Record& row = as_record(stored);
    return {small_int_of(row, "x", -1), small_int_of(row, "y", -1)};
}

// Runs over a const mon with StoredWriter to save and over a mutable one with StoredReader to
// load. A field added here goes both ways at once; a changed key no longer matches records already
// saved.
template <typename Mon, typename Visitor>
void each_stored_mon(Mon& mon, Visitor&& visit) {
    visit("moves", mon.moves);
    visit("pp", mon.pp);
    visit("status", mon.status);
    visit("species", mon.species);
    visit("level", mon.level);
    visit("hp", mon.hp);
    visit("max_hp", mon.max_hp);
    visit("attack", mon.attack);
    visit("defense", mon.defense);
    visit("speed", mon.speed);
    visit("special_attack", mon.special_attack);
    visit("special_defense", mon.special_defense);
    visit("dvs", mon.dvs);
    visit("item", mon.item);
}

} // namespace

Value to_stored(MapId map) {
    return List{map.group, map.number};
}

Value to_stored(Cell cell) {
    return List{cell.x, cell.y};
}

void read_stored(const Value& stored, MapId& field) {
    const Pair pair = pair_of(stored);
    field = {pair.first, pair.second};
}

void read_stored(const Value& stored, Cell& field) {
    const Pair pair = pair_of(stored);
    field = {pair.first, pair.second};
}

const int* MapScenes::find(MapId map) const {
    const auto found = scenes_.find(map);
    return found == scenes_.end() ? nullptr : &found->second;
}

int MapScenes::of(MapId map) const {
    const int* scene = find(map);
    return scene ? *scene : 0;
}

std::string MapScenes::map_scene_key(MapId map) {
    return std::to_string(map.group) + ":" + std::to_string(map.number);
}

Record MapScenes::to_record() const {
    Record row;
    row.reserve(scenes_.size());
    for (const auto& [map, scene] : scenes_) {
        // Zeros are written too, because find tells a scene of 0 from a missing entry and saving
        // has to keep that difference.
        row.emplace(map_scene_key(map), scene);
    }
    return row;
}

MapScenes MapScenes::from_record(const Value& stored) {
    MapScenes scenes;
    // Each entry is judged by itself, so a bad one is dropped and the rest still load. "24:7"
    // becomes map {24, 7}, while "24:7:1" has too many parts.
    for (const auto& entry : as_record(stored)) {
        const auto numbers = split_text(entry.key(), ':');
        const int scene = as_small_int(entry.value());
        if (numbers.size() == 2 && scene >= 0) {
            const auto group = number_of_text(numbers[0], -1),
                       number = number_of_text(numbers[1], -1);
            // Text that is no number comes back as -1 and fails here. The limits are tested before
            // the casts to int, so 65536 is dropped, not narrowed.
            if (group >= 0 && group <= 0xFFFF && number >= 0 && number <= 0xFFFF) {
                scenes.set({static_cast<int>(group), static_cast<int>(number)}, scene);
            }
        }
    }
    return scenes;
}

Record ContestMon::to_record() const {
    Record row;
    if (species > 0) {
        each_stored_mon(*this, StoredWriter{row});
    }
    return row;
}

ContestMon ContestMon::from_record(const Value& stored) {
    ContestMon mon;
    each_stored_mon(mon, StoredReader{as_record(stored)});
    // Without a species the other fields mean nothing, so a fresh ContestMon replaces whatever was
    // read and equals one that was never filled.
    return mon.species > 0 ? mon : ContestMon{};
}

int Decorations::slot_of(std::string_view name) {
    const auto found = std::find(SLOTS.begin(), SLOTS.end(), name);
    return found == SLOTS.end() ? -1 : static_cast<int>(found - SLOTS.begin());
}

int Decorations::of(std::string_view name) const {
    const int slot = slot_of(name);
    return slot < 0 ? 0 : placed[slot];
}

Record Decorations::to_record() const {
    Record row;
    for (std::size_t slot = 0; slot < SLOTS.size(); ++slot) {
        if (placed[slot] != 0) {
            row.emplace(SLOTS[slot], int{placed[slot]});
        }
    }
    return row;
}

Decorations Decorations::from_record(const Value& stored) {
    Decorations decorations;
    // Walks the known places, not the stored entries, so names outside SLOTS are never looked at.
    for (std::size_t slot = 0; slot < SLOTS.size(); ++slot) {
        decorations.placed[slot] = int_of(as_record(stored), SLOTS[slot]);
    }
    return decorations;
}

int VariableSprites::of(int slot) const {
    return slot >= FIRST && slot < FIRST + COUNT ? sprites[slot - FIRST] : 0;
}

Record VariableSprites::to_record() const {
    Record row;
    for (int slot = 0; slot < COUNT; ++slot) {
        if (sprites[slot] != 0) {
            row.emplace(std::to_string(FIRST + slot), int{sprites[slot]});
        }
    }
    return row;
}

VariableSprites VariableSprites::from_record(const Value& stored) {
    VariableSprites variable;
    for (const auto& entry : as_record(stored)) {
        const auto slot = number_of_text(entry.key(), -1);
        const auto sprite = as_int(entry.value());
        // The bounds are checked before the subtraction makes an index: key "250" lands in
        // sprites[10], and "12" is skipped. A sprite outside 1 to 255 is skipped too, not clamped.
        if (slot >= FIRST && slot < FIRST + COUNT && sprite >= 1 && sprite <= 255) {
            variable.sprites[static_cast<std::size_t>(slot - FIRST)] = sprite;
        }
    }
    return variable;
}

Record Gen1Starters::to_record() const {
    Record row;
    if (player > 0) {
        row.emplace("player", int{player});
    }
    if (rival > 0) {
        row.emplace("rival", int{rival});
    }
    return row;
}

Gen1Starters Gen1Starters::from_record(const Value& stored) {
    const Record& row = as_record(stored);
    return {Natural{int_of(row, "player")}, Natural{int_of(row, "rival")}};
}

int Gen1Bytes::of(const std::string& name) const {
    const auto found = bytes_.find(name);
    return found == bytes_.end() ? 0 : found->second;
}

bool Gen1Bytes::set(const std::string& name, int value) {
    const int byte = std::clamp(value, 0, 255);
    // Compares after clamping: with 255 stored, setting 300 gives false. A missing name counts as
    // 0, so setting it to -5 is no change either.
    if (byte == of(name)) {
        return false;
    }
    // Erasing zeros keeps them out of bytes_, so the defaulted comparison finds a byte that was
    // cleared again equal to one never set.
    if (byte == 0) {
        bytes_.erase(name);
    } else {
        bytes_[name] = byte;
    }
    return true;
}

Record Gen1Bytes::to_record() const {
    Record row;
    for (const auto& [name, value] : bytes_) {
        row.emplace(name, value);
    }
    return row;
}

Gen1Bytes Gen1Bytes::from_record(const Value& stored) {
    Gen1Bytes bytes;
    for (const auto& entry : as_record(stored)) {
        bytes.set(std::string(entry.key()), as_small_int(entry.value()));
    }
    return bytes;
}

} // namespace tavrel
