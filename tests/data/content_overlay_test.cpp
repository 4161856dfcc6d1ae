/*
 * Exercises the layer in which mods, each under an owner's name, patch rows of the cartridge or
 * define new ones. A call is checked first and answered with a reason and a detail when refused;
 * an accepted one claims the row for its owner and raises the revision. Resolving takes the
 * cartridge's row from the caller and gives back either that same row or a new one with the
 * changes laid over it. Rows are released by owner, or by owner and kind, while a reset drops
 * everything.
 */
#include "game/data/overlay/content_overlay.h"

#include <gtest/gtest.h>

#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

// Each call makes a new object, even for equal contents. Some tests rely on that, as they compare
// the pointers of rows and not their fields.
SharedRecord shared(Record row) {
    return std::make_shared<const Record>(std::move(row));
}

// Gives a pixel list with one shade throughout, so that only its length can be right or wrong.
List shades(int count, int shade = 1) {
    return List(static_cast<std::size_t>(count), Value(shade));
}

TEST(ContentOverlay, RefusesWhatCannotBeUsed) {
    struct Case {
        const char* call;
        const char* kind;
        std::int64_t number;
        Record fields;
        const char *reason, *detail;
    };
    const Record name{{"name", "X"}};
    // Tiles and count are given apart so that one of them can be wrong alone. With 8 tiles a side,
    // 64 * 64 = 4096 indices fit, so the tiles are at fault; 2 tiles a side need 16 * 16 = 256, so
    // 255 is one short.
    const auto pic = [](int tiles, int count) {
        return Record{{"pic", Record{{"tiles", tiles}, {"indices", shades(count)}}}};
    };
    // The creatures themselves are sound, so a refusal can only come from the size of the party.
    const auto trainer = [](std::size_t size) {
        const Record mon{{"species", 16}, {"level", 5}};
        return Record{{"trainers", List{Record{{"party", List(size, mon)}}}}};
    };
    // Many numbers lie right beside a limit. Species 255 cannot be defined, while a later test
    // defines 256; patches of species, moves and types are refused at 0 or 256. An icon of 511
    // indices is one short of the 512 accepted further down, and a party may be neither empty nor
    // 7 strong.
    const Case cases[] = {
        {"define", "species", 255, name, "reserved_content_number", "species 255"},
        {"define", "matchup", 300, name, "content_kind_is_patch_only", "matchup"},
        {"define", "weather", 300, name, "unknown_content_kind", "weather"},
        {"patch", "species", 0, name, "not_a_cartridge_number", "species 0"},
        {"patch", "move", 256, name, "not_a_cartridge_number", "move 256"},
        {"patch", "type", 256, name, "not_a_cartridge_number", "type 256"},
        {"patch", "check", -1, name, "not_a_table_row", "check -1"},
        {"patch", "check", 5, {{"level", 120}}, "invalid_check_level", "120"},
        {"patch", "item", 5, {}, "empty_content_patch", "item"},
        {"patch",
         "species",
         5,
         {{"name", std::string(101, 'A')}},
         "invalid_content_name",
         "101 letters"},
        {"patch", "species", 5, {{"icon", 39}}, "invalid_content_icon", "icon 39"},
        {"patch", "species", 5, {{"icon", "big"}}, "invalid_content_icon", "species icon"},
        {"patch",
         "species",
         5,
         {{"icon", Record{{"indices", shades(511)}}}},
         "invalid_content_icon",
         "custom icon"},
        {"patch", "species", 5, {{"pics", 3}}, "invalid_content_pic", "species pics"},
        {"patch", "trainer", 5, trainer(0), "invalid_trainer_party", "a party of 0 creatures"},
        {"define", "trainer", 300, trainer(7), "invalid_trainer_party", "a party of 7 creatures"},
        {"patch",
         "trainer",
         5,
         {{"trainers", List{Record{{"party", List{Record{{"level", 5}}}}}}}},
         "invalid_trainer_party",
         "a creature without a species"},
        {"patch", "trainer", 5, pic(8, 4096), "invalid_content_pic", "pic tiles 8"},
        {"patch", "trainer", 5, pic(2, 255), "invalid_content_pic", "pic indices"},
        {"patch", "item", 5, {{"field_move", 33}}, "invalid_content_field_move", "move 33"},
        {"patch",
         "item",
         5,
         {{"evolution", Record{{"method", 1}}}},
         "invalid_content_evolution",
         "method 1"},
        {"patch", "type", 5, {{"name", ""}}, "invalid_content_type", "type name"},
        {"patch",
         "type",
         5,
         {{"physical", 1}},
         "invalid_content_type",
         "physical must be true or false"},
        {"patch",
         "matchup",
         5,
         {{"negated_by_foresight", true}},
         "invalid_type_matchup",
         "multiplier is missing"},
        {"patch", "matchup", 5, {{"multiplier", 256}}, "invalid_type_matchup", "multiplier 256"},
    };
    // One overlay serves all cases, so anything a refused call left behind would show in the
    // checks after the loop.
    Gen2ContentOverlay overlay;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.detail);
        // The call is a plain character pointer. Without std::string the comparison would be
        // between addresses and not between texts.
        const ContentResult result = c.call == std::string("define")
                                         ? overlay.define(c.kind, "mod", c.number, c.fields)
                                         : overlay.patch(c.kind, "mod", c.number, c.fields);
        EXPECT_FALSE(result);
        EXPECT_EQ(result.reason, c.reason);
        EXPECT_EQ(result.detail, c.detail);
    }
    EXPECT_TRUE(overlay.is_empty());
    EXPECT_EQ(overlay.revision(), 0);
    // What was refused claimed nothing.
    EXPECT_TRUE(overlay.patch("item", "other", 5, {{"evolution", Record{}}}));
}

