/*
 * Decodes the stored Gen 2 world scripts command by command and records the places where the
 * player can gain something: creatures, items, trades, shops, badges and fixed battles. Item balls
 * and hidden items come from the map events instead, since their script pointers lead to plain
 * data. Rows are collected first with what the script bytes alone tell. A second pass then gives
 * script rows the map that reaches them, and replaces their conditions with those of the script
 * flow where it has an answer. That pass relies on the bank, address and script_base written to a
 * row in the first one.
 */
#include <algorithm>
#include <charconv>
#include <unordered_map>
#include <unordered_set>

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/map_data.h"
#include "game/gen2/script/world_script.h"
#include "game/import/layout/shared_content.h"
#include "game/world/catalogue/scans.h"
#include "game/world/catalogue/script_flow.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_spawn.h"

namespace tavrel {

namespace {

// Bounds two separate loops: the commands decoded from one stored script, and the script places
// popped while walking one map.
constexpr int MAX_SCRIPT_COMMANDS = 4096;
constexpr int MAX_ROUTINES = 16; ///< read from one script's bytes

/// Nothing for a key that is not "12:4A0F".
std::optional<BankedAddress> place_of_key(std::string_view key) {
    // The bank is decimal and the address hexadecimal, so "12:4A0F" gives bank 12 and address
    // 18959. Both parts must be used up to their last character, which rejects an empty part or
    // trailing text.
    const std::size_t colon = key.find(':');
    BankedAddress at;
    const auto read = [](std::string_view digits, int& number, int base) {
        const char* end = digits.data() + digits.size();
        const auto [stop, error] = std::from_chars(digits.data(), end, number, base);
        return error == std::errc() && stop == end;
    };
    const bool ok = colon != std::string_view::npos && read(key.substr(0, colon), at.bank, 10) &&
                    read(key.substr(colon + 1), at.address, 16);
    return ok ? std::optional(at) : std::nullopt;
}

/// One stored script: its commands, routine after routine, and what they give.
class ScriptSites {
public:
    ScriptSites(const GameData& data, BankedAddress at, CheckRows& rows)
        : data_(data), at_(at), rows_(rows), quenloe_(data.is_quenloe_profile()) {
        // Decoding runs on past the end of a routine, because further routines can lie behind it
        // in the same bytes. It stops after 16 terminal commands, at the command limit, at the end
        // of the bytes or at the first command that can't be decoded. What was read up to then is
        // kept.
        const ByteView bytes = data.maps().world_script(at.bank, at.address);
        std::int64_t offset = 0;
        for (int routines = 0; routines < MAX_ROUTINES && commands_.size() < MAX_SCRIPT_COMMANDS &&
                               offset < static_cast<std::int64_t>(bytes.size());) {
            ScriptCommand command = Gen2WorldScript::command_at(bytes, offset, quenloe_);
            if (!command) {
                break;
            }
            offset += command.width;
            routines += Gen2WorldScript::is_terminal(command.opcode, quenloe_) ? 1 : 0;
            commands_.push_back(std::move(command));
        }
    }

    void add_all() {
        for (std::size_t i = 0; i < commands_.size(); ++i) {
            add(i);
        }
    }

private:
    void add(std::size_t index) {
        // This reference, and the pointers in_stretch returns, stay valid because commands_ no
        // longer changes once the constructor is done.
        const ScriptCommand& c = commands_[index];
        if (c.name == "givevell") {
            add_creature(index, c.mirelk, c.level, c.item);
        } else if (c.name == "giveegg") {
            add_creature(index, c.value, c.value_2, 0);
        } else if (c.name == "loadwildmon") {
            // A loaded creature counts as a fixed battle only if startbattle is among the next six
            // commands. The window is cut at the end of the list: with 10 commands and index 7,
            // only commands 8 and 9 are looked at.
            constexpr std::size_t FOLLOWING = 6;
            const auto first = commands_.begin() + static_cast<std::ptrdiff_t>(index) + 1;
            const auto last = first + static_cast<std::ptrdiff_t>(
                                          std::min(FOLLOWING, commands_.size() - index - 1));
            if (std::find_if(first, last, [](const ScriptCommand& next) {
                    return next.name == "startbattle";
                }) != last) {
                store(index, CheckKind::STATIC, {{"species", c.mirelk}, {"level", c.level}});
            }
        } else if (c.name == "trade") {
            // An unknown trade number still gives a row, with 0 for both species.
            const NpcTrade* trade = data_.facilities().npc_trade(c.value);
            store(index, CheckKind::TRADE,
                  {{"trade", c.value},
                   {"species", trade ? trade->offered_species : 0},
                   {"requested_species", trade ? trade->requested_species : 0}});
        } else if (c.name == "vellmart") {
            // The command's address field holds a mart number here, not a script address, and a
            // number outside the mart table gives no row.
            if (c.address >= 0 && c.address < data_.facilities().mart_count()) {
                store(index, CheckKind::SHOP,
                      {{"mart", c.address}, {"dialog", c.value}, {"items", stock(c.address)}});
            }
        } else if (c.name == "giveitem" || c.name == "verbosegiveitem") {
            // The item and quantity sit in one of two field pairs. A nonzero item field selects
            // item and quantity, otherwise value and value_2 are used; both must switch together
            // or the count would belong to the wrong pair.
            const int item = c.item != 0 ? c.item : c.value;
            const int quantity = c.item != 0 ? c.quantity : c.value_2;
            if (item > 0) {
                store(index, CheckKind::ITEM,
                      {{"item", item},
                       {"quantity", std::max(quantity, 1)},
                       {"price", price(index)},
                       {"hidden", false}});
            }
        } else if (c.name == "setflag") {
            // Many flags can be set by scripts; only one that maps to a badge number of 0 or more
            // gives a row.
            if (const int badge = badge_of_flag(c.flag, quenloe_); badge >= 0) {
                store(index, CheckKind::BADGE, {{"badge", badge}, {"engine_flag", c.flag}});
            }
        }
    }

