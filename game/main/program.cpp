/*
 * Builds the program's parts, connects them and leads from screen to screen. The constructor asks
 * for the launcher at its end; from then on each opener makes one screen and gives it callbacks
 * through which app_ changes to the next. Openers that cannot go on return the slots screen with a
 * message instead. Gifts, boxes, battles, the opening and the world run inside a GamePage that
 * begin_play() sets up, and the launcher and the slots take it down again. The platform's ticks
 * drive input, page, screen, session and sound in a fixed order.
 */
#include "game/main/program.h"

#include <QGuiApplication>
#include <QIcon>
#include <QPixmap>
#include <random>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/import/cache/imported_dumps.h"
#include "game/input/debug_keys.h"
#include "game/launcher/files/file_picker.h"
#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/look/idle_panel.h"
#include "game/launcher/root/launcher_screen.h"
#include "game/launcher/saves/editor_screen.h"
#include "game/launcher/saves/slots_screen.h"
#include "game/launcher/shelf/cartridge_picture.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/world/beginnings/new_game_screen.h"
#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/catalogue_import.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/outside/gift_screen.h"
#include "game/world/outside/stored_battle.h"
#include "game/world/outside/stored_boxes.h"
#include "game/world/screen/world_screen.h"
#include "game/world/screen/world_stage.h"
#include "game/world/second_screen/second_screen.h"
#include "services/app_version.h"

