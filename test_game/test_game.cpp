/*
 * Builds whole games in memory, either from nothing or on top of an imported cartridge. A
 * TestGameBuilder keeps changed sections, byte runs and files by name, and reads a section of the
 * base when it is first asked for. cache() writes what was touched into a new RomCache, over the
 * base if there is one, and build() hands that to a TestGame, which opens it with a library of its
 * own. Neither call changes the builder, so it can be altered and built again.
 */
#include "test_game/test_game.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/overlay/content_rules.h"
#include "game/gen2/script/world_script.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

using Gen2WorldScript::pointer_key;

namespace {

/// Fields that a cartridge's rows have beside those of a mod's plain row.
constexpr struct {
    ContentKind kind;
    // The size is that of the longest list, the 13 fields of species. A longer list needs a larger
    // array to compile.
    std::array<std::string_view, 13> fields;
} STORED_FIELDS[] = {
    {ContentKind::SPECIES,
     {"abilities", "dex", "egg_cycles", "ev_yield", "friendship", "front_bytes", "index", "items",
      "pic_default_frames", "pic_frames", "safari_flee_rate", "starting_moves", "tolquay_number"}},
    {ContentKind::MOVE, {"flags", "gen1_effect", "priority", "target"}},
    {ContentKind::ITEM,
     {"battle_usage", "heal_amount", "hold_effect", "hold_effect_parameter", "importance",
      "registrability", "secondary_id", "status_mask", "type"}},
    {ContentKind::TRAINER,
     {"ai_flags", "base_money", "class", "class_name", "double_battle", "female", "items", "party",
      "picture", "special_moves", "type"}},
};

// A field passes if the default row of its kind has it or the table above lists it for that kind.
// Anything else throws, so a misspelt name cannot slip into a row unnoticed.
void refuse_unknown(ContentKind kind, const Record& fields) {
    for (const auto& [key, value] : fields) {
        const std::string_view name = key;
        const bool known =
            has(default_content(kind), name) ||
            std::ranges::any_of(STORED_FIELDS, [&](const auto& stored) {
                return stored.kind == kind && std::ranges::count(stored.fields, name) > 0;
            });
        if (!known) {
            throw std::invalid_argument("A test's row has an unknown field: " + std::string(name));
        }
    }
}

// A span is a pair of offset and length, and one that does not fit gives an empty view. The view
// points into all, which has to outlive it.
ByteView run_of(const Bytes& all, const List& span) {
    const std::int64_t offset = as_int(value_at(span, 0)), length = as_int(value_at(span, 1));
    return fits(offset, length, all.size())
               ? ByteView(all).subspan(static_cast<std::size_t>(offset),
                                       static_cast<std::size_t>(length))
               : ByteView();
}

/// Puts the byte runs of a stored section back into its rows.
void take_back_bytes(Value& value, const Bytes& all) {
    if (List* list = value.if_array()) {
        for (Value& entry : *list) {
            take_back_bytes(entry, all);
        }
    } else if (Record* row = value.if_object()) {
        if (const Value* span = row->if_contains("payload")) {
            // The run is read before the erase, since span points into the row. The exchange is
            // finished before the loop below, because adding or erasing a field would disturb its
            // iteration.
            List run = number_list(run_of(all, as_list(*span)));
            row->stable_erase("payload");
            (*row)["bytes"] = std::move(run);
        }
        for (auto& entry : *row) {
            take_back_bytes(entry.value(), all);
        }
    }
}

} // namespace

// The library is built from folders and facts, so they must stay declared before it. They are also
// destroyed after it.
struct TestGame::State {
    explicit State(CatalogMaker catalogs) : library(folders, facts, std::move(catalogs)) {}
    Folders folders{std::filesystem::path()};
    EditionFacts facts;
    GameLibrary library;
};

// State lives on the heap, so moving a TestGame leaves the library where it is, and data_, which
// was opened from that library, can move along.
TestGame::TestGame(RomCache cache, CatalogMaker catalogs)
    : state_(std::make_unique<State>(std::move(catalogs))),
      data_(state_->library.open_cache(std::move(cache))) {}

// Defaulted here, where State is complete, because unique_ptr needs the full type to destroy it.
TestGame::TestGame(TestGame&&) noexcept = default;
TestGame& TestGame::operator=(TestGame&& other) noexcept {
    data_ = std::move(other.data_); // before what it stands on
    state_ = std::move(other.state_);
    return *this;
}
TestGame::~TestGame() = default;

GameLibrary& TestGame::library() const {
    return state_->library;
}

TestGameBuilder::TestGameBuilder(std::string_view game_id)
    : id_(game_id),
      manifest_{{"format_version", RomCache::FORMAT_VERSION},
                {"game_id", game_id},
                {"sha1", std::string(40, '0')},
                {"generation", RomRegistry::generation_for(game_id)},
                {"complete", true}} {}

TestGameBuilder::TestGameBuilder(std::string_view game_id, const RomCache& base)
    : id_(game_id), base_(base), manifest_(base.read_manifest()) {}

TestGameBuilder TestGameBuilder::on_country(std::string_view game_id) {
    return TestGameBuilder(game_id, imported_cartridge(game_id));
}

int TestGameBuilder::generation() const {
    return RomRegistry::generation_for(id_);
}

Value& TestGameBuilder::stored(const std::string& name) {
    const auto [found, is_new] = sections_.try_emplace(name);
    Value& value = found->second;
    // The base is read on the first request alone, so later calls see the edits made so far. A
    // name set by section() already has an entry, and the base's version is then not read at all.
    if (is_new && base_) {
        value = base_->read_json(name).value_or(Value());
        if (const Bytes bytes = base_->read_blob(name); !bytes.empty()) {
            take_back_bytes(value, bytes);
        }
    }
    return value;
}

