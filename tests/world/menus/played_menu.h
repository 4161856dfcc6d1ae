#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <initializer_list>
#include <optional>
#include <string_view>

#include "game/options/rules.h"
#include "game/save/new_game.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/start_rows.h"
#include "game/world/overworld/world_api.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "test_game/test_services.h"

namespace tavrel {

/// Presses A on a row of the open START menu, by the name of its line in the table or the label
/// that a mod gave it.
template <typename Press>
void choose_start_row(const Overworld& world, std::string_view name, const Press& press) {
    const auto rows = Gen2WorldStartMenu::rows(Gen2WorldStartMenu::facts_of(world));
    const auto wanted = std::ranges::find_if(rows, [name](const Gen2WorldStartMenu::Listed& row) {
        return (row.row ? row.row->name.value : row.label) == name;
    });
    ASSERT_NE(wanted, rows.end()) << name;
    for (std::size_t presses = 0;
         presses < rows.size() && world.menus.start_cursor != wanted - rows.begin(); ++presses) {
        press(Button::DOWN);
    }
    press(Button::A);
}

/// A menu over a town of our country, with buttons and frames.
struct PlayedMenu : testing::Test {
    explicit PlayedMenu(const char* edition = "quenloe")
        : PlayedMenu(TestGameBuilder::on_country(edition)) {}

    explicit PlayedMenu(TestGameBuilder cartridge)
        : map(place_to_stand(cartridge)),
          game(cartridge.build()),
          save(*create_development_save(*game, 0, rules)),
          state(std::make_shared<Gen2WorldState>()),
          api(Gen2WorldAPI::open(*game, map, {8, 8}, state)) {
        services.options.text_speed = 0;
    }

    MenuWorld world() {
        return {.services = services.services,
                .api = *api,
                .save = &save,
                .random = random,
                .write = [this] {
                    ++writes;
                    return Result::success();
                }};
    }

    void open(std::unique_ptr<MenuScreen> opened) {
        screen = std::move(opened);
        exit.reset();
        listening = screen->closed.connect([this](const MenuExit& left) { exit = left; });
        frames(READING);
    }

    static constexpr int READING = 400; ///< frames in which any text is printed

    void frames(int count) {
        while (count-- > 0) {
            screen->advance_frame();
            services.deferred.run();
        }
    }

    /// Presses one after the other; texts and holds have time to end in between.
    void press(std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            screen->handle_button(button);
            frames(READING);
        }
    }

    void choose(std::string_view name) {
        choose_start_row(api->world(), name, [this](Button button) { press({button}); });
    }

    /// The menus alone, as the player sees them.
    ScreenFrame shown() {
        ScreenHost host;
        host.begin({160, 144}, false);
        screen->show(host);
        return host.frame();
    }

    /// How many dark pixels a part of the screen has.
    int ink_in(Rect cells) {
        const Picture picture = flatten(shown());
        int ink = 0;
        for (int y = cells.y * TILE; y < (cells.y + cells.height) * TILE; ++y) {
            for (int x = cells.x * TILE; x < (cells.x + cells.width) * TILE; ++x) {
                const Pixel pixel = picture.at(x, y);
                ink += pixel.a != 0 && pixel.r + pixel.g + pixel.b < 384;
            }
        }
        return ink;
    }

    /// How many pixels of the screen the menus cover.
    int covered() {
        int pixels = 0;
        for (const Layer& layer : shown().layers) {
            pixels += layer.picture ? layer.picture->width * layer.picture->height : 0;
        }
        return pixels;
    }

    struct CountingPort : SilentPort {
        SoundResult play(const Sound& sound) override {
            ++sounds;
            music = sound.kind == SoundKind::MUSIC ? sound : music;
            return {};
        }
        bool still_waiting(SoundWatch& /*watch*/, bool /*music*/) override { return lasting; }
        int sounds = 0;
        bool lasting = false; ///< the one that is waited for
        Sound music;          ///< the last
    } heard;

    Gen2Rules rules;
    TestServices services{heard};
    MapId map;
    TestGame game;
    Gen2SaveData save;
    std::shared_ptr<Gen2WorldState> state;
    std::unique_ptr<Gen2WorldAPI> api;
    Random random{1};
    int writes = 0;

    std::unique_ptr<MenuScreen> screen;
    Connection listening;
    std::optional<MenuExit> exit;
};

} // namespace tavrel