namespace tavrel {

namespace {

/// For title bars, task bars and whoever shows all windows.
QIcon cartridge_icon() {
    QIcon icon;
    // With several sizes at hand, a small title bar and a large window overview need not share one
    // scaled picture.
    for (const int width : {16, 32, 64, 128}) {
        icon.addPixmap(QPixmap::fromImage(cartridge_picture(RomRegistry::TARSEL, width)));
    }
    return icon;
}

} // namespace

// C++ builds members in the order the class declares them, whatever the order of this list. Many
// of them take earlier ones as arguments, such as diagnostics_ with the path of log_file_, so a
// declaration must not move ahead of what it uses.
Program::Program(const Launch& launch, const Folders& folders)
    : launch_(launch),
      folders_(folders),
      log_file_(log_, folders_.user / "logs", clock_),
      diagnostics_(launch_, folders_, clock_, log_, VellAppVersion::VERSION, log_file_.path()),
      random_(std::random_device()()),
      settings_(folders_,
                launch_.scripted() ? Gen2OptionsStore::File::TEST : Gen2OptionsStore::File::PLAYER),
      facts_(read_facts(folders_)),
      library_(folders_, facts_, world_catalogs()),
      importers_({gen1_importer(folders_, facts_, catalogue_import(library_)),
                  gen2_importer(folders_, facts_, catalogue_import(library_)),
                  gen3_importer(folders_, facts_)}),
      mods_({folders_, log_, library_, settings_.current(), Gen2GameRuntime::check_mods(launch_)}),
      save_store_(folders_.user / "save_slots", clock_, log_),
      saves_(save_store_, facts_, [this](const std::string& id) { return library_.open(id); }),
      platform_(log_),
      sound_(settings_.current(), log_, [this] { return platform_.open_sound(); }),
      app_(deferred_),
      session_(
          {.launch = launch_,
           .folders = folders_,
           .facts = facts_,
           .log = log_,
           .settings = settings_,
           .rules = rules_,
           .mods = mods_,
           .saves = saves_,
           .app = app_,
           .windows = &platform_.windows(),
           .open_cartridge =
               [this](const std::string& id) {
                   // An empty id means that any cartridge will do.
                   return id.empty() ? library_.open_any() : library_.open(id);
               },
           .attach_display = [this](const std::string& mode) -> std::unique_ptr<SecondDisplay> {
               // Any mode but "window" leaves the window null, and the function then returns no
               // second display.
               auto window = mode == "window" ? platform_.windows().open_picture_window(
                                                    "tavrel: second screen", SecondScreen::WINDOW)
                                              : nullptr;
               // The theme is looked up at each call, so the panel follows a setting that has
               // changed since the display was attached.
               const auto panel = [this] {
                   return idle_panel(folders_, QString::fromStdString(settings_.current().ui_theme),
                                     SecondScreen::WINDOW);
               };
               return window ? std::make_unique<SecondScreen>(services, std::move(window), panel)
                             : nullptr;
           }}),
      input_(platform_.input(), platform_.input_hardware(), settings_, mods_, log_),
      buttons_(input_.lead_to(app_)),
      kit_({.platform = platform_,
            .input = input_,
            .settings = settings_,
            .folders = folders_,
            .log = log_}) {
    // QPixmap needs an existing QGuiApplication, so the icon must not be made any earlier than the
    // platform's setup.
    QGuiApplication::setWindowIcon(cartridge_icon());
    session_.attach_input(input_);
    mods_.buttons.attach(&input_.actions());
    session_.save_screen = [this] { return open_slots(); };
    platform_.ticked.listen([this](double seconds) { tick(seconds); });
    platform_.resumed.listen([this] { sound_.resumed(); });
    // Typing is finished first, so that the screen decides with the entered text in place. Closing
    // goes ahead if there is no screen or it makes no claim; a screen that claims it gets the
    // means to quit later by itself.
    platform_.may_close = [this] {
        kit_.input().finishTyping();
        Screen* const screen = app_.screen();
        return !screen || !screen->claim_closing([this] { platform_.quit(); });
    };
    // While a game is played its page makes the picture; otherwise the current screen does.
    platform_.picture = [this](Size area) { return play_ ? play_->frame(area) : app_.frame(area); };
    diagnostics_.start({.desktop = &platform_.desktop(),
                        .library = &library_,
                        .session = &session_,
                        .mods = &mods_,
                        .settings = &settings_,
                        .rules = &rules_,
                        .file_picker =
                            [this] {
                                return Gen2LauncherFilePicker::description(platform_.file_dialogs(),
                                                                           platform_.desktop());
                            }},
                       app_);
    // Comes last because open_launcher() hands out the session, mods and input that are connected
    // above.
    app_.change_screen([this] { return open_launcher(); });
}

std::unique_ptr<Screen> Program::open_launcher() {
    // Play ends before the new screen is built, so the launcher is not drawn inside the game's
    // page.
    end_play();
    session_.back_to_shelf();
    const LauncherWork work{.folders = folders_,
                            .facts = facts_,
                            .library = library_,
                            .importers = importers_,
                            .settings = settings_,
                            .session = session_,
                            .diagnostics = diagnostics_,
                            .log = log_,
                            .mods = mods_,
                            .sound = &sound_,
                            .player_launch = launch_.is_player_launch()};
    return std::make_unique<LauncherScreen>(work, input_, mods_, platform_, kit_);
}

// Also the way out for openers that fail: the problem goes into the log and onto the screen, where
// an empty one shows nothing.
std::unique_ptr<Screen> Program::open_slots(const std::string& problem) {
    end_play();
    auto screen = std::make_unique<SlotsScreen>(
        SlotsWork{.session = session_,
                  .store = save_store_,
                  .facts = facts_,
                  .clock = clock_,
                  .app = app_,
                  .ways = {.launcher = [this] { return open_launcher(); },
                           .world = [this] { return open_world(); },
                           .opening = [this] { return open_opening(); },
                           .editor = [this] { return open_editor(); },
                           .gift = [this] { return open_gift(); },
                           .boxes = [this] { return open_boxes(); },
                           .battle = [this] { return open_battle(); }}},
        input_, platform_, kit_);
    if (!problem.empty()) {
        log_.error("game", problem);
        screen->slots().report(problem);
    }
    return screen;
}

std::unique_ptr<Screen> Program::open_editor() {
    return std::make_unique<EditorScreen>(
        session_, save_store_, clock_,
        [this] { app_.change_screen([this] { return open_slots(); }); }, input_, platform_, kit_);
}

std::unique_ptr<Screen> Program::open_gift() {
    // The screen is given the data itself and not the shared pointer, so the member keeps it alive
    // after this function returns.
    played_ = session_.selected_data();
    const std::shared_ptr<Gen2SaveData> save = session_.selected_save();
    auto screen = played_ && save
                      ? Gen2MysteryGiftScreen::open(services, *played_, save_store_, *save)
                      : nullptr;
    if (!screen) {
        return open_slots("This cartridge exchanges no gifts.");
    }
    // Only once the screen exists; a failure above returns the slots, which run without a game's
    // page.
    begin_play();
    screen->closed.listen([this, save] {
        // Storing comes before reloading, so that the session reads back what was just written. If
        // storing fails, the session is still reloaded, and the reason is passed on to the slots.
        const Result kept = save_store_.save(*save, *played_);
        session_.reload_selected_save();
        app_.change_screen(
            [this, problem = kept ? "" : kept.message] { return open_slots(problem); });
    });
    return screen;
}

std::unique_ptr<Screen> Program::open_party() {
    auto screen = open_slots();
    // The cast holds because open_slots() makes a SlotsScreen on each of its paths. If it ever
    // returns another type, this line must change with it.
    static_cast<SlotsScreen&>(*screen).slots().open_party(session_.selected_save_slot());
    return screen;
}

std::unique_ptr<Screen> Program::open_boxes() {
    played_ = session_.selected_data();
    const std::shared_ptr<Gen2SaveData> save = session_.selected_save();
    // Without data or a save nothing is opened, and the same test below then covers both that and
    // a failed opening.
    auto screen =
        played_ && save ? open_stored_boxes(services, *played_, save_store_, *save) : nullptr;
    if (!screen) {
        return open_slots("The storage cannot be opened.");
    }
    begin_play();
    // The way back leads to the party of the selected slot rather than to the plain list.
    // Capturing save keeps it alive as long as the screen can still call.
    screen->closed.listen(
        [this, save](const auto&) { app_.change_screen([this] { return open_party(); }); });
    return screen;
}

std::unique_ptr<Screen> Program::open_battle() {
    played_ = session_.selected_data();
    const std::shared_ptr<Gen2SaveData> save = session_.selected_save();
    auto screen =
        played_ && save ? StoredBattle::open(services, *played_, save_store_, *save) : nullptr;
    if (!screen) {
        return open_slots("Nobody in the party can fight.");
    }
    begin_play();
    screen->closed.listen([this, save] {
        // Silenced before the change, so that nothing from the battle plays on over the slots.
        sound_.stop_all();
        app_.change_screen([this] { return open_party(); });
    });
    return screen;
}

std::unique_ptr<Screen> Program::open_opening() {
    played_ = session_.selected_data();
    if (!played_) {
        return open_slots("The cartridge cannot be read.");
    }
    // Taken out of the session before it is checked. A negative slot means that none was chosen,
    // and the player returns to the slots before any page is set up.
    auto new_game = session_.take_pending_new_game();
    if (new_game.slot < 0) {
        return open_slots("No slot was chosen for a new game.");
    }
    begin_play();
    auto screen =
        std::make_unique<NewGameScreen>(services, *played_, save_store_, std::move(new_game));
    // The finished game is not handed over here: open_world() asks the session for its data and
    // save anew.
    screen->finished.listen(
        [this](const auto&) { app_.change_screen([this] { return open_world(); }); });
    // The reason is copied into the inner function, because the reference may be gone by the time
    // the screen changes.
    screen->failed.listen([this](const std::string& reason) {
        app_.change_screen([this, reason] { return open_slots(reason); });
    });
    return screen;
}

std::unique_ptr<Screen> Program::open_world() {
    const std::shared_ptr<const GameData> data = session_.selected_data();
    const std::shared_ptr<Gen2SaveData> save = session_.selected_save();
    if (!data || !save) {
        return open_slots("The saved game cannot be read.");
    }
    // Runs before build_world() receives the same save, so anything it changes there is in place
    // when the world is built.
    begin_story(*save, *data, clock_);
    BuiltWorld built = build_world(services, {data, save, &save_store_},
                                   {.clock = Gen2WorldClock::pin(launch_, log_)});
    if (!built) {
        return open_slots(built.message);
    }
    // Must be set before the stage is moved into the screen below, which leaves built.stage empty.
    built.stage->leave = [this] { app_.change_screen([this] { return open_launcher(); }); };
    begin_play();
    return std::make_unique<Gen2WorldScreen>(std::move(built.stage));
}

void Program::begin_play() {
    if (play_) {
        return; // a new game goes on into its world
    }
    play_ =
        std::make_unique<GamePage>(app_, input_, settings_.current(), platform_, kit_.display());
    // The way back of a phone is B, and START where nobody wants B.
    back_ = input_.back_requested.connect([this] {
        // B is tried first, and START is sent only if nothing used B. Each press is released at
        // once, as the back gesture has no release of its own and the button would otherwise stay
        // held.
        for (const Button button : {Button::B, Button::START}) {
            const bool used = app_.handle_button(button);
            app_.release_button(button);
            if (used) {
                return;
            }
        }
    });
}

void Program::end_play() {
    // The back connection ends together with the page, so that outside play a back gesture no
    // longer presses game buttons.
    back_.end();
    play_.reset();
}

void Program::tick(double seconds) {
    // Input moves first, so the page and the screen work with this tick's buttons and not the last
    // one's.
    input_.advance(seconds);
    if (play_) {
        play_->advance(seconds);
    }
    // Only the screen is told the game's speed; the session and the sound go by plain seconds.
    app_.tick(seconds, settings_.current().speed_scale());
    session_.tick(seconds);
    sound_.tick(seconds);
    // Decided at compile time: a build without debug keys never calls this and leaves the window's
    // title alone.
    if constexpr (VellDebugKeys::enabled()) {
        inform_developer();
    }
}

void Program::inform_developer() {
    std::string title = app_.screen() ? app_.screen()->readout() : "";
    if (title.empty()) {
        title = "tavrel";
    } else {
        // The rate can be absent; the screen's readout then stands alone. Otherwise it is put in
        // front, as in "60 fps   hw 60/s   worst 17.2 ms   lock 1:1".
        if (const auto& rate = app_.clock().rate()) {
            title = format_text("%.0f fps   hw %.0f/s   worst %.1f ms   lock 1:%d   ", rate->fps,
                                rate->hardware, rate->worst_ms, rate->lock) +
                    title;
        }
    }
    platform_.windows().set_title(title);
}

int Program::run() {
    const int status = platform_.run();
    // Shut down while the library, session and other parts it was given still exist; they are
    // destroyed only with the Program.
    diagnostics_.shut_down();
    return status;
}

} // namespace tavrel
