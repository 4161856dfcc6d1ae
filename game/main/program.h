#pragma once

#include "game/audio/sound_desk.h"
#include "game/core/clock.h"
#include "game/core/files/folders.h"
#include "game/core/files/launch.h"
#include "game/core/random.h"
#include "game/core/services.h"
#include "game/data/game_library.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/play/game_page.h"
#include "game/mods/host/mod_host.h"
#include "game/options/options_store.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_import.h"
#include "game/save/stored_slots.h"
#include "platform/platform.h"
#include "services/app.h"
#include "services/diagnostics.h"
#include "services/game_runtime.h"
#include "services/input_runtime.h"
#include "services/log_file.h"

namespace tavrel {

class GameData;

/// The window program put together: what main() runs and the workbench takes pictures of.
///
/// The members stand in the order in which they start; each uses only those above it. Interfaces
/// whose engines do not stand yet are represented by their own plain classes.
class Program {
public:
    Program(const Launch& launch, const Folders& folders);
    ~Program() { app_.close(); }

    /// Runs until the user closes the window; the process's exit status.
    int run();

    Platform& platform() { return platform_; }
    App& app() { return app_; }
    LauncherKit& kit() { return kit_; }
    Gen2InputRuntime& input() { return input_; }
    Gen2OptionsStore& settings() { return settings_; }

private:
    void tick(double seconds);
    void inform_developer();
    std::unique_ptr<Screen> open_launcher();
    std::unique_ptr<Screen> open_slots(const std::string& problem = {});
    std::unique_ptr<Screen> open_editor();
    std::unique_ptr<Screen> open_gift();
    std::unique_ptr<Screen> open_party();
    std::unique_ptr<Screen> open_boxes();
    std::unique_ptr<Screen> open_battle();
    std::unique_ptr<Screen> open_opening();
    std::unique_ptr<Screen> open_world();
    void begin_play();
    void end_play();

    const Launch launch_;
    const Folders folders_;
    SystemClock clock_;
    Log log_;
    LogFile log_file_;
    Gen2Diagnostics diagnostics_;

    Random random_;
    DeferredCalls deferred_;
    Gen2OptionsStore settings_;
    EditionFacts facts_;
    GameLibrary library_;
    const RomImport importers_;
    ActiveRules rules_;
    Gen2ModHost mods_;
    Gen2SaveStore save_store_;
    StoredSlots saves_;

    Platform platform_;
    SoundDesk sound_;
    App app_; // its screen has pages in the window
    Gen2GameRuntime session_;
    Gen2InputRuntime input_;
    Connection buttons_, back_;
    LauncherKit kit_;
    std::shared_ptr<const GameData> played_; ///< outlives the screen that plays it
    std::unique_ptr<GamePage> play_;         ///< null while the launcher is open

public:
    /// What screens are given.
    const Services services{
        folders_,  log_,   clock_,        random_, deferred_, settings_.current(),
        settings_, rules_, input_.gate(), sound_,  mods_,     &session_};
};

} // namespace tavrel
