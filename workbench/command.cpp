/*
 * Turns the text of a command line into values that the commands can use, and finds the cartridge
 * they play. Most of these functions throw a Refusal for text they cannot take, with a message
 * that says what would do. Games asks its library first and falls back on a composed cartridge.
 */
#include "workbench/command.h"

#include <algorithm>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/text.h"
#include "game/rom/rom_registry.h"
#include "journey/traveller.h"

namespace tavrel::workbench {

std::vector<Option> filming(std::vector<Option> own) {
    own.insert(own.end(), {{"--every 30", "keeps one frame in so many, all on one sheet"},
                           {"--from 600", "no frame before that one"},
                           {"--film 64", "so many pictures at most"},
                           {"--columns 8", "so many side by side"},
                           SCALE});
    return own;
}

Button button_or_wait(const std::string& name) {
    const Button button = button_called(name);
    // NONE stands both for no button and for an unknown word, so the text itself has to tell them
    // apart.
    if (button == Button::NONE && name != "wait" && !name.empty()) {
        throw Refusal("There is no button \"" + name +
                      "\": say up, down, left, right, a, b, start or select, or wait.");
    }
    return button;
}

Size size_of(const std::string& text, Size otherwise) {
    const std::vector<std::string> sides = split_text(text, 'x');
    if (text.empty()) {
        return otherwise;
    }
    if (sides.size() != 2) {
        throw Refusal("A size is written like 390x844.");
    }
    const auto side = [&](std::size_t i) {
        // Held between 1 and 8192, so that no side is empty: "0x900" becomes 1 by 900.
        return static_cast<int>(std::clamp<std::int64_t>(number_of_text(sides[i], 0), 1, 8192));
    };
    return {side(0), side(1)};
}

std::optional<Spot> spot_of(const std::string& text) {
    const std::vector<std::string> numbers = split_text(text, ',');
    const std::vector<std::string> map = split_text(numbers[0], '/');
    // "24/3,12,30" falls into three parts, the first of them into two: map 24/3, column 12, row
    // 30. Any other count gives nothing rather than a Refusal, and the caller decides what that
    // means.
    if (map.size() != 2 || numbers.size() != 3) {
        return {};
    }
    const auto number = [](const std::string& digits) {
        return static_cast<int>(number_of_text(digits));
    };
    return Spot{{number(map[0]), number(map[1])}, {number(numbers[1]), number(numbers[2])}};
}

void check_edition(const std::string& id) {
    if (!RomRegistry::row_for(id)) {
        std::vector<std::string> known;
        for (const Edition& edition : RomRegistry::editions()) {
            known.emplace_back(edition.id);
        }
        throw Refusal("There is no edition \"" + id + "\": say " + join_texts(known, ", ") + ".");
    }
}

int Call::number(std::string_view option, int usual, int most) const {
    const std::string text = launch.value_of(option);
    if (text.find_first_not_of("-0123456789") != std::string::npos) {
        throw Refusal(std::string(option) + " takes a number, not \"" + text + "\".");
    }
    // Clamped while still 64 bits wide, so the cast cannot overflow. The usual value is held to
    // the same range, and "-5" becomes 0.
    return static_cast<int>(std::clamp<std::int64_t>(number_of_text(text, usual), 0, most));
}

std::shared_ptr<GameData> Games::called(const std::string& name) {
    // The library goes first, so an edition's name reaches the composed cartridge only when
    // nothing can be opened under it.
    std::shared_ptr<GameData> data = library.open_argument(name);
    if (!data) {
        check_edition(name);
        data = library.open_cache(imported_cartridge(name));
    }
    return data ? data : throw Refusal("\"" + name + "\" cannot be opened.");
}

std::shared_ptr<GameData> Games::any() {
    if (const std::string asked = call.launch.value_of("--game"); !asked.empty()) {
        return called(asked);
    }
    std::shared_ptr<GameData> data = library.open_any();
    return data ? data : library.open_cache(imported_cartridge(RomRegistry::QUENLOE));
}

} // namespace tavrel::workbench
