#include "game/world/menus/shops/mart_visit.h"

#include <algorithm>
#include <span>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {
namespace {

/// How a text of the clerk ends.
enum class Ending {
    CLICK, ///< by a press that is heard
    ARROW, ///< by one that is not
    PRESS, ///< the same, and nothing asks for it
    NONE,  ///< by itself
};

struct ClerkLine {
    std::string_view slot;
    Ending ending;
    bool stays = false; ///< under the list that opens next
};

/// In what the clerks of the two generations differ.
struct ClerkHabits {
    std::span<const ClerkLine> lines;
    Ending others; ///< all other texts
};

constexpr ClerkLine FIRST_LINES[] = {
    {"thanks", Ending::CLICK},         {"no_money", Ending::CLICK},
    {"pack_full", Ending::CLICK},      {"bag_empty", Ending::CLICK},
    {"cant_buy", Ending::CLICK},       {"come_again", Ending::ARROW},
    {"buy_intro", Ending::NONE, true}, {"sell_intro", Ending::NONE, true},
};
constexpr ClerkHabits FIRST_GENERATION = {.lines = FIRST_LINES, .others = Ending::NONE};

constexpr ClerkLine SECOND_LINES[] = {{"intro", Ending::PRESS, true}};
constexpr ClerkHabits SECOND_GENERATION = {.lines = SECOND_LINES, .others = Ending::PRESS};

ClerkLine line_of(const GameData& data, std::string_view slot) {
    const ClerkHabits& habits =
        data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
    const auto found = std::ranges::find(habits.lines, slot, &ClerkLine::slot);
    return found == habits.lines.end() ? ClerkLine{slot, habits.others} : *found;
}

} // namespace

std::string MartVisit::text(std::string_view slot, const MartDeal& deal) const {
    constexpr std::string_view PREFIXES[] = {"", "bitter_", "bargain_", "pharmacy_", ""};
    const std::string prefix(PREFIXES[mart.dialog]);
    const std::string key =
        prefix.empty() && slot == "intro" ? "welcome" : prefix + std::string(slot);
    constexpr std::string_view TOTAL = "<NUM_FF"; // where in memory the cartridge adds it up
    return filled(menu.data().texts().mart_text(key), {deal.name, deal.quantity},
                  {{TOTAL, std::to_string(deal.total)}});
}

void MartVisit::say(std::string_view slot, std::function<void()> then, const MartDeal& deal) {
    const std::string words = text(slot, deal);
    if (words.empty()) {
        then();
        return;
    }
    MenuMessage& message = menu.open<MenuMessage>(words, std::move(then), LetterSpeed::OPTION);
    const ClerkLine line = line_of(menu.data(), slot);
    if (line.ending == Ending::NONE) {
        message.wait_for_nobody();
    } else if (line.ending != Ending::CLICK) {
        message.end_silently(line.ending == Ending::ARROW);
    }
    if (line.stays) {
        message.when_printed([this, &message] { below = join_texts(message.page_lines(), "\n"); });
    }
}

void MartVisit::quit() {
    say("come_again", [this] { menu.leave({.script_value = purchased ? 1 : 0}); });
}

} // namespace tavrel
