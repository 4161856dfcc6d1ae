#include "game/world/menus/pack/item_menu.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/gen1/layout/items.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/world/hosts/bag.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/pack/item_use_menu.h"
#include "game/world/menus/party/giving.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/rules/pack/pack_texts.h"

namespace tavrel {
namespace {

using Gen2WorldPack::Action;

/// It grows upwards from the text, at the right in the third edition and at the left before.
Gen2MenuBox submenu_box(const MenuScreen& menu, int actions) {
    constexpr int FLAGS = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING;
    if (menu.gen1()) {
        return Gen2MenuBox::from_coords(13, 10, 19, 14, FLAGS);
    }
    if (menu.world().quenloe) {
        return Gen2MenuBox::from_coords(13, 11 - 2 * actions, 19, 11, FLAGS);
    }
    const int bottom = actions == 5 ? 12 : 11;
    return Gen2MenuBox::from_coords(0, bottom - 2 * actions, 6, bottom, FLAGS);
}

struct PackText {
    std::string_view name, fallback;
    std::string_view gen1_run, gen1_name, gen1_fallback{};
};
constexpr PackText TEXTS[] = {
    {"hollick_no_time", "HOLLICK: <PLAYER>!\nThis isn't the\uE001time to use that!", "item_use",
     "not_time"},
    {"no_mon", "You don't have a\nVELLéMON!", "", "", "You don't have\nany #MON!"},
    {"toss_ask", "Throw away how\nmany?", "", ""},
    {"toss_ask_quantity", "Throw away <NUM_>\n<RAM_>(S)?", "toss", "ok_to_toss"},
    {"toss_threw", "Threw away\n<RAM_>(S).", "toss", "threw_away"},
    {"too_important", "", "toss", "too_important"},
    {"coin_case", "Coins:\n<NUM_>", "coin_case", "coins"},
    {"cannot_get_off", "", "start_menu", "cannot_get_off"},
    {"cannot_use_items", "", "start_menu", "cannot_use_items"},
    {"no_cycling", "", "item_use", "no_cycling"},
};

} // namespace

std::string pack_text(const MenuScreen& menu, std::string_view name, std::string_view item,
                      int quantity) {
    using namespace Gen2TextStream;
    const PackText& text = *std::ranges::find(TEXTS, name, &PackText::name);
    const TextData& texts = menu.data().texts();
    std::string words;
    if (!menu.gen1()) {
        words = texts.menu_text(name);
        words = words.empty() ? text.fallback : words;
    } else {
        words = text.gen1_run.empty() ? std::string(text.gen1_fallback)
                                      : texts.special_text(text.gen1_run, text.gen1_name);
    }
    words = fill_all_markers(words, "<PLAYER>", menu.world().player.name);
    if (quantity >= 0) {
        words = fill_marker(words, NUMBER_MARKER, std::to_string(quantity));
    }
    return item.empty() ? words : fill_marker(words, RAM_MARKER, item);
}

void open_item_menu(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item) {
    if (menu.gen1() && item.item == Gen1Layout::ITEM_BICYCLE) {
        use_item_from(menu, pack, item.item);
        return;
    }
    const std::vector<Action> actions = Gen2WorldPack::item_submenu(menu.data(), item.item);
    std::vector<std::string> labels;
    for (const Action action : actions) {
        labels.emplace_back(Gen2WorldPack::label_of(action));
    }
    const Gen2MenuBox box = submenu_box(menu, static_cast<int>(actions.size()));
    menu.open<MenuChoice>(box, labels, [&menu, &pack, actions, item](int chosen) {
        const Action action = chosen < 0 ? Action::QUIT : actions[static_cast<std::size_t>(chosen)];
        switch (action) {
            case Action::USE:
                return use_item_from(menu, pack, item.item);
            case Action::GIVE:
                return give_item_from(menu, pack, item.item);
            case Action::TOSS:
                return ask_how_many_to_toss(menu, pack, item);
            case Action::SELECT:
                return register_item_from(menu, item.item);
            case Action::QUIT:
                return;
        }
    });
}

void ask_how_many_to_toss(MenuScreen& menu, PackMenu& pack, const PackMenu::ItemRow& item) {
    if (!Gen2WorldPack::can_toss(menu.data(), item.item)) {
        menu.open<MenuMessage>(pack_text(menu, "too_important"));
        return;
    }
    const auto toss = [&menu, &pack, item](int quantity) {
        const Result tossed = Gen2WorldBagHost::toss(menu.host(), item.item, quantity);
        pack.reload();
        menu.open<MenuMessage>(tossed ? pack_text(menu, "toss_threw", item.name)
                                      : "Could not throw that away (" + tossed.reason + ").");
    };
    const auto ask = [&menu, item, toss](int quantity) {
        const LetterSpeed speed = menu.gen1() ? LetterSpeed::OPTION : LetterSpeed::INSTANT;
        MenuQuestion& question = menu.open<MenuQuestion>(
            pack_text(menu, "toss_ask_quantity", item.name, quantity),
            [toss, quantity](bool yes) {
                if (yes) {
                    toss(quantity);
                }
            },
            speed);
        if (menu.gen1()) {
            question.wait_for_press();
        }
    };
    menu.open<MenuQuantity>(pack_text(menu, "toss_ask"), Gen2MenuBox::from_coords(15, 9, 19, 11, 0),
                            item.quantity, [ask](int quantity) {
                                if (quantity > 0) {
                                    ask(quantity);
                                }
                            });
}

void register_item_from(MenuScreen& menu, int item) {
    const Result registered = Gen2WorldBagHost::register_item(menu.host(), item);
    if (registered) {
        menu.play(Gen2Sfx::SFX_FULL_HEAL, true);
        menu.open<MenuMessage>(Gen2WorldPack::registered_text(menu.data().items().item(item).name));
    } else if (registered.reason == "item_cannot_be_registered") {
        menu.open<MenuMessage>(std::string(Gen2WorldPack::CANT_REGISTER_TEXT));
    } else {
        menu.open<MenuMessage>("Could not register that (" + registered.reason + ").");
    }
}

} // namespace tavrel
