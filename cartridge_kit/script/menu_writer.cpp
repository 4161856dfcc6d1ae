/*
 * Turns the settings and options of a menu into bytes: a header with the frame, the data it points
 * to, and the options' strings. The strings are encoded before anything is written, because the
 * frame's size follows from the longest. The block is touched after all checks have passed, so a
 * refused menu leaves nothing half written in it.
 */
#include "cartridge_kit/script/menu_writer.h"

#include <algorithm>

#include "cartridge_kit/script/text_encoder.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr int SCREEN_WIDTH = 20, SCREEN_HEIGHT = 18, MOST_OPTIONS = 32;
constexpr int KEEPS_BACKGROUND = 0x40;                        // of the header
constexpr int CURSOR = 0x80, WRAP = 0x20, MUST_CHOOSE = 0x01; // of the data

} // namespace

Result write_menu(KitBlock& block, const std::string& label,
                  std::span<const std::string_view> settings, std::span<const Statement> options) {
    int left = 0, top = 0, columns = 1, flags = CURSOR;
    for (auto word = settings.begin(); word != settings.end(); ++word) {
        // Steps on to the next word itself, so the loop goes on behind the number. The clamp keeps
        // a huge number within an int, and -1 is refused further down.
        const auto number = [&] {
            const bool there = ++word != settings.end();
            return there ? static_cast<int>(std::clamp<std::int64_t>(number_of_text(*word, -1), -1,
                                                                     MOST_OPTIONS))
                         : -1;
        };
        if (*word == "at" && settings.end() - word > 2) {
            left = number();
            top = number();
        } else if (*word == "columns" && settings.end() - word > 1) {
            columns = number();
        } else if (*word == "wrap") {
            flags |= WRAP;
        } else if (*word == "must_choose") {
            flags |= MUST_CHOOSE;
        } else {
            return Result::refusal(
                "a menu knows \"at LEFT TOP\", \"columns N\", \"wrap\" and "
                "\"must_choose\"");
        }
    }
    const int count = static_cast<int>(options.size());
    // The columns are tested before the division, which must not meet a 0.
    if (count == 0 || count > MOST_OPTIONS || columns < 1 || count % columns != 0) {
        return Result::refusal("a menu has 1 to 32 options, and its rows are all full");
    }

    Bytes strings;
    int longest = 0;
    for (const Statement& option : options) {
        const EncodedText text = encode_string(option.text);
        if (!text.ok) {
            return text;
        }
        strings.insert(strings.end(), text.bytes.begin(), text.bytes.end());
        longest = std::max(longest, static_cast<int>(text.bytes.size()) - 1);
    }
    const int spacing = longest + 2; // a gap and the cursor's column
    const int rows = count / columns;
    // Four options in 2 columns at 0 0, the longest 5 wide, give a spacing of 7, right = 0 + 2 + 7
    // + 5 = 14 and bottom = 5.
    const int right = left + 2 + (columns - 1) * spacing + longest;
    const int bottom = top + 2 * rows + 1;
    if (left < 0 || top < 0 || right >= SCREEN_WIDTH || bottom >= SCREEN_HEIGHT) {
        return Result::refusal("this menu does not fit on the screen");
    }

    const std::string data = label + ".data", texts = label + ".options";
    block.add({KEEPS_BACKGROUND, top, left, bottom, right});
    block.add_near(data);
    block.add(1); // the cursor begins on the first option
    block.mark(data);
    block.add(flags);
    if (columns == 1) {
        block.add(count);
    } else {
        // Each fits in half a byte, as the screen leaves room for at most 8 rows and 9 columns.
        // Four options in 2 columns give 0x22.
        block.add({rows << 4 | columns, spacing});
        block.add_far(texts);
        block.add({0, 0, 0}); // no routine
        block.mark(texts);
    }
    block.add(strings);
    return {};
}

} // namespace tavrel
