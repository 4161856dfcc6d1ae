/*
 * Asks whether to save and draws the question with the player's progress beside it. The question
 * and the saving belong to `SaveQuestion`; this class supplies what happens after the answer and
 * collects the figures for the page.
 */
#include "game/world/menus/start/save_menu.h"

#include <iterator>

#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/start/start_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {
SaveMenu::SaveMenu(MenuScreen& menu, const StartMenu& start)
    : SaveQuestion(
          menu, StartHabits::of(menu.data()).saving,
          [&menu](bool saved) {
              // A finished save leaves the menu altogether; without one, it depends on the
              // edition's habits.
              if (saved || StartHabits::of(menu.data()).refusal_closes_menu) {
                  menu.leave();
              }
          },
          menu.game().write),
      start_(start) {}

std::vector<Layer> SaveMenu::layers(const MenuOver& /*over*/) const {
    const StartHabits& habits = StartHabits::of(menu().data());
    std::vector<Layer> layers = habits.list_stays ? start_.list(true) : std::vector<Layer>{};
    const Overworld& world = menu().world();
    const Gen2WorldState& state = *world.state;
    Gen2StartMenuPage::Save save;
    save.player = world.player.name;
    save.badges = badge_count(state, world.quenloe);
    save.cursor = answer_cursor();
    // Where neither holds, `caught` is left as it was created, which is not the same as setting it
    // to 0 here.
    if (habits.always_counts_caught || state.is_engine_flag_active(ENGINE_VELLDEX)) {
        save.caught = static_cast<int>(state.values().caught_species.size());
    }
    // The time is that of the existing save, not of the running game. Without a save it is left
    // unset.
    if (const Gen2SaveData* saved = menu().game().save) {
        save.hours = saved->game_time.hours;
        save.minutes = saved->game_time.minutes;
    }
    save.box = speaker();
    std::ranges::move(start_.page().save(save), std::back_inserter(layers));
    return layers;
}

} // namespace tavrel