TEST(ContentOverlay, GivesEachRowOneOwner) {
    Gen2ContentOverlay overlay;
    // The answer to an accepted call carries neither reason nor detail.
    EXPECT_EQ(overlay.patch("item", "a", 5, {{"price", 1}}).to_record(),
              parsed_record(R"({"ok": true, "kind": "item", "number": 5})"));
    // A row is owned as a whole. The detail names the owner first and the refused mod second.
    const ContentResult refused = overlay.patch("item", "b", 5, {{"price", 2}});
    EXPECT_EQ(refused.reason, "duplicate_content");
    EXPECT_EQ(refused.detail, "item 5: a and b");

    // The owner's next patch takes the place of its first, it does not add to it.
    EXPECT_TRUE(overlay.patch("item", "a", 5, {{"name", "NUGGET"}}));
    // The price of 1 went with the first patch, so the cartridge's 100 shows through again.
    const SharedRecord row =
        overlay.resolve(ContentKind::ITEM, 5, shared({{"name", "?"}, {"price", 100}}));
    EXPECT_EQ(*row, parsed_record(R"({"name": "NUGGET", "price": 100})"));
    EXPECT_EQ(overlay.owner_of(ContentKind::ITEM, 5), "a");
}

TEST(ContentOverlay, LaysPatchesOverRowsAndDefinesNewOnes) {
    Gen2ContentOverlay overlay;
    // Nested records merge field by field, so "hp" survives beside the new "speed". Lists are
    // replaced whole, and fields unknown to the base are added.
    ASSERT_TRUE(overlay.patch(
        "species", "a", 3, parsed_record(R"({"stats": {"speed": 90}, "types": [3], "new": 1})")));
    const SharedRecord base =
        shared(parsed_record(R"({"stats": {"hp": 50, "speed": 40}, "types": [1, 2]})"));
    EXPECT_EQ(*overlay.resolve(ContentKind::SPECIES, 3, base),
              parsed_record(R"({"stats": {"hp": 50, "speed": 90}, "types": [3], "new": 1})"));
    EXPECT_EQ(int_of(record_of(*base, "stats"), "speed"), 40) << "the cartridge's row is as it was";
    // An empty base means that the cartridge has no such row, and a patch cannot bring one into
    // being.
    EXPECT_TRUE(overlay.resolve(ContentKind::SPECIES, 3, shared({}))->empty());
    // Without a patch for that kind, the caller's own pointer comes back and nothing is copied.
    EXPECT_EQ(overlay.resolve(ContentKind::MOVE, 3, base), base);

    // The number passed to define beats the one in the fields, so the row says 256 and not 7.
    // Fields left out get a default, such as 255 for the catch rate.
    ASSERT_TRUE(
        overlay.define("species", "a", 256, parsed_record(R"({"name": "PUP", "number": 7})")));
    const SharedRecord pup = overlay.resolve(ContentKind::SPECIES, 256, shared({}));
    EXPECT_EQ(text_of(*pup, "name"), "PUP");
    EXPECT_EQ(int_of(*pup, "number"), 256);
    EXPECT_EQ(int_of(*pup, "catch_rate"), 255);
    EXPECT_EQ(overlay.defined_numbers(ContentKind::SPECIES), (std::vector{256}));
}

