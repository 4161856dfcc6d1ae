/*
 * Plays one menu without a world around it and films it. The command finds an opener by name in
 * MENUS, builds a PlayedGame for it to work on, and opens the menu with references into that game.
 * The words of "--buttons" then become presses and waits, and after each of them some frames may
 * pass and a picture is taken. When the menu reports that it has closed, frames, presses and
 * pictures stop, and the answer says whether it was still open at the end.
 */
#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/render/host/screen_host.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/menus/gen1/counters.h"
#include "game/world/menus/gen1/pc.h"
#include "game/world/menus/pack/item_use_menu.h"
#include "game/world/menus/party/party_screen.h"
#include "game/world/menus/pc/pc_menu.h"
#include "game/world/menus/shops/mart_menu.h"
#include "game/world/menus/start/start_menu.h"
#include "game/world/menus/talks/choice_pages.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/overworld/world_api.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "test_game/test_services.h"
#include "workbench/command.h"
#include "workbench/film.h"

namespace tavrel::workbench {

namespace {

using Mode = requests::Pc::Mode;
using Opened = std::unique_ptr<MenuScreen>;

/// Each generation has PCs of its own.
template <Mode MODE>
Opened pc(const MenuWorld& game) {
    // Relies on the order of Mode: the first generation's modes begin at GEN1_MIRELK_CENTER and
    // reach to the end. If the mode and the game's world are of different generations, the result
    // is null, which show_menu reports as a menu that does not open.
    constexpr bool GEN1 = MODE >= Mode::GEN1_MIRELK_CENTER;
    return GEN1 != game.api.world().gen1 ? nullptr
           : GEN1                        ? open_gen1_pc(game, MODE)
                                         : open_pc(game, MODE);
}

Opened prizes(const MenuWorld& game, bool tms) {
    return open_prizes(game, {.tms = tms, .rows = {{54, 180}, {55, 500, 9}, {56, 9999, 12}}});
}

/// Menus by name, as scripts and buttons open them.
constexpr struct {
    std::string_view name;
    // A plain function pointer, so an entry can be an opener itself, an instance of the pc
    // template or a lambda that captures nothing. It may return null.
    Opened (*open)(const MenuWorld&);
} MENUS[] = {
    {"start", open_start_menu},
    {"select", open_registered_item},
    {"reset", [](const MenuWorld& game) { return open_reset_question(game); }},
    {"party", [](const MenuWorld& game) { return open_party(game); }},
    {"mart",
     [](const MenuWorld& game) {
         return open_mart(game, {.items = std::vector{5, 18, 20, 43, 2, 3}});
     }},
    {"pc", pc<Mode::MIRELK_CENTER>},
    {"house", pc<Mode::PLAYERS_HOUSE>},
    {"gen1_pc", pc<Mode::GEN1_MIRELK_CENTER>},
    {"gen1_items", pc<Mode::GEN1_PLAYERS_PC>},
    {"gen1_storage", pc<Mode::GEN1_TOBRIXS_PC>},
    {"vending",
     [](const MenuWorld& game) {
         return open_vending(game, {{{20, 200}, {18, 300}, {43, 350}}});
     }},
    {"prizes", [](const MenuWorld& game) { return prizes(game, false); }},
    {"machines", [](const MenuWorld& game) { return prizes(game, true); }},
    {"points",
     [](const MenuWorld& game) {
         // The talk is led to the prize counter before it is handed out, so the first picture
         // already shows it there.
         Opened talk = open_talk(game);
         talk_at_prize_counter(*talk);
         return talk;
     }},
    {"nuts",
     [](const MenuWorld& game) {
         // The answer is held by nobody outside the menu, so what is chosen goes unread here.
         return open_nutrelles(game, {.text = "Which nut, then?"},
                               std::make_shared<RuntimeAnswer>());
     }},
    {"bank",
     [](const MenuWorld& game) {
         return open_bank_dial(game, {.saved = 1200, .held = 3000},
                               std::make_shared<RuntimeAnswer>());
     }},
};

/// A game that can be played at once, rich and far on.
struct PlayedGame {
    // The map is taken from the builder before the builder makes the game. If no save can be made,
    // the constructor returns early and api stays null, so callers must test api before they call
    // world().
    explicit PlayedGame(TestGameBuilder cartridge)
        : map(place_to_stand(cartridge)), game(cartridge.build()) {
        const auto made = create_development_save(*game, 0, *services.options.rules);
        if (!made) {
            return;
        }
        save = *made;
        // The api gets the same state object that is changed below and again for "--items", so
        // those changes are made to the state the menu's world was opened with.
        api = Gen2WorldAPI::open(*game, map, {8, 8}, state);
        state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 3000}},
                              .engine_flags = {{ENGINE_VELLDEX, true}, {ENGINE_VELLGEAR, true}},
                              .coins = 600,
                              .miravo_card_balance = 4});
    }

    // Points into this object, so PlayedGame has to outlive each menu that was opened with the
    // result; it also needs an api. Writing the save just reports success, and nothing reaches a
    // file.
    MenuWorld world() {
        return {.services = services.services,
                .api = *api,
                .save = &save,
                .random = random,
                .write = [] { return Result::success(); }};
    }

    // Members are constructed in this order and destroyed in the reverse one: services are ready
    // before the body of the constructor asks for their rules, map comes before game, and api goes
    // before the state and the game it was opened on.
    TestServices services;
    MapId map;
    TestGame game;
    Gen2SaveData save;
    std::shared_ptr<Gen2WorldState> state = std::make_shared<Gen2WorldState>();
    std::unique_ptr<Gen2WorldAPI> api;
    // A fixed seed lets the same buttons start from the same random numbers in each run.
    Random random{1};
};

