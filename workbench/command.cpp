#include "workbench/command.h"

#include <algorithm>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/text.h"
#include "game/rom/rom_registry.h"

namespace tavrel::workbench {

Size size_of(const std::string& text, Size otherwise) {
    const std::vector<std::string> sides = split_text(text, 'x');
    if (sides.size() != 2) {
        return otherwise;
    }
    const auto side = [&](std::size_t i) {
        return static_cast<int>(std::clamp<std::int64_t>(number_of_text(sides[i], 0), 1, 8192));
    };
    return {side(0), side(1)};
}

std::optional<Spot> spot_of(const std::string& text) {
    const std::vector<std::string> numbers = split_text(text, ',');
    const std::vector<std::string> map = split_text(numbers[0], '/');
    if (map.size() != 2 || numbers.size() != 3) {
        return {};
    }
    const auto number = [](const std::string& digits) {
        return static_cast<int>(number_of_text(digits));
    };
    return Spot{{number(map[0]), number(map[1])}, {number(numbers[1]), number(numbers[2])}};
}

int Call::number(std::string_view option, int usual, int most) const {
    return static_cast<int>(
        std::clamp<std::int64_t>(number_of_text(launch.value_of(option), usual), 0, most));
}

std::shared_ptr<GameData> Games::called(const std::string& name) {
    std::shared_ptr<GameData> data = library.open_argument(name);
    if (!data && RomRegistry::row_for(name)) {
        data = library.open_cache(imported_cartridge(name));
    }
    return data ? data : throw Refusal("There is no game \"" + name + "\".");
}

std::shared_ptr<GameData> Games::any() {
    if (const std::string asked = call.launch.value_of("--game"); !asked.empty()) {
        return called(asked);
    }
    std::shared_ptr<GameData> data = library.open_any();
    return data ? data : library.open_cache(imported_cartridge(RomRegistry::QUENLOE));
}

} // namespace tavrel::workbench