    void add_creature(std::size_t index, int species, int level, int item) {
        if (species <= 0) {
            return;
        }
        // A creature is sorted by its surroundings: coins taken in the same straight run make it a
        // prize, else a vellpic of the same species anywhere in the script makes it a starter,
        // else it is a gift. The price is tested first, so a prize that also shows a picture stays
        // a prize.
        const int coins = price(index);
        Record row{{"species", species}, {"level", level}, {"item", item}, {"price", coins}};
        if (coins > 0) {
            for (const auto& [field, name] : {std::pair("check_address", "checkcoins"),
                                              std::pair("take_address", "takecoins")}) {
                // Either command may be missing from the run, and its address field is then left
                // out of the row.
                if (const ScriptCommand* test = in_stretch(index, name)) {
                    row[field] = at_.address + test->offset;
                }
            }
            return store(index, CheckKind::PRIZE, std::move(row));
        }
        const auto picture = std::ranges::find_if(commands_, [&](const ScriptCommand& command) {
            return command.name == "vellpic" && command.mirelk == species;
        });
        if (picture == commands_.end()) {
            return store(index, CheckKind::GIFT, std::move(row));
        }
        row["picture_address"] = at_.address + picture->offset;
        store(index, CheckKind::STARTER, std::move(row));
    }

    /// The first command of that name in the straight run of commands around a place.
    const ScriptCommand* in_stretch(std::size_t index, std::string_view name) const {
        const auto falls_through = [&](const ScriptCommand& command) {
            return Gen2WorldScript::continues_after(command.opcode, quenloe_);
        };
        // Walks back to the start of the run, stopping behind the nearest command that does not
        // fall through. If command 4 ends a routine and index is 7, the search starts at 5.
        std::size_t first = index;
        while (first > 0 && falls_through(commands_[first - 1])) {
            --first;
        }
        for (std::size_t i = first; i < commands_.size(); ++i) {
            if (commands_[i].name == name) {
                return &commands_[i];
            }
            // The name is compared before this test, so the command that ends the run is still
            // part of the search.
            if (i >= index && !falls_through(commands_[i])) {
                break;
            }
        }
        return nullptr;
    }

    int price(std::size_t index) const {
        // Zero means that no coins are taken in this run, which add_creature reads as "not a
        // prize".
        const ScriptCommand* taken = in_stretch(index, "takecoins");
        return taken ? taken->value : 0;
    }

    List stock(int mart) const {
        List items;
        for (const MartItem& sold : data_.facilities().mart(mart)) {
            if (sold.item > 0) {
                items.emplace_back(
                    Record{{"item", sold.item}, {"price", data_.items().item(sold.item).price}});
            }
        }
        return items;
    }

    /// What the straight run before a command has tested; a better answer may come from the flow.
    List tested_before(std::size_t index) const {
        // A test counts only when iffalse directly follows it: the script jumps away on failure,
        // so reaching the later commands means the test held. A command that does not fall through
        // clears the list, since what comes after it is not reached by running on from the tests
        // above.
        Conditions tested;
        for (std::size_t i = 0; i < index; ++i) {
            const ScriptCommand& c = commands_[i];
            if (!Gen2WorldScript::continues_after(c.opcode, quenloe_)) {
                // Looking at i + 1 below stays in range because i is less than index, which is
                // itself a valid position.
                tested.clear();
            } else if (const Condition asked = asked_by(c);
                       asked && commands_[i + 1].name == "iffalse") {
                add_once(tested, asked);
            }
        }
        return requirements_of(tested);
    }

