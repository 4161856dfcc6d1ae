#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "game/core/folders.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/overlay/text_overlay.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

/// Game data with all that it needs to live; it behaves like a pointer to its GameData.
class TestGame {
public:
    explicit TestGame(RomCache cache, CatalogMaker catalogs = {});

    GameData* operator->() const { return data_.get(); }
    GameData& operator*() const { return *data_; }

    GameLibrary& library() const { return state_->library; }
    Gen2ContentOverlay& content() const { return *library().content_overlay(); }
    Gen2TextOverlay& texts() const { return *library().text_overlay(); }

private:
    struct State {
        explicit State(CatalogMaker catalogs) : library(folders, facts, std::move(catalogs)) {}
        Folders folders{std::filesystem::path()};
        EditionFacts facts;
        GameLibrary library;
    };

    std::unique_ptr<State> state_;
    std::unique_ptr<GameData> data_;
};

/// Makes game data for a test, without a dump, an import or a disk:
///
///     const TestGame game = TestGameBuilder("quenloe")
///                               .species(25, {{"name", "ZUMBREL"}, {"types", List{23, 23}}})
///                               .move(1, {{"power", 40}})
///                               .build();
///     game->species(25);
///
/// Rows say only what the test is about. The rest comes from the plain rows that mods' content
/// starts from; numbers that are left out are empty rows.
class TestGameBuilder {
public:
    /// The edition decides the generation.
    explicit TestGameBuilder(std::string_view game_id = "belvan");

    // Numbered from 1.
    TestGameBuilder& species(int number, const Record& fields = {});
    TestGameBuilder& move(int number, const Record& fields = {});
    TestGameBuilder& item(int number, const Record& fields = {});
    TestGameBuilder& trainer(int number, const Record& fields = {});

    /// A row of the type chart, in tenths.
    TestGameBuilder& matchup(int attacker, int defender, int multiplier,
                             bool negated_by_foresight = false);

    TestGameBuilder& map(const Record& row);

    // Byte code by its place in the cartridge.
    TestGameBuilder& script(int bank, int address, Bytes bytes);
    TestGameBuilder& text(int bank, int address, Bytes bytes);
    TestGameBuilder& movement(int bank, int address, Bytes bytes);

    /// An entry of the manifest, where the records of most screens stand.
    TestGameBuilder& manifest(std::string_view key, Value value);

    /// A whole section or byte file by its name in RomCache. Lists under "bytes" become byte runs.
    TestGameBuilder& section(const std::string& name, const Value& value);
    TestGameBuilder& file(const std::string& name, const Bytes& indices);

    /// The cache as an import would have left it.
    RomCache cache() const;
    TestGame build(CatalogMaker catalogs = {}) const;

private:
    TestGameBuilder& row(const char* name, ContentKind kind, int number, const Record& fields);

    Record manifest_;
    std::map<std::string, Value> sections_;
    std::map<std::string, Bytes> files_;
    std::map<std::string, List> rows_;
    std::map<std::string, PayloadMap> runs_;
};

} // namespace tavrel
