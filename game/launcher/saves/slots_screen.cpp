#include "game/launcher/saves/slots_screen.h"

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/open_sheet.h"
#include "game/launcher/look/launcher_audio.h"
#include "platform/platform.h"

namespace tavrel {

SlotsScreen::SlotsScreen(const SlotsWork& work, Gen2InputRuntime& input, Platform& platform,
                         LauncherKit& kit)
    : files_({.system = platform.file_dialogs(),
              .desktop = platform.desktop(),
              .pad_in_use = [&input] { return input.device() == DeviceKind::GAMEPAD; },
              .show =
                  [this](std::unique_ptr<Gen2BrowseSheet> sheet) {
                      open_sheet(*page_.item(), "tavrel/launcher/files/Gen2BrowseSheet.qml",
                                 std::move(sheet));
                  }}),
      slots_({.session = work.session,
              .store = work.store,
              .facts = work.facts,
              .files = files_,
              .play_sound = [&kit](const char* name) { kit.sounds().play(name); },
              .ask =
                  [this](std::unique_ptr<QuestionSheet> question) {
                      open_sheet(*page_.item(), "tavrel/launcher/root/QuestionSheet.qml",
                                 std::move(question));
                  },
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