TEST(ContentOverlay, KeepsPicturesBesideTheirRows) {
    Gen2ContentOverlay overlay;
    // The indices are taken out of the row and kept as bytes, found by kind, number and name. The
    // row keeps only the small fields, such as the tiles.
    ASSERT_TRUE(overlay.define(
        "species", "a", 300,
        {{"pics", Record{{"front", Record{{"tiles", 2}, {"indices", shades(256, 3)}}}}},
         {"icon", Record{{"indices", shades(512, 2)}}}}));
    const SharedRecord row = overlay.resolve(ContentKind::SPECIES, 300, shared({}));
    EXPECT_EQ(record_of(record_of(*row, "pics"), "front"), parsed_record(R"({"tiles": 2})"));
    EXPECT_EQ(*overlay.picture(ContentKind::SPECIES, 300, "front"), Bytes(256, 3));
    EXPECT_EQ(*overlay.picture(ContentKind::SPECIES, 300, "icon"), Bytes(512, 2));
    // A picture that was not given is a null pointer, so callers have to check before they read
    // through it.
    EXPECT_EQ(overlay.picture(ContentKind::SPECIES, 300, "back"), nullptr);
}

TEST(ContentOverlay, ReleasesRowsOfAnOwner) {
    Gen2ContentOverlay overlay;
    // Equality with this pointer below means that a row is unpatched; any other pointer means that
    // something was laid over it.
    const SharedRecord base = shared({{"name", "?"}});
    ASSERT_TRUE(overlay.patch("item", "a", 5, {{"name", "A"}}));
    ASSERT_TRUE(overlay.patch("move", "a", 5, {{"name", "A"}}));
    ASSERT_TRUE(overlay.define("item", "a", 256, {{"name", "A"}}));
    ASSERT_TRUE(overlay.patch("item", "b", 6, {{"name", "B"}}));
    // Taken before its owner is cleared, to show at the end that the row outlives both the release
    // and the reset.
    const SharedRecord held = overlay.resolve(ContentKind::ITEM, 256, base);

    // This releases only patches, only of one owner and only of one kind: the move patch and the
    // defined item 256 both stay.
    overlay.clear_patches("a", ContentKind::ITEM);
    EXPECT_EQ(overlay.resolve(ContentKind::ITEM, 5, base), base);
    EXPECT_NE(overlay.resolve(ContentKind::MOVE, 5, base), base);
    EXPECT_TRUE(overlay.defines(ContentKind::ITEM, 256));

    // Clearing the owner takes the rest, definitions included, but leaves the other owner's item
    // 6.
    overlay.clear_owner("a");
    EXPECT_EQ(overlay.resolve(ContentKind::MOVE, 5, base), base);
    EXPECT_FALSE(overlay.defines(ContentKind::ITEM, 256));
    EXPECT_NE(overlay.resolve(ContentKind::ITEM, 6, base), base);

    overlay.clear_owner("b");
    EXPECT_FALSE(overlay.is_empty()) << "only a reset makes it empty again";
    // Four accepted calls and three clearings make 7. Releasing rows counts as a change as much as
    // adding them does, and so does the reset that follows.
    EXPECT_EQ(overlay.revision(), 7);
    overlay.reset();
    EXPECT_TRUE(overlay.is_empty());
    EXPECT_EQ(overlay.revision(), 8);
    EXPECT_EQ(text_of(*held, "name"), "A") << "whoever holds a row keeps it";
}

TEST(ContentOverlay, PacksNumbersOfTables) {
    // The table's number stands above two parts of one byte each: 131072 + 768 + 4 = 131844. A
    // part of 256 would spill into the table's place, so it gives -1, as does an unknown table.
    EXPECT_EQ(Gen2ContentOverlay::encounter_number("swarm_grass", 3, 4), 2 * 65536 + 3 * 256 + 4);
    EXPECT_EQ(Gen2ContentOverlay::encounter_number("water", 3, 4), -1);
    EXPECT_EQ(Gen2ContentOverlay::encounter_number("grass", 256, 4), -1);
    // The first type fills the upper 32 bits and the second the lower, here 2^33 + 3. The shift
    // needs a 64-bit 2, since an int cannot be shifted that far. Negative types and a second type
    // from 2^31 on give -1.
    EXPECT_EQ(Gen2ContentOverlay::matchup_number(2, 3), (std::int64_t{2} << 32) + 3);
    EXPECT_EQ(Gen2ContentOverlay::matchup_number(-1, 3), -1);
    EXPECT_EQ(Gen2ContentOverlay::matchup_number(1, std::int64_t{1} << 31), -1);
}

} // namespace
} // namespace tavrel
