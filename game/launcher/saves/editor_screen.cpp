/*
 * Wires the save editor's model to the launcher's sounds, questions and sheets, shows it through a
 * QML page, and turns the back input into the model's goBack().
 */
#include "game/launcher/saves/editor_screen.h"

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/look/launcher_audio.h"
#include "game/launcher/root/page_sheets.h"
#include "platform/platform.h"

namespace tavrel {

// Members are built in the order of their declaration: the model first, since the page takes its
// address, and back_ last, so that it is destroyed before the model it calls.
EditorScreen::EditorScreen(Gen2GameRuntime& session, Gen2SaveStore& store, const Clock& clock,
                           std::function<void()> leave, Gen2InputRuntime& input, Platform& platform,
                           LauncherKit& kit)
    : editor_({.session = session,
               .store = store,
               .clock = clock,
               .play_sound = [&kit](const char* name) { kit.sounds().play(name); },
               .ask = questions_over(page_),
               .close_sheet = [&kit] { return kit.input().close_top_sheet(); },
               .leave = std::move(leave)},
              &kit),
      page_(platform, "tavrel/launcher/saves/EditorPages.qml",
            {{"editor", QVariant::fromValue<QObject*>(&editor_)}}),
      back_(input.back_requested.connect([this] { editor_.goBack(); })) {
    kit.input().place_focus();
}

} // namespace tavrel