    void store(std::size_t index, CheckKind kind, Record row) {
        // The id uses the command's own address, not the script's start, so a command decoded from
        // two overlapping scripts gets the same id both times.
        const int address = at_.address + commands_[index].offset;
        row["bank"] = at_.bank;
        row["address"] = address;
        row["script_base"] = at_.address;
        row["requires"] = tested_before(index);
        rows_.add(data_, kind, script_check_id(kind, at_.bank, address), std::move(row));
    }

    const GameData& data_;
    BankedAddress at_;
    CheckRows& rows_;
    bool quenloe_;
    std::vector<ScriptCommand> commands_;
};

void add_map_items(const GameData& data, const Gen2WorldMap& map, CheckRows& rows) {
    const auto add = [&](int index, Cell cell, Record row) {
        row["map"] = List{map.group, map.number};
        row["cell"] = List{cell.x, cell.y};
        row["event_index"] = index;
        rows.add(data, CheckKind::ITEM,
                 event_check_id(CheckKind::ITEM, map.group, map.number, index), std::move(row));
    };
    // Objects and background events share one running index, and it also advances for events that
    // give nothing. With 3 objects on a map, the first background event is therefore 3. Skipping
    // an event would shift the ids of those after it.
    int index = 0;
    for (const ObjectEvent& object : map.events.objects) {
        // For an item ball the script pointer leads to two data bytes, item and quantity. Other
        // objects get an empty view, which fails the size test below.
        const ByteView ball = object.object_type == SharedContent::OBJECTTYPE_ITEMBALL
                                  ? data.maps().world_script(map.events.bank, object.script)
                                  : ByteView();
        if (ball.size() >= 2 && ball[0] > 0) {
            add(index, object.cell,
                {{"item", ball[0]}, {"quantity", std::max<int>(ball[1], 1)}, {"hidden", false}});
        }
        ++index;
    }
    for (const BackgroundEvent& event : map.events.bg_events) {
        const ByteView hidden = event.type == BackgroundEvent::ITEM
                                    ? data.maps().world_script(map.events.bank, event.script)
                                    : ByteView();
        // Three bytes are needed: the event flag, low byte first, then the item. Bytes 0x34 and
        // 0x01 give flag 0x134, or 308.
        if (hidden.size() >= 3 && hidden[2] > 0) {
            add(index, event.cell,
                {{"item", hidden[2]},
                 {"quantity", 1},
                 {"hidden", true},
                 {"event_flag", hidden[0] | hidden[1] << 8}});
        }
        ++index;
    }
}

/// The map from which each script is reached first.
class ScriptOwners {
public:
    explicit ScriptOwners(const GameData& data) : data_(data) {
        for (const Gen2WorldMap& map : data.maps().world_maps()) {
            walk(map);
        }
    }

    /// Gives a row the map of the script that it lies in.
    void place(Record& row) const {
        const std::pair site{small_int_of(row, "bank"), small_int_of(row, "address")};
        // Finds the last reached script start at or before the row's address, by stepping back
        // once from the first start beyond it.
        auto owner = owners_.upper_bound(site);
        if (owner == owners_.begin()) {
            return;
        }
        --owner;
        // The start must also lie in the same bank and not before the script the row was decoded
        // from. With script_base 0x4000 and a row at 0x4050, a start at 0x4030 is taken and
        // becomes the new script_base; one at 0x3F00 is refused and the row gets no map here.
        if (owner->first.first == site.first &&
            owner->first.second >= small_int_of(row, "script_base")) {
            row["script_base"] = owner->first.second;
            row["map"] = List{owner->second.group, owner->second.number};
        }
    }

private:
    using Place = std::pair<int, int>; ///< bank and address

    void walk(const Gen2WorldMap& map) {
        std::vector<Place> ahead;
        const auto see = [&](int bank, int script) {
            if (script > 0) {
                ahead.emplace_back(bank, script);
            }
        };
        const int bank = map.events.bank;
        for (const ObjectEvent& object : map.events.objects) {
            see(bank, object.script);
        }
        for (const BackgroundEvent& event : map.events.bg_events) {
            see(bank, event.script);
        }
        for (const CoordEvent& event : map.events.coord_events) {
            see(bank, event.script);
        }
        // Map scripts can have a bank of their own; without one, the bank of the events is used.
        const int own_bank = map.scripts.bank > 0 ? map.scripts.bank : bank;
        see(own_bank, map.scripts.address);
        for (const MapScripts::Callback& callback : map.scripts.callbacks) {
            see(own_bank, callback.script);
        }
        // Kept per map, so scripts that call each other in a circle are expanded once and the walk
        // ends. Repeated places still count towards the pop limit.
        std::set<Place> seen;
        for (int pops = 0; pops < MAX_SCRIPT_COMMANDS && !ahead.empty(); ++pops) {
            const Place place = ahead.back();
            ahead.pop_back();
            if (seen.insert(place).second) {
                // Leaves an existing entry alone, so a script shared by several maps belongs to
                // the first one walked.
                owners_.try_emplace(place, map.id());
                const std::vector<Place>& called = calls(place);
                ahead.insert(ahead.end(), called.begin(), called.end());
            }
        }
    }

