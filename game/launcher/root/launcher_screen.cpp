/*
 * Puts the launcher together: the root, the settings, the about page and the mods become models of
 * one QML page and are tied to the platform's services. The constructor does this in a fixed
 * order: it joins the signals, fills the shelf, and only then shows the page. After that the kit's
 * ticks drive the root, and the input's back request reaches its go_back().
 */
#include "game/launcher/root/launcher_screen.h"

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/look/launcher_audio.h"
#include "game/launcher/root/page_sheets.h"
#include "platform/platform.h"

namespace tavrel {

namespace {

VellModIndex::Source mod_source_of_build() {
    const std::string feed = ProjectAddresses::of_build().mods;
    // A build without a feed gets no title for it either, so the two are empty together.
    return {feed, feed.empty() ? "" : "Mods of the project"};
}

} // namespace

// The models do not know each other. What one needs of another, such as whether the root is busy,
// comes as a callback that looks it up when called.
LauncherScreen::LauncherScreen(const LauncherWork& work, Gen2InputRuntime& input,
                               const ModHooks& mods, Platform& platform, LauncherKit& kit)
    : kit_(kit),
      files_(files_over(page_, platform, input, kit)),
      root_(work,
            {.desktop = platform.desktop(),
             .files = files_,
             .play_sound = [&kit](const char* name) { kit.sounds().play(name); },
             .ask = questions_over(page_),
             .close_sheet = [&kit] { return kit.input().close_top_sheet(); },
             .quit = [&platform] { platform.quit(); }},
            &kit),
      settings_({.folders = work.folders,
                 .settings = work.settings,
                 .session = &work.session,
                 .input = input,
                 .mods = mods,
                 .chain = platform.input(),
                 .hardware = platform.input_hardware()}),
      about_({.options = work.settings.current(),
              .facts = work.facts,
              .desktop = platform.desktop(),
              .http = platform.http(),
              .diagnostics = &work.diagnostics,
              .busy = [this] { return root_.busy(); },
              .tell = [this](const LauncherStatus& status) { root_.show_status(status); }}),
      mods_({.folders = work.folders,
             .host = work.mods,
             .session = work.session,
             .http = platform.http(),
             .images = platform.images(),
             .built_in = mod_source_of_build(),
             .player_launch = work.player_launch,
             .ask = questions_over(page_),
             .play_sound = [&kit](const char* name) { kit.sounds().play(name); },
             .choose_archive = [this] { root_.choose_mod(); }}),
      page_(platform, "tavrel/launcher/root/Gen2Launcher.qml"),
      ticking_(kit.ticked.connect([this](double seconds) { root_.advance(seconds); })),
      back_(input.back_requested.connect([this] { root_.go_back(); })) {
    // The signals are joined before anything is opened, so that no change from then on is missed.
    settings_.appearance_changed.listen([&kit] { kit.apply_options(); });
    settings_.cartridges_changed.listen([this] {
        root_.reload();
        about_.refresh();
    });
    root_.mods_changed.listen([this] { mods_.refresh(); });
    // A change of the mods counts as one of the settings, so the page reads those again too.
    QObject::connect(&mods_, &ModsModel::changed, &settings_, &SettingsModel::changed);
    root_.open(); // the page finds the shelf as it is, and builds it once
    kit.open_fonts();
    // Needs the shelf that open() has built, since it asks which cartridges are in sight.
    root_.fetch_pictures();
    page_.show({{"launcher", QVariant::fromValue<QObject*>(&root_)},
                {"settings", QVariant::fromValue<QObject*>(&settings_)},
                {"about", QVariant::fromValue<QObject*>(&about_)},
                {"mods", QVariant::fromValue<QObject*>(&mods_)}});
    kit.input().place_focus(); // the first picture shows it already
    mods_.open();
}

/// What has been moved about on a sheet is stored when that closes.
bool LauncherScreen::claim_closing(const std::function<void()>& /*close*/) {
    // Closing the sheet here gives it the chance to store its values. The window's own closing is
    // not taken over, which is why the callback goes unused.
    kit_.input().close_top_sheet();
    return false;
}

} // namespace tavrel
