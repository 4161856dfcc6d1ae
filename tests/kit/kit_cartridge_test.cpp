/*
 * Checks that named blocks of bytes become a cartridge: that they find room, that pointers between
 * them are filled in, and that a bad plan is answered with a message. A test fills a KitCartridge
 * or Gen2Kit with place(), calls compose() when everything is placed, and reads the dump back.
 * Blocks refer to one another by name, so a name may be used before its block is placed. With
 * Gen2Kit, names that begin with @ are tied to fields of the layout in which the program looks
 * things up.
 */
#include "cartridge_kit/kit_cartridge.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/kit_header.h"
#include "game/core/files/folders.h"
#include "game/gen2/layout/layouts.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_header.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {
namespace {

using testing::HasSubstr;

// A failed compose() is reported with its message, but the test goes on, since EXPECT does not
// stop it.
RomFile rom_of(const ComposedCartridge& cartridge) {
    EXPECT_TRUE(cartridge.ok) << cartridge.message;
    return RomFile::from_bytes(cartridge.dump, cartridge.id);
}

/// A block of so many equal bytes.
KitBlock bytes(int count, std::uint8_t value = 0xEE) {
    return KitBlock(Bytes(static_cast<std::size_t>(count), value));
}

TEST(KitCartridge, FillsInWhereThingsLie) {
    KitCartridge kit("belvan");
    KitBlock table;
    // The references take 2 + 2 + 3 + 5 = 12 bytes, so item is marked at offset 12, where the 1
    // lies. The second pointer aims two bytes past the mark, at the 3.
    table.add_near("item");
    table.add_near("item", 2);
    table.add_far("elsewhere");
    table.add_text_stub("elsewhere");
    table.mark("item");
    table.add({1, 2, 3});
    kit.place("table", std::move(table), Place::in_bank(5));
    kit.place("elsewhere", bytes(4, 0x77), Place::at(BankedAddress{9, 0x4123}));
    kit.place("fixed", bytes(1), Place::at(0x3000));
    KitBlock low;
    low.add_address("fixed");
    kit.place("low", std::move(low), Place::right_behind("elsewhere", 3));
    const RomFile rom = rom_of(kit.compose());

    // Nothing else is placed in bank 5, so the table begins it. Its first pointer reads $400C;
    // linear with bank 0 leaves the offset 12, which start then carries into bank 5.
    const int start = 5 * 0x4000;
    EXPECT_EQ(rom.u8(start + RomFile::linear(0, rom.u16le(start))), 1);
    EXPECT_EQ(rom.u8(start + RomFile::linear(0, rom.u16le(start + 2))), 3);
    EXPECT_EQ(rom.far_pointer(start + 4), (BankedAddress{9, 0x4123}));
    // A text stub is five bytes: $16, the address with its low byte first, the bank, and $50 at
    // the end.
    EXPECT_EQ(rom.slice(start + 7, 5), (Bytes{0x16, 0x23, 0x41, 9, 0x50}));
    EXPECT_EQ(rom.u8(9 * 0x4000 + 0x123), 0x77);
    // The four bytes of elsewhere end before $4127, and the gap of 3 puts low at $412A. Its
    // pointer from bank 9 to $3000 needs no bank, unlike one to another switched bank.
    EXPECT_EQ(rom.u16le(9 * 0x4000 + 0x123 + 4 + 3), 0x3000) << "the first bank is seen as it is";
}

TEST(KitCartridge, BlocksFitHoweverTheyCome) {
    KitCartridge kit("tarsel");
    // Of 64 banks these leave the first, the last, which is shorter, and one each for the rest.
    for (int i = 0; i < 60; ++i) {
        // A small and a large block take 16000 of the 16384 bytes in a bank. Two small ones
        // together would use up the room that a large one needs, so the order of placing must not
        // decide who shares a bank.
        kit.place("small " + std::to_string(i), bytes(6000));
        kit.place("large " + std::to_string(i), bytes(10000));
    }
    kit.place("first", bytes(9000), Place::in_bank_of("second"));
    kit.place("second", bytes(7000));
    // This is bank 1, filled from $5000 to $6F3F. The 4096 bytes before it and the 4288 behind it
    // are too few for the smallest other block, so the whole bank is spent.
    kit.place("pinned", bytes(8000), Place::at(0x5000));
    const RomFile rom = rom_of(kit.compose());
    // Blocks that overlapped would share some $EE bytes, and the count would fall below the sum of
    // their sizes.
    const auto taken = std::ranges::count(rom.bytes(), 0xEE);
    EXPECT_EQ(taken, 60 * 16000 + 16000 + 8000) << "nothing lies on something else";
    EXPECT_EQ(rom.slice(rom.size() - 1024, 1024), Bytes(1024)) << "the end stays free";
    EXPECT_EQ(std::ranges::count(rom.view(0, 0x4000), 0xEE), 0) << "and so does the first bank";
}

TEST(KitCartridge, SaysWhatDoesNotFit) {
    // The function builds a plan with one fault, and problem is a part of the message that must
    // come back for it.
    struct Case {
        const char* problem;
        std::function<void(KitCartridge&)> write;
    };
    const Case cases[] = {
        {"big (17000 bytes) do not fit into any of 127 banks",
         [](KitCartridge& kit) { kit.place("big", bytes(17000)); }},
        {"b, a (17000 bytes) do not fit into bank 7, where at most 16384",
         [](KitCartridge& kit) {
             // Where a goes depends on b, so the two are weighed together: 8000 + 9000 = 17000
             // bytes against the 16384 of bank 7.
             kit.place("a", bytes(8000), Place::in_bank_of("b"));
             kit.place("b", bytes(9000), Place::in_bank(7));
         }},
        {"b (20 bytes) does not fit at $400A: a lies there.",
         [](KitCartridge& kit) {
             // From $4000, 20 bytes reach to $4013, so $400A is already taken.
             kit.place("a", bytes(20), Place::at(0x4000));
             kit.place("b", bytes(20), Place::at(0x400A));
         }},
        {"a (20 bytes) does not fit at $7FF0: the bank ends there.",
         [](KitCartridge& kit) { kit.place("a", bytes(20), Place::at(0x7FF0)); }},
        {"No bank suits",
         [](KitCartridge& kit) {
             kit.place("a", bytes(1), Place::in_bank(3));
             kit.place("b", bytes(1), Place::at(0x8000));
             // Behind a means bank 3, and beside b means bank 2, as 0x8000 / 0x4000 = 2. Both
             // wishes are possible alone but not together.
             kit.place("c", bytes(1), Place{.behind = "a", .beside = "b"});
         }},
        {"a wants to lie by b, which does not exist.",
         [](KitCartridge& kit) { kit.place("a", bytes(1), Place::right_behind("b")); }},
        {"lies behind itself.",
         [](KitCartridge& kit) {
             // Neither block has a place from which the other could be reckoned, so the circle
             // must be noticed instead of followed for ever.
             kit.place("a", bytes(1), Place::right_behind("b"));
             kit.place("b", bytes(1), Place::right_behind("a"));
         }},
        {"Two things are called a.",
         [](KitCartridge& kit) {
             kit.place("a", bytes(1));
             kit.place("a", bytes(1));
         }},
        {"a points to nowhere, which does not exist.",
         [](KitCartridge& kit) {
             KitBlock block;
             block.add_far("nowhere");
             kit.place("a", std::move(block));
         }},
        {"a in bank 1 points to b in bank 2, but says no bank.",
         [](KitCartridge& kit) {
             // A near pointer is two bytes of address with no bank. Read while bank 1 is switched
             // in, it would lead to whatever bank 1 has there and not to b.
             KitBlock block;
             block.add_near("b");
             kit.place("a", std::move(block), Place::in_bank(1));
             kit.place("b", bytes(1), Place::in_bank(2));
         }},
        {"The country has no file none.txt.", [](KitCartridge& kit) { kit.country("none.txt"); }},
    };
    for (const Case& c : cases) {
        KitCartridge kit("belvan");
        c.write(kit);
        const ComposedCartridge cartridge = kit.compose();
        EXPECT_FALSE(cartridge.ok);
        EXPECT_THAT(cartridge.message, HasSubstr(c.problem));
        EXPECT_FALSE(cartridge.write("/nowhere").ok);
    }
}

TEST(KitCartridge, TheProgramTakesItForAnyOtherDump) {
    Gen2Kit kit("corrith");
    write_header(kit, "SMALL COUNTRY");
    // After compose() the layout field holds this block's offset in the dump, and the name is gone
    // from the open places. Layout places that got no block stay in that list.
    kit.place("@velldex.gfx", bytes(10), Place::at(0x12345));
    kit.expect_text("name", "OURS");
    const ComposedCartridge cartridge = kit.compose();
    ASSERT_TRUE(cartridge.ok) << cartridge.message;
    EXPECT_EQ(kit.layout.velldex.gfx, 0x12345);
    EXPECT_THAT(cartridge.open_places, testing::Contains("copyright.string"))
        << "where another dump has it says nothing here";
    EXPECT_THAT(cartridge.open_places, testing::Not(testing::Contains("velldex.gfx")));

    const TemporaryFolder folder;
    // EditionFacts is built from this folder, so the cartridge must be written first. The facts
    // beside the dump are what let identify() and open_verified() recognise it.
    ASSERT_TRUE(cartridge.write(folder.path()).ok);
    const EditionFacts facts(folder.folders());
    const auto path = folder.path() / "corrith.vkc";
    EXPECT_EQ(RomVerifier::identify(path, facts).message, "Corrith (USA/Europe)");
    EXPECT_EQ(int_of(record_of(*facts.layout("corrith"), "velldex"), "gfx"), 0x12345);
    EXPECT_EQ(text_of(facts.texts("corrith"), "name"), "OURS");

    const auto rom = RomFile::open_verified(path, facts);
    ASSERT_TRUE(rom);
    // Both checksums are computed anew from the file as it was read and compared with the stored
    // ones, so they must have been stored for the bytes as they finally lie.
    const RomHeader header = RomHeader::parse(*rom);
    EXPECT_EQ(header.title, "SMALL COUNTRY");
    EXPECT_EQ(header.declared_rom_size(), rom->size());
    EXPECT_EQ(header.header_checksum, RomHeader::compute_header_checksum(*rom));
    EXPECT_EQ(header.global_checksum, RomHeader::compute_global_checksum(*rom));
}

// An unknown name behind the @ is refused and not taken for an ordinary block, as a slip in
// spelling would otherwise leave the real place empty. A place whose address is fixed in the
// program may not be moved either: $8000 is not $E8DB2.
TEST(Gen2Kit, LayoutPlacesAreSpeltAndLieAsTheProgramKnowsThem) {
    Gen2Kit unknown("belvan"), moved("belvan");
    unknown.place("@velldecks.gfx", bytes(1));
    EXPECT_THAT(unknown.compose().message, HasSubstr("no place called velldecks.gfx."));
    moved.place("@wave_samples", bytes(1), Place::at(0x8000));
    EXPECT_THAT(moved.compose().message, HasSubstr("every program looks for it at $E8DB2"));
}

TEST(Gen2Kit, PicturePointersLeadToPictures) {
    struct Case {
        const char* id;
        // The bank where the picture lies, and the byte that a picture pointer holds for it. A
        // stored value of -1 says that no byte stands for this bank, and then compose() must fail.
        int bank, stored;
    };
    const Case cases[] = {{"belvan", 31, 19}, {"corrith", 32, 20}, {"belvan", 46, 31},
                          {"belvan", 18, 18}, {"quenloe", 73, 19}, {"belvan", 20, -1},
                          {"quenloe", 53, -1}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.bank);
        Gen2Kit kit(c.id);
        KitBlock pointer;
        pointer.add_far_picture("picture");
        kit.place("pointer", std::move(pointer), Place::at(0x4000));
        kit.place("picture", bytes(8), Place::in_bank(c.bank));
        const ComposedCartridge cartridge = kit.compose();
        EXPECT_EQ(cartridge.ok, c.stored >= 0);
        if (cartridge.ok) {
            // The pointer begins with its bank byte. In belvan a picture in bank 31 is stored as
            // 19, and fix_pic_bank(19) must lead back to 31.
            EXPECT_EQ(cartridge.dump[0x4000], c.stored);
            EXPECT_EQ(Gen2Layout::fix_pic_bank(kit.layout, c.stored), c.bank);
        }
        // The comparison counts as 1 or 0, so a bank that can be stored is offered exactly once
        // and another one not at all.
        EXPECT_EQ(std::ranges::count(kit.picture_place().banks, c.bank), c.stored >= 0);
    }
}

TEST(Gen2Kit, TheWholeCartridgeIsTheSameEachTime) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        const ComposedCartridge cartridge = compose_gen2(id);
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        EXPECT_THAT(cartridge.open_places, testing::IsEmpty()) << id;
        // The second cartridge is composed from scratch. Facts that hung on chance or on an
        // unsettled order would differ here.
        EXPECT_EQ(cartridge.facts, compose_gen2(id).facts);
    }
}

} // namespace
} // namespace tavrel
