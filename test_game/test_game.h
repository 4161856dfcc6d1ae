#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {

/// Game data with all that it needs to live; it behaves like a pointer to its GameData.
class TestGame {
public:
    explicit TestGame(RomCache cache, CatalogMaker catalogs = {});
    TestGame(TestGame&&) noexcept;
    TestGame& operator=(TestGame&&) noexcept;
    ~TestGame();

    GameData* operator->() const { return data_.get(); }
    GameData& operator*() const { return *data_; }

    GameLibrary& library() const;
    Gen2ContentOverlay& content() const { return *library().content_overlay(); }
    Gen2TextOverlay& texts() const { return *library().text_overlay(); }

private:
    struct State;

    std::unique_ptr<State> state_;
    std::unique_ptr<GameData> data_;
};

/// Makes game data for a test, without a dump, an import or a disk:
///
///     TestGameBuilder cartridge("quenloe");
///     cartridge.species(25, {{"name", "ZUMBREL"}, {"types", List{23, 23}}});
///     add_map(cartridge, town);                      // test_maps.h
///     const auto at = add_scripts(cartridge, lines); // test_scripts.h
///     const TestGame game = cartridge.build();
///     game->creatures().species(25);
///
/// Rows say only what the test is about. The rest comes from the plain rows that mods' content
/// starts from; numbers that are left out do not exist. on_country() starts from a whole cartridge
/// instead.
///
/// Each topic has a header of its own beside this one, with functions that take the builder. Write
/// another for whatever your tests need and lack: stored rows are there to be added to.
class TestGameBuilder {
public:
    /// The edition decides the generation.
    explicit TestGameBuilder(std::string_view game_id = "belvan");

    /// Starts from our country on a cartridge of the first two generations: every species, move,
    /// item, text, menu, sound and picture is there under its number, for the test to change. The
    /// first one of each edition takes a test program some tenths of a second.
    static TestGameBuilder on_country(std::string_view game_id = "quenloe");

    const std::string& id() const { return id_; }
    int generation() const;

    // Numbered from 1. A field that no such row has is refused.
    TestGameBuilder& species(int number, const Record& fields = {});
    TestGameBuilder& move(int number, const Record& fields = {});
    TestGameBuilder& item(int number, const Record& fields = {});
    TestGameBuilder& trainer(int number, const Record& fields = {});

    /// A row of the type chart, in tenths.
    TestGameBuilder& matchup(int attacker, int defender, int multiplier,
                             bool negated_by_foresight = false);

    /// A stored map. test_maps.h draws maps and names their fields.
    TestGameBuilder& map(const Record& row);

    // Byte code by its place in the cartridge.
    TestGameBuilder& script(int bank, int address, Bytes bytes);
    TestGameBuilder& text(int bank, int address, Bytes bytes);
    TestGameBuilder& movement(int bank, int address, Bytes bytes);

    /// An entry of the manifest, where the records of most screens stand.
    TestGameBuilder& manifest(std::string_view key, Value value);

    /// A whole section or byte file by its name in RomCache. Lists under "bytes" become byte runs.
    TestGameBuilder& section(const std::string& name, Value value);
    TestGameBuilder& file(const std::string& name, const Bytes& indices);

    // What a section holds so far, to add to. Byte runs stand in its rows as lists under "bytes".
    List& list(const std::string& section);
    Record& record(const std::string& section);
    Record& manifest() { return manifest_; }

    /// The bytes that a script, text or movement section holds for a place.
    Bytes code(const std::string& section, int bank, int address);

    /// The cache as an import would have left it.
    RomCache cache() const;
    TestGame build(CatalogMaker catalogs = {}) const;

private:
    TestGameBuilder(std::string_view game_id, const RomCache& base);
    TestGameBuilder& row(const char* name, ContentKind kind, int number, const Record& fields);
    Value& stored(const std::string& section);
    PayloadMap& runs(const std::string& section);

    std::string id_;
    std::optional<RomCache> base_;
    Record manifest_;
    std::map<std::string, Value> sections_;
    std::map<std::string, Bytes> files_;
    std::map<std::string, PayloadMap> runs_;
};

} // namespace tavrel
