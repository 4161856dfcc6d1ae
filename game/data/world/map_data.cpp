/*
 * Answers questions about maps, scripts, texts, movements and command queues, most of them by bank
 * and address. The maps with their indexes, and the scripts grouped by bank, are built on first
 * use and then kept, so the pointers and references handed out lead into this object's own tables.
 * Where the maps are field data, the map list stays empty and the count comes from the third
 * generation's data. Text goes one step further than the rest: it is decoded, and a text overlay
 * may then replace it.
 */
#include "game/data/world/map_data.h"

#include <algorithm>
#include <set>

#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/data/world/gen3_field_data.h"
#include "game/gen2/layout/world/maps.h"
#include "game/gen2/script/world_script.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel {

using Gen2WorldScript::pointer_key;

MapData::MapData(const GameData& data)
    : GameTopic(data),
      scripts_(tables(), Section::SCRIPTS),
      texts_(tables(), Section::TEXT),
      movements_(tables(), Section::MOVEMENTS),
      command_queues_(tables(), Section::COMMAND_QUEUES) {}

const MapData::Maps& MapData::maps() const {
    if (maps_) {
        return *maps_;
    }
    // Set before it is filled, so the early return below leaves an empty result that counts as
    // built. Whatever calls maps() during the loop gets the maps made so far.
    Maps& maps = maps_.emplace();
    if (habits().maps_are_field_data) {
        return maps;
    }
    const Value rows = tables().take(Section::MAPS);
    maps.all.reserve(as_list(rows).size());
    for (const Value& row : as_list(rows)) {
        Gen2WorldMap map = Gen2WorldMap::from_cache(as_record(row));
        map.has_environment = habits().maps_have_environments;
        // A stored name goes before the one that the habits give.
        map.name = text_of(as_record(row), "name", habits().map_name(data_, map.group, map.number));
        // The size before the push is the index this map is about to get: with two maps in the
        // list, the third is noted as 2. So this has to come before the push_back. If a group and
        // number come twice, the first map keeps the place and the second enters neither index,
        // though it stays in the list and is counted.
        if (maps.places.try_emplace({map.group, map.number}, maps.all.size()).second) {
            maps.names[map.name] = maps.all.size();
        }
        for (const ObjectEvent& object : map.events.objects) {
            // A negative index means that the object has no toggle. Where objects share one, the
            // last read decides.
            if (object.toggle_index >= 0) {
                maps.toggles[object.toggle_index] = object.toggle_on;
            }
        }
        maps.all.push_back(std::move(map));
    }
    return maps;
}

int MapData::map_count() const {
    return static_cast<int>(habits().maps_are_field_data ? data_.gen3_field().maps().size()
                                                         : maps().all.size());
}

const std::vector<Gen2WorldMap>& MapData::world_maps() const {
    return maps().all;
}

const Gen2WorldMap* MapData::world_map(int group, int number) const {
    const auto found = maps().places.find({group, number});
    return found == maps().places.end() ? nullptr : &maps().all[found->second];
}

const Gen2WorldMap* MapData::world_map_named(std::string_view name) const {
    const auto found = maps().names.find(name);
    // Maps left without a name would all stand under the empty key, so an empty name finds none.
    return name.empty() || found == maps().names.end() ? nullptr : &maps().all[found->second];
}

bool MapData::gen1_toggle_on(int toggle) const {
    const auto found = maps().toggles.find(toggle);
    // A toggle that no object mentions counts as on.
    return found == maps().toggles.end() || found->second;
}

// Collects the places that events and scripts use as data, then returns the stored script keys
// that are not among them. The result is sorted as text, so it does not depend on the order of the
// record.
std::vector<std::string> MapData::world_script_keys() const {
    std::vector<std::string> keys;
    if (habits().maps_are_field_data) {
        return keys;
    }
    // Some events point at data instead: an item ball, a flag, a trainer.
    std::set<std::string, std::less<>> data_places;
    for (const Gen2WorldMap& map : world_maps()) {
        for (const BackgroundEvent& event : map.events.bg_events) {
            if (!Gen2Layout::bg_event_runs_script(event.type)) {
                // An event holds only an address; the bank is that of its map's events. The key
                // must be written as in the scripts record, or the comparison below would miss it.
                data_places.insert(pointer_key(map.events.bank, event.script));
            }
        }
        for (const ObjectEvent& event : map.events.objects) {
            if (!Gen2Layout::object_runs_script(event.object_type)) {
                data_places.insert(pointer_key(map.events.bank, event.script));
            }
        }
    }
    // So do some scripts: a letter, blocks of a map.
    const bool third = data_.is_quenloe_profile();
    for (const PlaceTable::Entry& script : scripts_.entries()) {
        // data is a member of the returned object, so the loop keeps the whole temporary alive.
        // Through a function that returns a reference this would not hold in older C++.
        for (const BankedAddress at :
             Gen2WorldScript::scan_references(script.bytes, script.bank, third).data) {
            data_places.insert(pointer_key(at));
        }
    }
    for (const auto& [key, run] : tables().record(Section::SCRIPTS)) {
        if (!data_places.contains(std::string_view(key))) {
            keys.emplace_back(key);
        }
    }
    std::sort(keys.begin(), keys.end());
    return keys;
}