    const std::vector<Place>& calls(Place place) {
        // References are scanned once per place and kept for the maps walked later. On a repeat
        // the view stays empty and the stored list is returned; the returned reference survives
        // later insertions because std::map does not move its entries.
        const auto [found, added] = calls_.try_emplace(place);
        const ByteView bytes =
            added ? data_.maps().world_script(place.first, place.second) : ByteView();
        if (!bytes.empty()) {
            for (const BankedAddress at :
                 Gen2WorldScript::scan_references(bytes, place.first, data_.is_quenloe_profile())
                     .scripts) {
                found->second.emplace_back(at.bank, at.address);
            }
        }
        return found->second;
    }

    const GameData& data_;
    std::map<Place, MapId> owners_;
    std::map<Place, std::vector<Place>> calls_;
};

void read_flow(const Gen2WorldScriptFlow& flow, Record& row) {
    const int bank = small_int_of(row, "bank"), address = small_int_of(row, "address");
    auto conditions = flow.conditions_at(bank, address);
    // Without an answer from the flow the row keeps the conditions found in its straight run, and
    // no map or cell is filled in either.
    if (!conditions) {
        return;
    }
    // Conditions that ask for an item to be absent are dropped and do not appear among the
    // requirements.
    std::erase_if(*conditions, [](Condition condition) {
        return condition.negated() && condition.kind() == Condition::Kind::ITEM;
    });
    // Sorting by text makes the stored list independent of the order in which the flow returns its
    // conditions.
    std::ranges::sort(*conditions, {}, &Condition::text);
    row["requires"] = requirements_of(*conditions);
    // A map set by ScriptOwners has precedence; the flow only fills the gap.
    if (!has(row, "map")) {
        if (const auto map = flow.map_at(bank, address)) {
            row["map"] = List{map->group, map->number};
        }
    }
    const List& map = list_of(row, "map");
    // The id is copied out before the row is written to again, and the cell is looked up for
    // exactly this map.
    const MapId id{static_cast<int>(int_at(map, 0, -1)), static_cast<int>(int_at(map, 1, -1))};
    if (const auto cell = flow.cell_at(bank, address, id)) {
        row["cell"] = List{cell->x, cell->y};
    }
}

} // namespace

StoryPlace start_place(const GameData& data) {
    // A new game warp from the Gen 1 data takes precedence and is given map group 0; otherwise the
    // start is the fixed Gen 2 home.
    if (const auto warp = data.gen1_places().gen1_new_game_warp()) {
        return {{0, warp->map}, {warp->x, warp->y}};
    }
    return {Gen2WorldSpawn::PLAYERS_HOUSE_2F, Gen2WorldSpawn::HOME_CELL};
}

CheckRows scan_gen2_checks(const GameData& data, const ScanProgress& progress) {
    constexpr int PIECE = 64; ///< scripts, after which the progress is told
    CheckRows rows;
    const std::vector<std::string> keys = data.maps().world_script_keys();
    const int total = static_cast<int>(keys.size());
    int done = 0;
    for (const std::string& key : keys) {
        if (const auto at = place_of_key(key)) {
            ScriptSites(data, *at, rows).add_all();
        }
        // Keys that can't be read count as well, so the last report reaches the total. With 130
        // keys, progress is told at 64, 128 and 130.
        ++done;
        if (progress && (done % PIECE == 0 || done == total)) {
            progress(done, total);
        }
    }
    for (const Gen2WorldMap& map : data.maps().world_maps()) {
        add_map_items(data, map, rows);
    }
    const ScriptOwners owners(data);
    const auto flow = Gen2WorldScriptFlow::build(data, start_place(data).map);
    for (auto& [id, row] : rows.rows) {
        // Rows from map events have no address and already know their map and cell, so they are
        // left as they are.
        if (has(*row, "address")) {
            // Stored records are const and shared, so a copy is changed and put in place of the
            // old one. The owner must be set before the flow is read, because read_flow uses the
            // row's map to find the cell.
            Record placed = *row;
            owners.place(placed);
            read_flow(flow, placed);
            row = std::make_shared<const Record>(std::move(placed));
        }
    }
    flow.write_to(rows.story);
    rows.story.add_objects(data);
    rows.story.merge_gates();
    return rows;
}

} // namespace tavrel
