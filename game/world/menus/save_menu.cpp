#include "game/world/menus/save_menu.h"

#include <algorithm>
#include <iterator>

#include "game/core/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/options/options.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

Gen2SavePrompt::Kind kind_of(const MenuScreen& menu) {
    return !menu.gen1()                              ? Gen2SavePrompt::Kind::MENU
           : menu.data().id() == RomRegistry::OSTRIN ? Gen2SavePrompt::Kind::OSTRIN_MENU
                                                     : Gen2SavePrompt::Kind::GEN1_MENU;
}

} // namespace

SaveMenu::SaveMenu(MenuScreen& menu, const StartMenu& start)
    : MenuPart(menu),
      start_(start),
      prompt_(kind_of(menu), menu.world().player.name, menu.game().write,
              !menu.game().save || menu.game().save->save_file_exists),
      box_(menu.game().services, menu.data()) {
    drawn_ = box_.redrawn.connect([&menu] { menu.redraw(); });
    follow();
}

/// Prints what the prompt says now, and ends with it.
void SaveMenu::follow() {
    if (prompt_.take_sfx()) {
        menu().play(Gen2Sfx::SFX_SAVE, true);
    }
    if (prompt_.finished()) {
        // A refusal leads back to the list, but not in the first generation.
        if (prompt_.refused() && !menu().gen1()) {
            menu().close(*this);
        } else {
            menu().leave();
        }
        return;
    }
    const std::string text = prompt_.text();
    if (text == printed_) {
        return;
    }
    printed_ = text;
    cursor_ = 0;
    const auto speed = prompt_.letter_speed();
    box_.take_settings(menu().game().services.options);
    box_.instant = speed == Gen2SavePrompt::Speed::INSTANT;
    if (speed == Gen2SavePrompt::Speed::MEDIUM) {
        box_.letter_frames = Gen2Options::TEXT_DELAY_MED;
    }
    box_.show_text(text, false);
    menu().redraw();
}

bool SaveMenu::press(Button button) {
    if (box_.has_text_left()) {
        if (button == Button::A || button == Button::B) {
            box_.advance();
        }
    } else if (!prompt_.reads_buttons()) {
        return true;
    } else if (button == Button::UP || button == Button::DOWN) {
        cursor_ = button == Button::UP ? 0 : 1;
    } else if (button == Button::A || button == Button::B) {
        prompt_.answer(button == Button::A && cursor_ == 0);
        follow();
    }
    return true;
}

void SaveMenu::advance_frame() {
    box_.advance_frame();
    if (!prompt_.text_pending()) {
        prompt_.advance_frame(menu().game().services.sound);
    } else if (!box_.has_text_left()) {
        prompt_.text_printed();
    }
    follow();
}

std::vector<Layer> SaveMenu::layers(const MenuOver& /*over*/) const {
    std::vector<Layer> layers = menu().gen1() ? start_.list(true) : std::vector<Layer>{};
    const Overworld& world = menu().world();
    const Gen2WorldState& state = *world.state;
    Gen2StartMenuPage::Save save;
    save.player = world.player.name;
    save.badges = badge_count(state, world.quenloe);
    save.cursor = prompt_.asks() && !box_.has_text_left() ? cursor_ : -1;
    if (world.gen1 || state.is_engine_flag_active(ENGINE_VELLDEX)) {
        save.caught = static_cast<int>(state.values().caught_species.size());
    }
    if (const Gen2SaveData* saved = menu().game().save) {
        save.hours = saved->game_time.hours;
        save.minutes = saved->game_time.minutes;
    }
    save.box = printed_.empty() ? nullptr : &box_;
    std::ranges::move(start_.page().save(save), std::back_inserter(layers));
    return layers;
}

} // namespace tavrel
