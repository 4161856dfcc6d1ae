/*
 * Finds and decodes single texts, either directly at an offset or through a stub that points
 * elsewhere. read_text_at does the decoding for both ways, while the start menu's descriptions are
 * plain terminated strings and are walked separately. The two tables pair each text's key with the
 * layout field that holds its offset, so import and checks go through the same list.
 */
#include "game/gen2/importer/texts/text_reader.h"

#include "game/gen2/layout/texts/service_texts.h"
#include "game/import/text/gen2_text.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

using MenuText = LayoutProfile::MenuText;
using Speech = LayoutProfile::IntroText;

// The key names the text in the imported record and, behind "menu_text.", its expected wording in
// the layout. Renaming one here changes both.
constexpr PackText PACK_TEXTS[] = {
    {"hollick_no_time", &MenuText::hollick_no_time},
    {"no_mon", &MenuText::no_mon},
    {"toss_ask", &MenuText::toss_ask},
    {"toss_ask_quantity", &MenuText::toss_ask_quantity},
    {"toss_threw", &MenuText::toss_threw},
    {"escape_rope", &MenuText::escape_rope},
    {"dowsel_nearby", &MenuText::dowsel_nearby},
    {"dowsel_nope", &MenuText::dowsel_nope},
    {"sacred_ash", &MenuText::sacred_ash},
    {"spritzel", &MenuText::spritzel},
    {"cant_get_off_bike", &MenuText::cant_get_off_bike},
    {"got_on_bike", &MenuText::got_on_bike},
    {"got_off_bike", &MenuText::got_off_bike},
    {"coin_case", &MenuText::coin_case},
    {"blue_card", &MenuText::blue_card},
    {"sent_trophy_home", &MenuText::sent_trophy_home},
};

// The 1 at hollick_7 is its skip: the check compares its opening one byte later than for the
// others.
constexpr IntroText INTRO_TEXTS[] = {
    {"hollick_1", &Speech::hollick_1}, {"hollick_2", &Speech::hollick_2},
    {"hollick_4", &Speech::hollick_4}, {"hollick_5", &Speech::hollick_5},
    {"hollick_6", &Speech::hollick_6}, {"hollick_7", &Speech::hollick_7, 1},
    {"gender", &Speech::gender},
};

} // namespace

std::string read_hollick_text(const RomFile& rom, std::int64_t stub) {
    // The bounds come first, as the command byte and the three bytes behind it are read without
    // another test.
    if (!rom.in_bounds(stub, HOLLICK_TEXT_STUB_SIZE) || rom.u8(stub) != Gen2TextStream::TX_FAR) {
        return {};
    }
    // The command is followed by the address, low byte first, and then the bank. The bytes $34 $52
    // $1C lead to linear($1C, $5234).
    const int target = RomFile::linear(rom.u8(stub + 3), rom.u16le(stub + 1));
    return read_text_at(rom, target, HOLLICK_TEXT_MAX_BYTES).value_or(std::string());
}

Record read_stub_texts(const RomFile& rom, std::span<const std::string_view> names,
                       const std::function<int(std::string_view name)>& stub_of) {
    Record texts;
    for (const std::string_view name : names) {
        // A text that does not read is stored as an empty string, so each name still has its
        // entry.
        texts[name] = read_hollick_text(rom, stub_of(name));
    }
    return texts;
}

Result check_all_read(const Record& texts, std::string_view whose,
                      const std::function<int(std::string_view name)>& place_of) {
    for (const auto& [name, text] : texts) {
        // The place is asked for before the test, so that it is the latest one read if this text
        // is refused.
        if (place_of) {
            place_of(name);
        }
        if (as_text(text).empty()) {
            return Result::refusal(std::string(whose) + " " + std::string(name) +
                                   " text did not decode.");
        }
    }
    return {};
}

std::optional<std::string> read_text_at(const RomFile& rom, std::int64_t offset, int max_bytes) {
    // The decoder gets a view of max_bytes that starts at the text, hence position 0. The view
    // keeps a text without an end from running on through the ROM.
    DecodedText text = Gen2TextStream::decode(rom.view(offset, max_bytes), 0,
                                              Gen2TextStream::in_words(rom.words()));
    return text.ok ? std::optional(std::move(text.text)) : std::nullopt;
}

std::vector<std::string> read_menu_descriptions(const RomFile& rom, const LayoutProfile& layout) {
    std::vector<std::string> descriptions;
    std::int64_t at = layout.menu_text.descriptions;
    while (descriptions.size() < MENU_DESCRIPTION_COUNT) {
        // The end lies behind the terminator. A start outside the ROM gives end == at, which the
        // next test turns into a failure.
        const std::int64_t end =
            rom.in_bounds(at) ? Gen2Text::terminated_end(rom.bytes(), at, MENU_DESCRIPTION_MAX)
                              : at;
        // A string that fills the whole maximum counts as having no terminator. One bad string
        // discards those already read.
        if (end <= at || end - at >= MENU_DESCRIPTION_MAX) {
            return {};
        }
        // The terminator is not decoded: with at 100 and end 106, five bytes are read and the next
        // string starts at 106.
        descriptions.push_back(Gen2Text::decode(rom, at, end - at - 1));
        at = end;
    }
    return descriptions;
}

std::span<const PackText> pack_texts() {
    return PACK_TEXTS;
}

std::span<const IntroText> intro_texts() {
    return INTRO_TEXTS;
}

} // namespace tavrel::Gen2Import
