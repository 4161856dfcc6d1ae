/*
 * Checks the record that read_zumbrel makes of the "ostrin" cartridge: emotions, moods, cries,
 * movements and picture scripts, largely compared as serialized JSON. Two tests read the shared
 * dump as it is. The third overwrites a few rows in a copy and looks at what the reader and the
 * check of the nurse's walk make of them.
 */
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/layout_checks.h"
#include "tests/gen1/kit_dump.h"

namespace tavrel::Gen1Import {
namespace {

class CompanionImport : public testing::Test {
protected:
    // The layout comes from the shared dump whatever ROM is passed, so a changed dump has to keep
    // its tables where they were.
    static Record read(const RomFile& rom) {
        const Value record = read_zumbrel(rom, *KitDump::of("ostrin").layout);
        return as_record(record);
    }
    const KitDump& dump = KitDump::of("ostrin");
};

TEST_F(CompanionImport, TellsHowItAnswers) {
    const Record companion = read(dump.rom());
    const List& emotions = list_of(companion, "emotions");
    ASSERT_EQ(emotions.size(), 34u);
    // The comparison is one of text, so the order of the keys in a row counts too.
    EXPECT_EQ(boost::json::serialize(emotions[28]),
              R"([{"cmd":"text","text":"BROLLYFROG feels\npoorly."},{"cmd":"pcm","value":2},)"
              R"({"cmd":"zumpic","value":14}])");
    EXPECT_EQ(boost::json::serialize(emotions[11]),
              R"([{"cmd":"emote","value":6},{"cmd":"zumpic","value":12}])");
    EXPECT_EQ(boost::json::serialize(as_list(emotions[1])[0]),
              R"({"cmd":"movement","bytes":[0,60,15,23,60,15,23,63]})");
    EXPECT_EQ(boost::json::serialize(list_of(companion, "moods")),
              "[[39,1],[127,2],[128,3],[210,4],[255,5]]");
    EXPECT_EQ(boost::json::serialize(list_of(companion, "happiness").back()), "[255,6,5,2,1,10]");
    EXPECT_EQ(list_of(companion, "cries").size(), 42u);
    EXPECT_GT(int_at(list_of(companion, "cries"), 41), 100);
    EXPECT_EQ(boost::json::serialize(list_of(companion, "nurse_movements")),
              "[[0,54,39,38,52,63],[0,54,52,63],[0,54,51,63]]");
}

TEST_F(CompanionImport, TellsItsPictures) {
    const Record companion = read(dump.rom());
    const Record& pictures = record_of(companion, "zumpic");
    const List& scripts = list_of(pictures, "scripts");
    ASSERT_EQ(scripts.size(), 30u);
    EXPECT_EQ(boost::json::serialize(scripts[0]),
              R"([{"cmd":"loadgfx","value":0},)"
              R"({"cmd":"object","frameset":0,"tile":128,"x":0,"y":0},)"
              R"({"cmd":"run"},{"cmd":"run"},{"cmd":"jump","to":3}])");
    EXPECT_EQ(boost::json::serialize(list_of(pictures, "framesets")[0]), "[[1,20],[2,3],[3,14]]");
    EXPECT_EQ(boost::json::serialize(list_of(pictures, "tilemaps")[0]),
              R"({"rows":0,"columns":0,"tiles":[]})");
    EXPECT_EQ(list_of(as_record(list_of(pictures, "tilemaps")[1]), "tiles").size(), 25u);
    EXPECT_EQ(boost::json::serialize(list_of(pictures, "thunderbolt")),
              "[[2,192],[2,228],[2,192],[2,228]]");
}

TEST_F(CompanionImport, SkipsWhatItDoesNotKnow) {
    const Gen1Layout::LayoutProfile& layout = *dump.layout;
    // KitDump::of hands out one object for all tests, so the changes go into a copy.
    KitDump broken = dump;
    // Follows the first pointer of a table into bank 63: a word of 0x4123 leads to 0xFC000 + 0x123
    // = 0xFC123. It is read from the unchanged dump, so earlier writes cannot move it.
    const auto entry = [&](int table) { return 63 * 0x4000 + dump.rom().u16le(table) % 0x4000; };
    const auto write = [&](int at, const Bytes& bytes) {
        // Overwrites in place and moves nothing, which keeps the layout's offsets valid; the bytes
        // must end inside the dump.
        std::ranges::copy(bytes, broken.bytes.begin() + at);
    };
    // An unknown command, no voice, and a picture; forward jumps lead to the next row.
    write(entry(layout.zumbrel_emotion_table), {8, 2, 255, 5, 3, 255});
    write(entry(layout.zumpic_scripts), {9, 0, 0x7F, 99, 14});
    const Record companion = read(broken.rom());
    // Of 8, 2, 255, 5, 3, 255 only the pair 5, 3 leaves a row, the picture 3.
    EXPECT_EQ(boost::json::serialize(list_of(companion, "emotions")[0]),
              R"([{"cmd":"zumpic","value":3}])");
    // Here a nop keeps its place between the jump and the ret, while the emotion above simply lost
    // what was not known. Jumps name rows by number, so a dropped row would shift their targets.
    EXPECT_EQ(boost::json::serialize(list_of(record_of(companion, "zumpic"), "scripts")[0]),
              R"([{"cmd":"jump","to":1},{"cmd":"nop"},{"cmd":"ret"}])");

    // One byte behind the start of the movements is enough for the check to refuse; rom() is
    // called again below and so sees it.
    write(layout.zumbrel_nurse_movements + 1, {53});
    EXPECT_TRUE(verify_walks_to_nurse(dump.rom(), layout).ok);
    EXPECT_FALSE(verify_walks_to_nurse(broken.rom(), layout).ok);
    // An edition without the companion yields an empty record instead of an error.
    EXPECT_TRUE(as_record(read_zumbrel(KitDump::of("tarsel").rom(), *KitDump::of("tarsel").layout))
                    .empty());
}

} // namespace
} // namespace tavrel::Gen1Import
