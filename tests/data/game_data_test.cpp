/*
 * Checks that an imported cartridge is found, opened and shared by GameLibrary, and that GameData
 * keeps its answers steady for those who hold it. The library tests write real caches into a
 * temporary folder through Imported, whose digest must be in the EditionFacts before an edition
 * can be opened. The later tests mostly build a game in one go with TestGameBuilder, then try odd
 * content, mod overlays or a stored catalogue on it.
 */
#include "game/data/game_data.h"

#include <gtest/gtest.h>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "game/data/world/sound_data.h"
#include "game/rom/edition_facts.h"
#include "test_game/test_game.h"

namespace tavrel {

// Declared outside the unnamed namespace so that it is tavrel::Gen2WorldCatalog, the type that
// CatalogMaker's functions return; inside, the name would mean a different type.
class Gen2WorldCatalog {
public:
    int made = 0;
};

namespace {

/// An imported cartridge on disk, with an edition whose digest is known.
class Imported {
public:
    // The id's own text plays the cartridge: its SHA-1 goes into the cache directory and into the
    // facts, so both agree. Constructing it twice with one id writes to the same directory.
    Imported(const Folders& folders, EditionFacts& facts, const char* id, int generation)
        : cache(RomCache::directory_for(folders, id, sha1_of(bytes_of(id)))) {
        facts.add(id, {{"sha1", sha1_of(bytes_of(id))}});
        EXPECT_TRUE(cache.prepare());
        EXPECT_TRUE(cache.write_json(RomCache::SPECIES, List{Record{{"name", id}}}));
        Record manifest{
            {"format_version", RomCache::FORMAT_VERSION}, {"game_id", id}, {"complete", true}};
        // A second-generation manifest leaves the key out, which lets the test below check that a
        // missing generation is read as 2.
        if (generation != 2) {
            manifest["generation"] = generation;
        }
        EXPECT_TRUE(cache.write_json(RomCache::MANIFEST, manifest));
    }

