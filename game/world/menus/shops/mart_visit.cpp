#include "game/world/menus/shops/mart_visit.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {
namespace {

/// How the first generation's clerks end: most go on by themselves.
constexpr std::string_view PROMPTS[] = {"thanks", "no_money", "pack_full", "bag_empty", "cant_buy"},
                           STAYING[] = {"buy_intro", "sell_intro"};

template <typename Slots>
bool is_among(const Slots& slots, std::string_view slot) {
    return std::ranges::find(slots, slot) != std::end(slots);
}

} // namespace

std::string MartVisit::text(std::string_view slot, const MartDeal& deal) const {
    constexpr std::string_view PREFIXES[] = {"", "bitter_", "bargain_", "pharmacy_", ""};
    const std::string prefix(PREFIXES[mart.dialog]);
    const std::string key =
        prefix.empty() && slot == "intro" ? "welcome" : prefix + std::string(slot);
    return Gen2WorldMart::fill_text(menu.data().texts().mart_text(key), deal.name, deal.quantity,
                                    deal.total);
}

void MartVisit::say(std::string_view slot, std::function<void()> then, const MartDeal& deal) {
    const std::string words = text(slot, deal);
    if (words.empty()) {
        then();
        return;
    }
    MenuMessage& message = menu.open<MenuMessage>(words, std::move(then), LetterSpeed::OPTION);
    if (!menu.gen1()) {
        message.end_silently(false);
    } else if (slot == "come_again") {
        message.end_silently();
    } else if (!is_among(PROMPTS, slot)) {
        message.wait_for_nobody();
    }
    if (menu.gen1() ? is_among(STAYING, slot) : slot == "intro") {
        message.when_printed([this, &message] { below = join_texts(message.page_lines(), "\n"); });
    }
}

void MartVisit::quit() {
    say("come_again", [this] { menu.leave({.script_value = purchased ? 1 : 0}); });
}

} // namespace tavrel
