/*
 * Gathers rows, sections, pixel files and byte code in maps by name and writes them into a
 * RomCache in memory, from which TestGame opens its data. Setters return the builder, so calls can
 * be chained. A numbered row, section, file or manifest entry that is set again replaces the
 * earlier one, while matchups and maps are appended. cache() and build() leave the builder as it
 * was, so it can be changed further and used again.
 */
#include "cartridge_kit/data/test_game.h"

#include "game/data/overlay/content_rules.h"
#include "game/gen2/script/world_script.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

using Gen2WorldScript::pointer_key;

// state_ is declared before data_, so the library exists when the cache is opened and outlives the
// data when a TestGame is destroyed. As the state lies on the heap, its address stays the same
// when the TestGame is moved.
TestGame::TestGame(RomCache cache, CatalogMaker catalogs)
    : state_(std::make_unique<State>(std::move(catalogs))),
      data_(state_->library.open_cache(std::move(cache))) {}

// These are ordinary entries, so a test can replace each of them through manifest(). Changing
// "game_id" there does not work out "generation" anew.
TestGameBuilder::TestGameBuilder(std::string_view game_id)
    : manifest_{{"format_version", RomCache::FORMAT_VERSION},
                {"game_id", game_id},
                {"sha1", std::string(40, '0')},
                {"generation", RomRegistry::generation_for(game_id)},
                {"complete", true}} {}

TestGameBuilder& TestGameBuilder::row(const char* name, ContentKind kind, int number,
                                      const Record& fields) {
    List& rows = rows_[name];
    // Row n lies at index n - 1. With an empty table, number 25 makes 25 rows, of which 24 stay
    // empty; a later number 3 fills its place without moving the others. Numbers must be 1 or
    // more, which nothing checks here.
    while (static_cast<int>(rows.size()) < number) {
        rows.push_back(Record{});
    }
    // The defaults come first and the given fields go over them. A second call for the same number
    // starts from the defaults again, not from the row of the first call.
    Record row = default_content(kind);
    for (const auto& [key, value] : fields) {
        row[key] = value;
    }
    rows[static_cast<std::size_t>(number) - 1] = std::move(row);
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
    // A multiplier of 20 doubles the damage, being in tenths. The same pair given twice makes two
    // rows.
    rows_[RomCache::MATCHUPS].push_back(Record{{"attacker", attacker},
                                               {"defender", defender},
                                               {"multiplier", multiplier},
                                               {"negated_by_foresight", negated_by_foresight}});
    return *this;
}

TestGameBuilder& TestGameBuilder::map(const Record& row) {
    rows_[RomCache::WORLD_MAPS].push_back(row);
    return *this;
}

TestGameBuilder& TestGameBuilder::script(int bank, int address, Bytes bytes) {
    // Scripts, texts and movements have separate maps, so one of each may stand at the same bank
    // and address.
    runs_[RomCache::WORLD_SCRIPTS].set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

TestGameBuilder& TestGameBuilder::text(int bank, int address, Bytes bytes) {
    runs_[RomCache::WORLD_TEXT].set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

TestGameBuilder& TestGameBuilder::movement(int bank, int address, Bytes bytes) {
    runs_[RomCache::WORLD_MOVEMENTS].set(pointer_key(bank, address), std::move(bytes));
    return *this;
}

TestGameBuilder& TestGameBuilder::manifest(std::string_view key, Value value) {
    manifest_[key] = std::move(value);
    return *this;
}

TestGameBuilder& TestGameBuilder::section(const std::string& name, const Value& value) {
    sections_[name] = value;
    return *this;
}

TestGameBuilder& TestGameBuilder::file(const std::string& name, const Bytes& indices) {
    files_[name] = indices;
    return *this;
}

RomCache TestGameBuilder::cache() const {
    RomCache cache = RomCache::in_memory();
    for (const auto& [name, value] : sections_) {
        cache.write_section(name, value);
    }
    for (const auto& [name, indices] : files_) {
        cache.write_indices(name, indices);
    }
    // A table gets its entry on first use, so a game without trainers has no trainer table at all,
    // rather than an empty one.
    for (const auto& [name, rows] : rows_) {
        cache.write_json(name, rows);
    }
    for (const auto& [name, runs] : runs_) {
        cache.write_payload_map(name, runs);
    }
    // The manifest, which calls the cache complete, is written after all the rest.
    cache.write_json(RomCache::MANIFEST, manifest_);
    return cache;
}

TestGame TestGameBuilder::build(CatalogMaker catalogs) const {
    return TestGame(cache(), std::move(catalogs));
}

} // namespace tavrel