ByteView MapData::world_script(int bank, int address) const {
    return scripts_.bytes(bank, address);
}

// Groups the scripts by bank for world_script_at. Each one starts with itself as its far script,
// the one at or before it whose bytes reach furthest. This relies on the entries of a bank coming
// in rising order of address.
const std::unordered_map<int, MapData::Bank>& MapData::banks() const {
    if (banks_) {
        return *banks_;
    }
    auto& banks = banks_.emplace();
    for (const PlaceTable::Entry& script : scripts_.entries()) {
        if (!script.bytes.empty()) {
            banks[script.bank].push_back(
                {script.address, script.bytes, script.address, script.bytes});
        }
    }
    const auto end_of = [](int address, ByteView data) {
        return static_cast<std::size_t>(address) + data.size();
    };
    for (auto& [number, scripts] : banks) {
        for (std::size_t i = 1; i < scripts.size(); ++i) {
            const ScriptPlace& before = scripts[i - 1];
            // Scripts can overlap, so a short one may lie inside a longer one. With 50 bytes at
            // 100 and 10 bytes at 120, the ends are 150 and 130, so the second takes the first as
            // its far script. Comparing with the neighbor alone is enough, because that one
            // already carries the furthest reach before it.
            if (end_of(before.far_address, before.far_data) >=
                end_of(scripts[i].address, scripts[i].data)) {
                scripts[i].far_address = before.far_address;
                scripts[i].far_data = before.far_data;
            }
        }
    }
    return banks;
}

// Tries the exact start first, then looks for a script that runs across the address and returns
// the rest of it. Empty means that no script covers the place.
ByteView MapData::world_script_at(int bank, int address) const {
    if (const ByteView whole = world_script(bank, address); !whole.empty()) {
        return whole;
    }
    const auto scripts = banks().find(bank);
    if (scripts == banks().end()) {
        return {};
    }
    // Finds the first script that starts behind the address, so the one before it starts at or
    // before the address. If there is none before it, the address lies ahead of the whole bank.
    const auto after = std::upper_bound(
        scripts->second.begin(), scripts->second.end(), address,
        [](int wanted, const ScriptPlace& script) { return wanted < script.address; });
    if (after == scripts->second.begin()) {
        return {};
    }
    const ScriptPlace& script = *std::prev(after);
    // Never negative, since the far script starts no later than the script found. In the example
    // of banks(), address 132 finds the script at 120, whose far script starts at 100: 32 bytes
    // are passed and 18 remain.
    const auto passed = static_cast<std::size_t>(address - script.far_address);
    return passed < script.far_data.size() ? script.far_data.subspan(passed) : ByteView{};
}

std::optional<StandardScript> MapData::world_standard_script(int index) const {
    // The scripts are stored under their index as text; an entry that is not an object counts as
    // no script.
    const Value& entry =
        value_of(tables().record(Section::STANDARD_SCRIPTS), std::to_string(index));
    if (!entry.is_object()) {
        return std::nullopt;
    }
    const Record& row = entry.get_object();
    return StandardScript{small_int_of(row, "bank", -1), small_int_of(row, "address", -1),
                          tables().bytes(Section::STANDARD_SCRIPTS, row)};
}

ByteView MapData::world_text(int bank, int address) const {
    return texts_.bytes(bank, address);
}

DecodedText MapData::world_text_string(int bank, int address) const {
    return world_text_string(bank, address, Gen2TextStream::in_words(data_.words()));
}

DecodedText MapData::world_text_string(int bank, int address, const TextContext& context) const {
    DecodedText decoded = Gen2TextStream::decode(world_text(bank, address), 0, context);
    const auto& mods = tables().texts();
    // A text that failed to decode is returned as it is, without asking the overlay.
    if (!decoded.ok || !mods || mods->is_empty()) {
        return decoded;
    }
    const std::string text =
        mods->resolve(Gen2TextOverlay::RUN_WORLD, pointer_key(bank, address), decoded.text);
    // Only a replaced text has its context filled in here, since decode was already given the
    // context for the original.
    if (text != decoded.text) {
        decoded.text = Gen2TextStream::fill_context(text, context);
    }
    return decoded;
}

ByteView MapData::world_movement(int bank, int address) const {
    return movements_.bytes(bank, address);
}

const Record& MapData::world_command_queue(int bank, int address) const {
    return command_queues_.row(bank, address);
}

} // namespace tavrel
