/*
 * Collects the rows that a scan finds and turns them into a record for the cache and back. A scan
 * feeds add(), which refuses what the game lacks, completes the row, links the commands it names
 * and files its id under its kind. to_record() writes rows, links, kinds and story; from_value()
 * reads the same form and gives nothing for another version or a broken entry, save for unknown
 * ids in a kind, which it skips.
 */
#include "game/world/catalogue/check_rows.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel {

namespace {

// from_value() refuses any other number, so this must change whenever the stored form or the
// meaning of a row does; old files would otherwise be taken as they are.
constexpr int FORMAT_VERSION = 6;
// The order must be that of CheckKind, whose values serve as the index; the names also stand in
// stored files.
constexpr std::string_view KIND_NAMES[CHECK_KINDS] = {"starter", "gift", "static", "trade",
                                                      "prize",   "item", "badge",  "shop"};
constexpr std::string_view ROLE_NAMES[] = {"picture", "price", "starter"};

using Role = CheckRole;
constexpr struct {
    std::string_view field;
    Role role;
} LINK_FIELDS[] = {
    {"picture_address", Role::PICTURE}, {"check_address", Role::PRICE},
    {"take_address", Role::PRICE},      {"starter_address", Role::STARTER},
    {"ask_address", Role::PRICE},       {"spend_address", Role::PRICE},
};

bool is_plausible(const GameData& data, const Record& row) {
    constexpr int SPECIES = Gen2Layout::SPECIES_COUNT, MAX_LEVEL = Gen2Layout::MAX_LEVEL;
    const auto within = [&](std::string_view key, int last) {
        // A missing species or level counts as 1 and passes, while a stored 0 fails: a trade that
        // does not exist gets species 0 from the scan and is refused here.
        const std::int64_t number = int_of(row, key, 1);
        return number >= 1 && number <= last;
    };
    const int item = small_int_of(row, "item");
    return within("species", SPECIES) && within("level", MAX_LEVEL) &&
           (item == 0 || data.items().item(item).number != 0) &&
           (!has(row, "trade") || data.facilities().npc_trade(small_int_of(row, "trade")));
}

} // namespace

std::string_view name_of(CheckKind kind) {
    return KIND_NAMES[static_cast<std::size_t>(kind)];
}

std::optional<CheckKind> check_kind_of(std::string_view name) {
    const auto* found = std::ranges::find(KIND_NAMES, name);
    return found == std::end(KIND_NAMES)
               ? std::nullopt
               : std::optional(static_cast<CheckKind>(found - std::begin(KIND_NAMES)));
}

List requirements_of(const Conditions& conditions) {
    List rows;
    for (const Condition condition : conditions) {
        rows.emplace_back(condition.requirement());
    }
    return rows;
}

bool CheckRows::add(const GameData& data, CheckKind kind, std::int64_t id, Record row) {
    // The first row under an id stays; meeting the same place again changes nothing.
    if (id < 0 || rows.contains(id) || !is_plausible(data, row)) {
        return false;
    }
    row["id"] = id;
    row["kind"] = name_of(kind);
    if (!has(row, "requires")) {
        row["requires"] = List();
    }
    for (const auto& [field, role] : LINK_FIELDS) {
        if (has(row, field)) {
            // A row with ask_address and spend_address can be found from either command. If two
            // rows name the same command, the later one takes the link. Bank 5 and address 0x4A10
            // give the key 0x05004A10.
            links[link_key(small_int_of(row, "bank"), small_int_of(row, field))] = {id, role};
        }
    }
    rows.emplace(id, std::make_shared<const Record>(std::move(row)));
    kinds[static_cast<std::size_t>(kind)].push_back(id);
    return true;
}

Record CheckRows::to_record() const {
    Record stored_rows, stored_links, stored_kinds;
    for (const auto& [id, row] : rows) {
        stored_rows[std::to_string(id)] = *row;
    }
    for (const auto& [key, link] : links) {
        stored_links[std::to_string(key)] =
            Record{{"id", link.check}, {"role", ROLE_NAMES[static_cast<std::size_t>(link.role)]}};
    }
    for (std::size_t kind = 0; kind < kinds.size(); ++kind) {
        stored_kinds[KIND_NAMES[kind]] = List(kinds[kind].begin(), kinds[kind].end());
    }
    return {{"version", FORMAT_VERSION},
            {"rows", std::move(stored_rows)},
            {"links", std::move(stored_links)},
            {"kinds", std::move(stored_kinds)},
            {"story", story.to_record()}};
}

std::optional<CheckRows> CheckRows::from_value(const Value& stored) {
    const Record& file = as_record(stored);
    if (int_of(file, "version", -1) != FORMAT_VERSION || !value_of(file, "rows").is_object() ||
        !value_of(file, "links").is_object() || !value_of(file, "kinds").is_object()) {
        return std::nullopt;
    }
    CheckRows read;
    for (const auto& [key, row] : record_of(file, "rows")) {
        const std::int64_t id = number_of_text(key, -1);
        if (id < 0 || !row.is_object()) {
            return std::nullopt;
        }
        // Stored rows do not go through add(): they passed it when scanned, and their links and
        // kinds have sections of their own.
        read.rows.emplace(id, std::make_shared<const Record>(row.get_object()));
    }
    for (const auto& [key, value] : record_of(file, "links")) {
        const std::int64_t place = number_of_text(key, -1);
        const auto* role = std::ranges::find(ROLE_NAMES, text_of(as_record(value), "role"));
        if (place < 0 || role == std::end(ROLE_NAMES)) {
            return std::nullopt;
        }
        // A link without an id gets -1, for which check() finds no row.
        read.links[place] = {int_of(as_record(value), "id", -1),
                             static_cast<Role>(role - std::begin(ROLE_NAMES))};
    }
    for (const auto& [name, ids] : record_of(file, "kinds")) {
        const auto kind = check_kind_of(name);
        if (!kind || !ids.is_array()) {
            return std::nullopt;
        }
        for (const Value& id : ids.get_array()) {
            // The catalogue looks these ids up with rows.at(), which throws for an unknown one.
            if (read.rows.contains(as_int(id, -1))) { // a damaged file may name others
                read.kinds[static_cast<std::size_t>(*kind)].push_back(as_int(id));
            }
        }
    }
    read.story = Gen2WorldStory::from_record(record_of(file, "story"));
    return read;
}

} // namespace tavrel