    RomCache cache;
};

TEST(GameLibrary, OpensWhatIsImportedAndUsable) {
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    EditionFacts facts;
    GameLibrary library(folders, facts);
    EXPECT_EQ(library.open("corrith"), nullptr) << "nobody knows this edition's digest";
    EXPECT_EQ(library.open_any(), nullptr);

    Imported third(folders, facts, "falvik", 3);
    EXPECT_EQ(library.open_any(), nullptr) << "the third generation cannot be played";
    // Opening by name works for the third generation; it is open_any() that passes it over.
    EXPECT_EQ(library.open("falvik")->generation(), 3);

    Imported second(folders, facts, "corrith", 2);
    Imported first(folders, facts, "miravo", 1);
    const auto data = library.open("corrith");
    ASSERT_NE(data, nullptr);
    EXPECT_EQ(data->id(), "corrith");
    EXPECT_EQ(data->generation(), 2) << "its manifest names no generation";
    EXPECT_EQ(data->directory(), second.cache.directory());
    // The first-generation edition is chosen, although corrith was imported before it and is
    // already open.
    EXPECT_EQ(library.open_any()->id(), "miravo");
    EXPECT_EQ(library.open_argument(text_of_path(first.cache.directory()))->id(), "miravo");
    EXPECT_EQ(library.open_argument("corrith")->id(), "corrith");

    // An open looks at the manifest again: this one lacks game_id and complete, so corrith is
    // refused even though data still holds the opened game.
    ASSERT_TRUE(second.cache.write_json(RomCache::MANIFEST, Record{{"format_version", 200}}));
    EXPECT_EQ(library.open("corrith"), nullptr);
}

TEST(GameLibrary, SharesWhatIsOpenUntilItsCacheChanges) {
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    EditionFacts facts;
    GameLibrary library(folders, facts);
    // Each call writes the cache afresh into the same directory, with the same content.
    const auto import = [&] { return Imported(folders, facts, "belvan", 2).cache; };
    RomCache cache = import();
    const auto data = library.open("belvan");
    ASSERT_TRUE(data);
    EXPECT_EQ(library.open("belvan"), data);
    EXPECT_EQ(library.open_any(), data);
    import();
    // Nothing differs in the new import but the writing itself, and that is enough to end the
    // sharing.
    EXPECT_NE(library.open("belvan"), data);
    EXPECT_EQ(data->creatures().species_count(), 1) << "whoever has it keeps it";

    // With the manifest intact, the loss of the species file shows only on opening. That makes the
    // order matter: a library that has not tried calls the cache USABLE, and one whose open()
    // failed remembers it as DAMAGED.
    std::filesystem::remove(cache.directory() / RomCache::SPECIES);
    EXPECT_TRUE(GameLibrary(folders, facts).state("belvan") == CacheState::USABLE);
    GameLibrary later(folders, facts);
    EXPECT_FALSE(later.open("belvan"));
    EXPECT_EQ(later.state("belvan"), CacheState::DAMAGED);
    EXPECT_TRUE(cache.remove());
    EXPECT_EQ(library.state("belvan"), CacheState::MISSING);
    EXPECT_FALSE(library.open("belvan"));
}

TEST(GameData, ReadsEachSectionOnce) {
    const TemporaryFolder folder;
    const Folders folders = folder.folders();
    EditionFacts facts;
    GameLibrary library(folders, facts);
    Imported cartridge(folders, facts, "belvan", 2);
    RomCache& cache = cartridge.cache;
    ASSERT_TRUE(cache.write_json(RomCache::WORLD_FRUIT_TREES, List{7}));
    ASSERT_TRUE(cache.write_indices(RomCache::world_tile(3), Bytes{1, 2}));

    const auto data = library.open("belvan");
    // Trees are counted from 1, so number 1 is the first entry of the list.
    EXPECT_EQ(data->facilities().fruit_tree_item(1), 7);
    EXPECT_EQ(data->facilities().mart(0).size(), 0u);
    const ByteView tiles = data->tilesets().world_tileset_indices(3);
    EXPECT_TRUE(data->tilesets().world_tileset_indices(4).empty());

    // From here the files change under the open game, and the answers must stay the old ones.
    ASSERT_TRUE(cache.write_json(RomCache::WORLD_FRUIT_TREES, List{8}));
    ASSERT_TRUE(cache.write_json(RomCache::WORLD_MARTS, Record{{"marts", List{Record{}}}}));
    ASSERT_TRUE(cache.write_json(RomCache::SPECIES, List{}));
    ASSERT_TRUE(cache.write_indices(RomCache::world_tile(4), Bytes{1}));
    EXPECT_EQ(data->facilities().fruit_tree_item(1), 7);
    EXPECT_EQ(data->facilities().mart(0).size(), 0u) << "what was missing at first stays so";
    // creatures() was not called before the species file was emptied, so the 1 shows that species
    // are read at opening.
    EXPECT_EQ(data->creatures().species_count(), 1);
    EXPECT_TRUE(data->tilesets().world_tileset_indices(4).empty());
    EXPECT_EQ(data->tilesets().world_tileset_indices(3).data(), tiles.data())
        << "one buffer for all";
}

TEST(GameData, SurvivesACacheOfNonsense) {
    const Value values[] = {Record{{"a", 1}}, List{3, "x", List{}, nullptr}, -5, "text", nullptr};
    for (const char* id : {"tarsel", "quenloe", "falvik"}) {
        for (const Value& value : values) {
            TestGameBuilder builder(id);
            for (const char* name :
                 {RomCache::SPECIES, RomCache::MOVES, RomCache::TMHM_MOVES, RomCache::TYPES,
                  RomCache::MATCHUPS, RomCache::TRAINERS, RomCache::WORLD_MAPS,
                  RomCache::WORLD_SCRIPTS, RomCache::WORLD_TILESETS, RomCache::WORLD_ENCOUNTERS,
                  RomCache::WORLD_AUDIO, RomCache::BATTLE_ANIMS, RomCache::OVERWORLD_SPRITES,
                  RomCache::PIC_ANIMS, RomCache::WORLD_ROOFS}) {
                builder.section(name, value);
            }
            for (const char* key : {"atlases", "title", "town_map", "credits", "odd_eggs"}) {
                builder.manifest(key, value);
            }
            const TestGame game = builder.build();
            // Below the range, around its start and far above it; 1 << 30 is large enough that
            // doubling it overflows a 32-bit int, so an index must be checked before it is
            // multiplied.
            for (const int number : {-1, 0, 1, 2, 1 << 30}) {
                // The results do not matter: the lookups pass if none of them crashes or throws.
                game->creatures().moves_at_level(number, 50);
                game->creatures().palette(number, true);
                game->types().type(number);
                game->types().type_matchup(number, number);
                game->trainers().trainer_party(number);
                game->pictures().species_pic(number);
                game->maps().world_map(number, number);
                game->maps().world_script_at(number, number);
                game->gen3_field().map({number, number});
                game->encounters().wild_table(WildMethod::GRASS, {number, number});
                game->encounters().fishing_group(number);
                game->facilities().phone_contact(number);
                game->sounds().cry(number);
                game->animations().battle_anim_object(number);
                game->sprites().overworld_sprite(number);
                game->pictures().pic_animation(number);
                game->gen3_field().object_graphics(number);
                game->gen3_field().tileset({}, true);
                game->town_map().landmark_name(number);
                game->cinema().credits_palette(number, number);
                game->household().odd_egg_mon(number);
            }
            game->maps().world_script_keys();
            EXPECT_NE(game->sounds().audio_assets(), nullptr);
        }
    }
}

TEST(GameData, ShowsTheChangesOfModsAtOnce) {
    const TestGame game = TestGameBuilder().item(5, {{"name", "BALL"}}).build();
    EXPECT_FALSE(game->has_content_overlay());
    const SharedRecord before = game->items().item_record(5);
    // This reference is held across the patch, which must change the row in place and not move it.
    const Item& item = game->items().item(5);
    EXPECT_EQ(item.name, "BALL");
    ASSERT_TRUE(game.content().patch("item", "mod", 5, {{"name", "ORB"}}));
    const SharedRecord patched = game->items().item_record(5);
    EXPECT_EQ(text_of(*patched, "name"), "ORB");
    EXPECT_EQ(game->items().item_record(5), patched) << "merged once, not for every reader";
    // The record fetched earlier keeps the old name, so the patch makes a merged copy instead of
    // writing into it.
    EXPECT_EQ(text_of(*before, "name"), "BALL");
    EXPECT_EQ(game->content_revision(), 1);
    EXPECT_EQ(game->items().item(5).name, "ORB");
    EXPECT_EQ(&item, &game->items().item(5)) << "rows stay where they are";

    ASSERT_TRUE(game.content().define("item", "mod", 300, {{"name", "NEW"}}));
    EXPECT_EQ(game->items().item(300).name, "NEW");
    // Number 300 can be read, yet the count covers only the cartridge's own items.
    EXPECT_EQ(game->items().item_count(), 5);

    auto own = std::make_shared<Gen2ContentOverlay>();
    ASSERT_TRUE(own->patch("check", "progression", 7, {{"item", 3}}));
    ASSERT_TRUE(own->patch("item", "progression", 5, {{"name", "KEY"}}));
    game->set_content_overlay(own);
    EXPECT_EQ(game->items().item(5).name, "KEY");
    const auto check = std::make_shared<const Record>(Record{{"item", 1}, {"map", 2}});
    // The patch replaces item 1 by 3 and leaves map 2, the key it does not name.
    EXPECT_EQ(*game->overlaid_check(7, check), (Record{{"item", 3}, {"map", 2}}));
    // Without a patch the very same pointer comes back, not a copy.
    EXPECT_EQ(game->overlaid_check(-1, check), check);
    // The overlay is shared, so a patch made after set_content_overlay() counts too. No item 999
    // exists, and the change is dropped instead of being handed on.
    ASSERT_TRUE(own->patch("check", "progression", 7, {{"item", 999}}));
    const auto ball = std::make_shared<const Record>(Record{{"item", 5}});
    EXPECT_EQ(*game->overlaid_check(7, ball), *ball) << "nobody can be given the other one";

    game->set_content_overlay(nullptr);
    EXPECT_EQ(game->items().item(5).name, "BALL");
}

TEST(GameData, KeepsItsCatalogueInTheCache) {
    using Shared = std::shared_ptr<const Gen2WorldCatalog>;
    int built = 0;
    // The three functions read a stored catalogue, build one, and turn one into the value to
    // store. Reading returns null for any version but 6, which is the sign to build.
    const CatalogMaker maker{
        [](const GameData&, const Value& stored) {
            return int_of(as_record(stored), "version") == 6
                       ? std::make_shared<const Gen2WorldCatalog>()
                       : Shared();
        },
        [&built](const GameData&) {
            ++built;
            return std::make_shared<const Gen2WorldCatalog>();
        },
        [](const Gen2WorldCatalog&) {
            return Value(Record{{"version", 6}});
        },
    };
    // Version 5 is refused, so the first game builds and stores version 6, and a second game on
    // the same cache only reads.
    const RomCache cache =
        TestGameBuilder().section(RomCache::WORLD_CATALOG, Record{{"version", 5}}).cache();
    const TestGame first(cache, maker);
    EXPECT_NE(first->catalog(), nullptr);
    EXPECT_EQ(first->catalog(), first->catalog());
    EXPECT_EQ(built, 1) << "the stored one was out of date";
    EXPECT_NE(TestGame(cache, maker)->catalog(), nullptr);
    EXPECT_EQ(built, 1) << "the new one was stored";
    // Without a maker there is no catalogue, even with a current one in the cache.
    EXPECT_EQ(TestGame(cache)->catalog(), nullptr);
}

} // namespace
} // namespace tavrel