List& TestGameBuilder::list(const std::string& section) {
    Value& value = stored(section);
    // Anything but a list, including the null of a new section, is replaced by an empty one.
    return value.is_array() ? value.get_array() : value.emplace_array();
}

Record& TestGameBuilder::record(const std::string& section) {
    Value& value = stored(section);
    return value.is_object() ? value.get_object() : value.emplace_object();
}

// Holds byte runs by key, apart from the rows in sections_. The scripts of script() go through
// here, while field_cartridge() stores its scripts under the same section name as rows.
PayloadMap& TestGameBuilder::runs(const std::string& name) {
    const auto [found, is_new] = runs_.try_emplace(name);
    if (is_new && base_) {
        const Value entries = base_->read_json(name).value_or(Value());
        const Bytes all = base_->read_blob(name);
        for (const auto& [key, entry] : as_record(entries)) {
            const ByteView run = run_of(all, list_of(as_record(entry), "payload"));
            found->second.set(std::string(key), Bytes(run.begin(), run.end()));
        }
    }
    return found->second;
}

TestGameBuilder& TestGameBuilder::row(const char* name, ContentKind kind, int number,
                                      const Record& fields) {
    refuse_unknown(kind, fields);
    List& rows = list(name);
    // Rows are numbered from 1, so number must be at least 1. Asking for row 3 of an empty list
    // adds three empty records; the third is then filled, while 1 and 2 stay empty.
    while (static_cast<int>(rows.size()) < number) {
        rows.push_back(Record{});
    }
    Value& row = rows[static_cast<std::size_t>(number) - 1];
    // Defaults go in when the row is empty. A row that already has fields, from the base or an
    // earlier call, keeps those that are not named.
    if (as_record(row).empty()) {
        row = default_content(kind);
    }
    for (const auto& [key, value] : fields) {
        row.as_object()[key] = value;
    }
    return *this;
}

TestGameBuilder& TestGameBuilder::species(int number, const Record& fields) {
    return row(RomCache::SPECIES, ContentKind::SPECIES, number, fields);
}

TestGameBuilder& TestGameBuilder::move(int number, const Record& fields) {
    return row(RomCache::MOVES, ContentKind::MOVE, number, fields);
}

TestGameBuilder& TestGameBuilder::item(int number, const Record& fields) {
    return row(RomCache::ITEMS, ContentKind::ITEM, number, fields);
}

TestGameBuilder& TestGameBuilder::trainer(int number, const Record& fields) {
    return row(RomCache::TRAINERS, ContentKind::TRAINER, number, fields);
}

TestGameBuilder& TestGameBuilder::matchup(int attacker, int defender, int multiplier,
                                          bool negated_by_foresight) {
    // Appends without looking for the same pair, so a repeated pair gives two rows in the order of
    // the calls.
    list(RomCache::MATCHUPS)
        .push_back(Record{{"attacker", attacker},
                          {"defender", defender},
                          {"multiplier", multiplier},
                          {"negated_by_foresight", negated_by_foresight}});
    return *this;
}

TestGameBuilder& TestGameBuilder::map(const Record& row) {
    List& maps = list(RomCache::WORLD_MAPS);
    if (base_) { // the country may have had another one there
        const auto* const known = std::ranges::find_if(maps, [&](const Value& map) {
            return int_of(as_record(map), "group") == int_of(row, "group") &&
                   int_of(as_record(map), "number") == int_of(row, "number");
        });
        if (known != maps.end()) {
            maps.erase(known);
        }
    }
    maps.push_back(row);
    return *this;
}

TestGameBuilder& TestGameBuilder::script(int bank, int address, Bytes bytes) {
    runs(RomCache::WORLD_SCRIPTS).set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

TestGameBuilder& TestGameBuilder::text(int bank, int address, Bytes bytes) {
    runs(RomCache::WORLD_TEXT).set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

TestGameBuilder& TestGameBuilder::movement(int bank, int address, Bytes bytes) {
    runs(RomCache::WORLD_MOVEMENTS).set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

// Returns a copy, which comes from the base if no test has replaced that run. A changed copy has
// to be put back with script(), text() or movement().
Bytes TestGameBuilder::code(const std::string& section, int bank, int address) {
    return runs(section).at(pointer_key(bank, address));
}

TestGameBuilder& TestGameBuilder::manifest(std::string_view key, Value value) {
    manifest_[key] = std::move(value);
    return *this;
}

TestGameBuilder& TestGameBuilder::section(const std::string& name, Value value) {
    // Takes the place of the whole section, including rows that were read from the base or added
    // before.
    sections_[name] = std::move(value);
    return *this;
}

TestGameBuilder& TestGameBuilder::file(const std::string& name, const Bytes& indices) {
    files_[name] = indices;
    return *this;
}

RomCache TestGameBuilder::cache() const {
    RomCache cache = base_ ? RomCache::in_memory_over(*base_) : RomCache::in_memory();
    // A section that was merely asked for is written too, since stored() makes an entry for it.
    for (const auto& [name, section] : sections_) {
        if (name == RomCache::WORLD_MAPS) { // which keep their short runs in the row
            cache.write_json(name, section);
        } else {
            cache.write_section(name, section);
        }
    }
    for (const auto& [name, indices] : files_) {
        cache.write_indices(name, indices);
    }
    for (const auto& [name, runs] : runs_) {
        cache.write_payload_map(name, runs);
    }
    cache.write_json(RomCache::MANIFEST, manifest_);
    return cache;
}

TestGame TestGameBuilder::build(CatalogMaker catalogs) const {
    return TestGame(cache(), std::move(catalogs));
}

} // namespace tavrel
