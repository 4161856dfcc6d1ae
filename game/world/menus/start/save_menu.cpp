#include "game/world/menus/start/save_menu.h"

#include <iterator>

#include "game/data/game_data.h"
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

/// A refusal leads back to the list, but not in the first generation.
SaveMenu::SaveMenu(MenuScreen& menu, const StartMenu& start)
    : SaveQuestion(
          menu, kind_of(menu),
          [&menu](bool saved) {
              if (saved || menu.gen1()) {
                  menu.leave();
              }
          },
          menu.game().write),
      start_(start) {}

std::vector<Layer> SaveMenu::layers(const MenuOver& /*over*/) const {
    std::vector<Layer> layers = menu().gen1() ? start_.list(true) : std::vector<Layer>{};
    const Overworld& world = menu().world();
    const Gen2WorldState& state = *world.state;
    Gen2StartMenuPage::Save save;
    save.player = world.player.name;
    save.badges = badge_count(state, world.quenloe);
    save.cursor = answer_cursor();
    if (world.gen1 || state.is_engine_flag_active(ENGINE_VELLDEX)) {
        save.caught = static_cast<int>(state.values().caught_species.size());
    }
    if (const Gen2SaveData* saved = menu().game().save) {
        save.hours = saved->game_time.hours;
        save.minutes = saved->game_time.minutes;
    }
    save.box = speaker();
    std::ranges::move(start_.page().save(save), std::back_inserter(layers));
    return layers;
}

} // namespace tavrel