// Draws on a fresh host each time, so nothing of an earlier picture shines through. The plain
// colour stands where the map would be and shows what the menu leaves uncovered.
Picture picture_of(MenuScreen& menu) {
    constexpr Color MAP{0.56F, 0.71F, 0.45F};
    ScreenHost host;
    host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
    host.display(Layer::solid(MAP, {0, 0, ScreenHost::WIDTH, ScreenHost::HEIGHT}));
    menu.show(host);
    return flatten(host.frame());
}

/// "a down:3 wait:30": presses, so many times, and frames in between.
Record show_menu(const Call& call) {
    constexpr int PRESS_FRAMES = 8;
    const auto* const known = std::ranges::find(MENUS, std::string_view(call.arguments[1]),
                                                [](const auto& menu) { return menu.name; });
    if (known == std::end(MENUS)) {
        std::string names;
        for (const auto& menu : MENUS) {
            names += " " + std::string(menu.name);
        }
        return Result::refusal("There are these menus:" + names).to_record();
    }
    PlayedGame played(TestGameBuilder::on_country(call.arguments[0]));
    if (!played.api) {
        return Result::refusal("This edition cannot be played.").to_record();
    }
    for (const std::string& item : split_text(call.launch.value_of("--items"), ',')) {
        played.state->apply_changes({.items = {{static_cast<int>(number_of_text(item)), 10}}});
    }
    const Opened menu = known->open(played.world());
    if (!menu) {
        return Result::refusal("It does not open.").to_record();
    }
    menu->party_changed();
    bool open = true;
    // The handler may be called in the middle of a press or a frame. It just clears the flag,
    // which the loops below test before they touch the menu again.
    const Connection closed = menu->closed.connect([&open](const MenuExit&) { open = false; });

    std::vector<Picture> film;
    // Plays so many frames, then takes one picture, even for 0 frames. Deferred work runs after
    // each frame, so that what the menu has put off is done before the next. The film ends at 200
    // pictures, but the menu plays on.
    const auto run = [&](std::int64_t frames) {
        while (frames-- > 0 && open) {
            menu->advance_frame();
            played.services.deferred.run();
        }
        if (open && film.size() < 200) {
            film.push_back(picture_of(*menu));
        }
    };
    // Gives the menu 60 frames to appear unless "--first" says otherwise; the first picture shows
    // it before any press.
    run(call.number("--first", 60));
    for (const std::string& word : split_text(call.launch.value_of("--buttons"), ' ')) {
        const std::vector<std::string> parts = split_text(word, ':');
        // "down:3" gives the parts "down" and "3" and so three presses; "a" alone counts once.
        const std::int64_t count = parts.size() > 1 ? number_of_text(parts[1], 1) : 1;
        if (parts[0] == "wait") {
            run(count);
            continue;
        }
        for (std::int64_t press = 0; press < count && open; ++press) {
            for (const Button button : ALL_BUTTONS) {
                if (lower_case(VellButton::label(button)) == lower_case(parts[0])) {
                    menu->handle_button(button);
                }
            }
            // Repeated presses follow each other without a frame in between, and just the last is
            // given time. "down:3" runs 0, 0 and 8 frames and adds three pictures, one after each
            // press.
            run(press + 1 < count ? 0 : PRESS_FRAMES);
        }
    }
    Record answer = write_picture(sheet_of(film, 8), call.arguments[2]);
    answer["open"] = open;
    return answer;
}

const Registered COMMAND{
    {"menu", "EDITION MENU OUT.png",
     "Plays a menu over nothing, also of the first generation, with a picture after each press "
     "(--buttons \"a down:3 wait:60\", --items 5,18 for ten of each).",
     show_menu}};

} // namespace

} // namespace tavrel::workbench
