#pragma once

#include <QObject>
#include <QUrl>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/ports/desktop.h"
#include "game/core/ports/file_dialogs.h"
#include "game/data/game_library.h"
#include "game/launcher/files/browse_sheet.h"
#include "game/launcher/import/import_run.h"
#include "game/launcher/import/launcher_status.h"
#include "game/launcher/root/question_sheet.h"
#include "game/launcher/shelf/cartridge_art.h"
#include "game/launcher/shelf/cartridge_pictures.h"
#include "game/launcher/shelf/shelf.h"
#include "game/launcher/shelf/title_backdrop.h"
#include "game/launcher/shell/shell.h"
#include "game/mods/host/mod_host.h"
#include "services/diagnostics.h"
#include "services/game_runtime.h"

namespace tavrel {

/// What the launcher works on. All of it outlives the launcher.
struct LauncherWork {
    const Folders& folders;
    EditionFacts& facts;
    GameLibrary& library;
    const RomImport& importers;
    Gen2OptionsStore& settings;
    Gen2GameRuntime& session;
    Gen2Diagnostics& diagnostics;
    Log& log;
    Gen2ModHost& mods;
    SoundPort* sound = nullptr; ///< for the music of titles; tests have none
    bool player_launch = false; ///< somebody sits before it
};

/// The launcher without its pages: it imports dumps, looks after what has been imported, and starts
/// games. While it imports or starts one, everything else that could get in the way is turned down.
class Gen2LauncherRoot : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* shelf READ shelf_object CONSTANT)
    Q_PROPERTY(QObject* pictures READ pictures CONSTANT)
    Q_PROPERTY(QObject* shell READ shell_object CONSTANT)

public:
    /// What lies around it. Everything handed in must live longer.
    struct Surroundings {
        Desktop& desktop;
        FileDialogs& files;
        std::function<void(const char* name)> play_sound;
        std::function<void(std::unique_ptr<QuestionSheet>)> ask; ///< shows a sheet
        std::function<bool()> close_sheet; ///< the one opened last; false if none is open
        std::function<void()> quit;
    };
    Gen2LauncherRoot(const LauncherWork& work, Surroundings around, LauncherKit* kit = nullptr);

    /// Reads the cartridges and tells of a crash, once the pages stand.
    void open();

    /// Reads the first picture's cartridges while the page itself is read.
    void fetch_pictures();

    /// The appearance or the offered cartridges have changed.
    void reload();

    /// Once before every picture.
    void advance(double seconds);

    ShellModel& shell() { return shell_; }
    Shelf& shelf() { return shelf_; }
    bool busy() const { return import_ || launching_; }
    const LauncherStatus& status() const { return status_; }
    void show_status(const LauncherStatus& status);

    /// Imports a dump as if it had been chosen.
    void import_rom_path(const std::filesystem::path& path);

    /// Installs a mod from an archive; the user is asked before one is replaced.
    void choose_mod();
    void import_mod_path(const std::filesystem::path& path, bool replace = false);
    Signal<> mods_changed;

    // The cartridges' own business; what the shelf asks for leads here.

    void insert(const std::string& id);
    void play(const std::string& id);
    void manage(const std::string& id);
    Result adopt_cartridge_art(const std::string& id, const std::filesystem::path& path);
    void revert_cartridge_art(const std::string& id);
    void delete_cache(const std::string& id);

    // From the page.

    /// Files dropped on the window: the first one that can be used is taken.
    void drop(const std::vector<std::filesystem::path>& paths);
    Q_INVOKABLE void dropUrls(const QList<QUrl>& urls);

    /// The user goes back, as with a phone's button: from what is open, to the shelf, out.
    Q_INVOKABLE void go_back();

    QObject* shelf_object() { return &shelf_; }
    QObject* pictures() { return &pictures_; }
    QObject* shell_object() { return &shell_; }

private:
    void tell_of_troubles();
    void refresh_cartridges();
    void refresh_backdrop();
    void ask_for_update(const std::string& id, CacheState state);

    /// `wanted` is the cartridge that is to be imported again: no other will do.
    void choose_dump(const std::string& wanted = {});
    void import(const std::filesystem::path& path, const std::string& wanted);
    void choose_art(const std::string& id);
    void refresh_art(const std::string& id);
    void finish_import();
    bool close_picker();
    void ask_to_quit();

    const LauncherWork work_;
    const Surroundings around_;
    VellCartridgeArt art_;
    CartridgePictures pictures_{art_, work_.folders};
    ShellModel shell_;
    Shelf shelf_;
    TitleBackdrop backdrop_;
    std::string backdrop_id_;           ///< whose title it shows; empty: to be looked at anew
    std::vector<std::string> imported_; ///< on the shelf; the other places are empty
    LauncherStatus status_;
    std::unique_ptr<ImportRun> import_;
    bool launching_ = false;
    Connection picker_;
};

} // namespace tavrel
