/*
 * Joins the save-slot model to its page: the model gets its services and callbacks, the page is
 * handed the model under the name "slots", and a back request from the input goes to the model's
 * goBack().
 */
#include "game/launcher/saves/slots_screen.h"

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/look/launcher_audio.h"
#include "game/launcher/root/page_sheets.h"
#include "platform/platform.h"

namespace tavrel {

// Members are built in the order in which the class declares them and destroyed in reverse, so the
// page goes before the model it shows.
SlotsScreen::SlotsScreen(const SlotsWork& work, Gen2InputRuntime& input, Platform& platform,
                         LauncherKit& kit)
    : files_(files_over(page_, platform, input, kit)),
      slots_({.session = work.session,
              .store = work.store,
              .facts = work.facts,
              .clock = work.clock,
              .files = files_,
              .play_sound = [&kit](const char* name) { kit.sounds().play(name); },
              .ask = questions_over(page_),
              .close_sheet = [&kit] { return kit.input().close_top_sheet(); },
              .change_screen =
                  [&app = work.app](App::MakeScreen make) { app.change_screen(std::move(make)); },
              .ways = work.ways},
             &kit),
      page_(platform, "tavrel/launcher/saves/SlotsPage.qml"),
      back_(input.back_requested.connect([this] { slots_.goBack(); })) {
    slots_.open();
    page_.show({{"slots", QVariant::fromValue<QObject*>(&slots_)}});
    kit.input().place_focus();
}

} // namespace tavrel
