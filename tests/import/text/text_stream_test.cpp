/*
 * Follows text streams, in which commands and strings alternate, from raw bytes to text ready for
 * display. decode() writes private-use characters for breaks, pauses and sounds, and markers such
 * as <PLAYER> for values it does not know. filled() and fill_context() put values in place of such
 * markers, and split_sounds() takes the sounds out and notes where they were. A TextContext
 * carries the generation, the known values and the lookup for far texts, so the same bytes can
 * read differently in another context.
 */
#include <gtest/gtest.h>

#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"

namespace tavrel {
namespace {

using namespace Gen2TextStream;

// Sets no values, so names and memory stay markers in the decoded text.
TextContext generation(int number) {
    TextContext context;
    context.generation = number;
    return context;
}

TEST(TextStream, RunsItsCommands) {
    struct Case {
        const char* what;
        Bytes data;
        std::string gen2, gen1;
        bool prompt;
        // Counts what was read including the terminator: the first case has five bytes but ends
        // with 0x57 after four.
        int bytes;
    };
    const Case cases[] = {
        {"a string that ends the text", {0x00, 0x87, 0x88, 0x57, 0x80}, "HI", "HI", false, 4},
        {"a string that waits", {0x00, 0x87, 0x88, 0x58}, "HI", "HI", true, 4},
        {"0x57 ends unprompted, whatever came before",
         {0x06, 0x00, 0x57},
         "\uE000",
         "\uE000",
         false,
         3},
        {"commands after a string", {0x00, 0x87, 0x50, 0x06, 0x50}, "H\uE000", "H\uE000", true, 5},
        {"breaks",
         {0x00, 0x4F, 0x51, 0x55, 0x4B, 0x4C, 0x50, 0x05, 0x07, 0x0A, 0x50},
         "\n\uE000\uE001\uE001\uE002\n\uE002\uE007",
         "\n\uE000\uE001\uE001\uE002\n\uE002\uE007",
         false,
         11},
        {"names",
         {0x00, 0x52, 0x53, 0x49, 0x5A, 0x57},
         "<PLAYER><RIVAL><MOM><USER>",
         "<PLAYER><RIVAL>\n<USER>",
         false,
         6},
        {"memory",
         {0x01, 0x73, 0xD0, 0x02, 0x0A, 0xD1, 0x43, 0x09, 0x0B, 0xD1, 0x12, 0x50},
         "<RAM_D073><NUM_D10A><NUM_D10B>",
         "<RAM_D073><NUM_D10A><NUM_D10B>",
         false,
         12},
        {"commands that print nothing", {0x03, 1, 2, 0x04, 1, 2, 3, 4, 0x50}, "", "", false, 9},
        {"dots", {0x0C, 3, 0x50}, "………", "………", false, 3},
        {"sounds",
         {0x0B, 0x13, 0x50},
         "\uE004\uE100\uE004\uE12C",
         "\uE004\uE186\uE004\uE198",
         false,
         3},
        {"the day, or a cry", {0x15, 0x50}, "SUNDAY", "\uE005\uE112", false, 2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        for (const int gen : {1, 2}) {
            const DecodedText decoded = decode(c.data, 0, generation(gen));
            EXPECT_TRUE(decoded.ok);
            EXPECT_EQ(decoded.text, gen == 1 ? c.gen1 : c.gen2);
            EXPECT_EQ(decoded.prompt, c.prompt);
            EXPECT_EQ(decoded.bytes, c.bytes);
            EXPECT_FALSE(decoded.stop);
        }
    }
}

TEST(TextStream, SaysWhatIsWrong) {
    struct Case {
        Bytes data;
        int generation;
        const char *reason, *text;
        // The byte that was not understood, or -1 if the trouble was something else.
        int command;
    };
    // The text read up to the fault is kept, such as the "A" of a string without an end. The same
    // four bytes starting with 0x17 are a far text in generation 1 and an unknown command in
    // generation 2. Far texts stay unresolved here because the context has no lookup.
    const Case cases[] = {
        {{}, 2, "missing_text", "", -1},
        {{0x05}, 2, "missing_text_terminator", "\n", -1},
        {{0x00, 0x80}, 2, "missing_text_terminator", "A", -1},
        {{0x01, 0x73}, 2, "truncated_text_ram", "", -1},
        {{0x14}, 2, "truncated_text_buffer", "", -1},
        {{0x0C}, 1, "truncated_text_dots", "", -1},
        {{0x02, 0, 0}, 2, "truncated_text_command", "", -1},
        {{0x04, 0, 0, 0}, 1, "truncated_text_command", "", -1},
        {{0x16, 0, 0x40}, 2, "truncated_text_far", "", -1},
        {{0x16, 0, 0x40, 1}, 2, "text_far_unresolved", "", -1},
        {{0x17, 0, 0x40, 1}, 1, "text_far_unresolved", "", -1},
        {{0x17, 0, 0x40, 1}, 2, "unknown_text_command", "", 0x17},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.reason);
        const DecodedText decoded = decode(c.data, 0, generation(c.generation));
        EXPECT_FALSE(decoded.ok);
        EXPECT_EQ(decoded.reason, c.reason);
        EXPECT_EQ(decoded.text, c.text);
        EXPECT_EQ(decoded.command, c.command);
    }
    // A start outside the data, on either side, is reported as a missing terminator;
    // "missing_text" is the answer for empty data.
    EXPECT_EQ(decode(Bytes{0x50}, 7).reason, "missing_text_terminator");
    EXPECT_EQ(decode(Bytes{0x50}, -7).reason, "missing_text_terminator");
}

TEST(TextStream, TakesValuesFromTheGame) {
    TextContext context;
    context.player = "ANNA";
    // An empty name counts as unknown to decode(), so its marker stays in the text.
    context.rival = "";
    context.ram[0xD073] = "POTION";
    context.buffers[2] = "two";
    // Weekdays wrap after seven: 8 is 1, Monday.
    context.weekday = 8;
    const Bytes data = {0x00, 0x14, 0x53, 0x50, 0x01, 0x73, 0xD0, 0x14, 2, 0x14, 3, 0x15, 0x50};
    EXPECT_EQ(decode(data, 0, context).text, "ANNA<RIVAL>POTIONtwo<BUFFER_3>MONDAY");

    // In generation 1 the byte 0x14 is a cry instead of a buffer, and its number depends on the
    // edition.
    context.generation = 1;
    EXPECT_EQ(decode(Bytes{0x14, 0x50}, 0, context).text, sound_token(30, CRY_MARK));
    context.ostrin = true;
    EXPECT_EQ(decode(Bytes{0x14, 0x50}, 0, context).text, sound_token(25, CRY_MARK));
}

TEST(TextStream, FollowsFarTexts) {
    // Far texts with three different ends: one that waits, one that stops at 0x08, and one with an
    // unknown command. The fourth, below, calls itself.
    const Bytes waits = {0x00, 0x81, 0x58}, code = {0x00, 0x82, 0x50, 0x08}, broken = {0x05, 0x40};
    const Bytes again = {0x16, 4, 0, 0, 0x50};
    TextContext context;
    // Addresses 1 to 4 are only keys here. The views point into the local byte arrays, which
    // therefore have to outlive every decode().
    context.far = [&](BankedAddress at) -> ByteView {
        return at.address == 1   ? waits
               : at.address == 2 ? code
               : at.address == 3 ? broken
               : at.address == 4 ? again
                                 : ByteView{};
    };
    const auto text_with = [&](std::uint8_t far) {
        // "A", the far text, then "D". After 0x16 come two address bytes and the bank.
        return decode(Bytes{0x00, 0x80, 0x50, 0x16, far, 0, 0, 0x00, 0x83, 0x50, 0x50}, 0, context);
    };
    DecodedText decoded = text_with(1);
    EXPECT_EQ(decoded.text, "ABD");
    EXPECT_TRUE(decoded.prompt);
    // Only the outer stream is counted, not the bytes of the far text. The prompt set by the far
    // text outlasts the "D" after it.
    EXPECT_EQ(decoded.bytes, 11);

    decoded = text_with(2);
    // The stop ends the outer text as well, so "D" is missing and 7 bytes are counted: 3 for the
    // string and 4 for the far command.
    EXPECT_EQ(decoded.text, "AC");
    EXPECT_TRUE(decoded.ok && decoded.stop);
    EXPECT_EQ(decoded.bytes, 7);

    decoded = text_with(3);
    EXPECT_EQ(decoded.text, "A\n");
    EXPECT_EQ(decoded.reason, "unknown_text_command");

    EXPECT_EQ(text_with(4).reason, "text_far_too_deep");
}

// Four levels of far texts, each calling the next a thousand times, would never end.
TEST(TextStream, EndsWhateverItIsGiven) {
    std::vector<Bytes> levels(5);
    for (std::uint8_t next = 1; next < levels.size(); ++next) {
        // The first four levels get the calls, the fifth only a terminator. That makes 1000 to the
        // fourth power calls without printing anything, so a limit on the length of the text alone
        // would not end it.
        for (int i = 0; i < 1000; ++i) {
            levels[next - 1u].insert(levels[next - 1u].end(), {0x16, next, 0, 0});
        }
    }
    for (Bytes& level : levels) {
        level.push_back(0x50);
    }
    TextContext context;
    context.far = [&](BankedAddress at) -> ByteView {
        return levels[static_cast<std::size_t>(at.address)];
    };
    EXPECT_EQ(decode(levels[0], 0, context).reason, "text_too_long");

    // Each pair 0x0C, 0x0C prints twelve dots of three UTF-8 bytes. One pass over these 65536
    // bytes would give 32768 times 36, or 1179648 bytes, so the limit has to hold within a single
    // text too.
    levels[4].assign(1 << 16, 0x0C);
    EXPECT_LT(decode(levels[0], 0, context).text.size(), 1u << 17);
}

TEST(TextStream, RunsOutOfADump) {
    Bytes dump(2 * RomFile::BANK_SIZE, 0x50);
    dump[0] = 0xFE;
    // The first far text lies in the last two bytes of bank 1 and ends exactly with the dump. The
    // second names bank 7, which a dump of two banks does not have, but address 0x0002 is read
    // from bank 0 regardless.
    const Bytes text = {0x17, 0xFE, 0x7F, 0x01, 0x17, 0x02, 0x00, 0x07, 0x14, 0x50};
    std::ranges::copy(text, dump.begin() + 0x10);
    dump[2] = 0x07;
    dump[0x7FFE] = 0x00;
    dump[0x7FFF] = 0x58;
    const RomFile rom = RomFile::from_bytes(dump, std::string(RomRegistry::OSTRIN));

    const DecodedText decoded = Gen1Text::decode_stream(rom, 0x10);
    EXPECT_EQ(decoded.text, "\uE002\uE005\uE119") << "low addresses always lie in bank 0";
    EXPECT_TRUE(decoded.prompt);

    // A text that begins with 0xFE here is a script and not a string, so it is reported with that
    // byte as the command.
    const DecodedText script = Gen1Text::decode_stream(rom, 0);
    EXPECT_EQ(script.reason, "text_script");
    EXPECT_EQ(script.command, 0xFE);
    EXPECT_FALSE(Gen1Text::decode_stream(rom, dump.size()).ok);
}

TEST(TextStream, FillsMarkersOnce) {
    struct Case {
        std::string_view text;
        std::vector<Filling> values;
        std::string_view filled;
    };
    // Markers with an address take the values in order. Numbered ones count within their kind and
    // stay at the last: of A, B and 7, <RAM_3> gives B and <NUM_2> gives 7. With some values
    // given, a spare %s becomes empty; with none, the markers stay. Text put in is not searched
    // again, so a player named "<RIVAL>" does not become "B". "<CD" stands for every marker that
    // begins with it.
    const Case cases[] = {
        {"<RAM_D073>, <NUM_D073>, <RAM_D074>", {"A", 7, "B"}, "A, 7, B"},
        {"<RAM_1> <RAM_2> <RAM_3> <NUM_1> <NUM_2>", {"A", "B", 7}, "A B B 7 7"},
        {"%s: %d%s", {"<RAM_1>", 7}, "<RAM_1>: 7"},
        {"<RAM_D073> <NUM_1> %s <RAM_", {}, "<RAM_D073> <NUM_1> %s <RAM_"},
        {"<PLAYER>, <RIVAL>, <CD49> <CD50> < <player>", {"A"}, "<RIVAL>, B, C C < <player>"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(
            filled(c.text, c.values, {{"<PLAYER>", "<RIVAL>"}, {"<RIVAL>", "B"}, {"<CD", "C"}}),
            c.filled);
    }

    TextContext context;
    context.player = "<RAM_D073>";
    context.mom = "";
    context.ram[0xD073] = "AN UNUSUALLY LONG NAME";
    context.ram[0xD074] = "";
    context.decimals[0xD073] = "7";
    context.buffers[12] = "B";
    // Here an empty value that was set, like the mom's, removes its marker, while the rival, never
    // set, keeps it. Buffer numbers are decimal, so <BUFFER_C> and the lone "<" are left as they
    // are.
    EXPECT_EQ(
        fill_context("<PLAYER><MOM><RIVAL><RAM_D073><RAM_D074><NUM_D073><BUFFER_12><BUFFER_C><",
                     context),
        "<RAM_D073><RIVAL>AN UNUSUALLY LONG NAME7B<BUFFER_C><");
}

TEST(TextStream, TakesSoundsOutOfAText) {
    const std::string text = "é" + sound_token(1) + "B" + std::string(PAUSE_MARK) +
                             sound_token(25, CRY_MARK) + sound_token(2, PLAY_MARK) +
                             std::string(SOUND_MARK);
    const SplitText split = split_sounds(text);
    // A sound mark with no number behind it is not a sound and stays in the text.
    EXPECT_EQ(split.text, "éB" + std::string(SOUND_MARK));
    // Positions count characters of the text without sounds, not bytes: "é" is two bytes long, yet
    // the sound after it is at 1. The pause is a beat but not a sound.
    const TextBeat sound{1, false, 1, false, true}, pause{2, true}, cry{2, false, 25, true, true},
        play{2, false, 2, false, false};
    EXPECT_EQ(split.sounds, (std::vector{sound, cry, play}));
    EXPECT_EQ(split.beats, (std::vector{sound, pause, cry, play}));
    EXPECT_EQ(strip_sounds("plain"), "plain");

    // Day numbers wrap on both sides, -1 to the sixth and 7 to 0, and the name comes without its
    // "DAY".
    EXPECT_EQ(weekday_name(-1), "SATUR");
    EXPECT_EQ(weekday_name(7), "SUN");
}

} // namespace
} // namespace tavrel
