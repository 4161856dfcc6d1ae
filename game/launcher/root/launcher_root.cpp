/*
 * Runs the launcher's business behind its pages: importing dumps, looking after caches and art,
 * installing mods and starting games. open() fills the shelf, and then advance() drives everything
 * that takes time, one step for each tick, including a running import. Requests from the shelf,
 * from dropped files and from sheets meet in the same few methods, and most of these return at
 * once while busy() holds. Results go to the user through show_status(), and refresh_cartridges()
 * brings the shelf back in line with what the library finds on disk.
 */
#include "game/launcher/root/launcher_root.h"

#include <algorithm>
#include <span>

#include "game/core/files/archive.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/import/cache/imported_dumps.h"
#include "game/mods/packages/mod_installer.h"
#include "game/mods/packages/mod_refusal.h"
#include "game/rom/rom_registry.h"
#include "game/rom/rom_verifier.h"

namespace tavrel {

namespace {

using Kind = LauncherStatus::Kind;
using Theme = Gen2LauncherTheme;

constexpr const char* SAVES_ARE_SAFE = "Your saved games are not affected.";

// The note is the short mark on a shelf slot, empty where nothing needs saying; the sentence is
// for the sheets.
struct StateWords {
    const char *note, *sentence;
};
constexpr StateWords STATE_WORDS[] = {
    // in the order of CacheState
    {"", "No cartridge file has been imported yet."},
    {"Update needed", "This version reads cartridges differently. Import your file again to play."},
    {"Import unfinished", "The last import stopped early. Import your file again to play."},
    {"", "This cartridge is imported and verified."},
    {"Files missing",
     "Part of this cartridge is gone or cannot be read. Import your file again to play."},
};

// The state's number is the index, unchecked, so a new CacheState needs its row at the same place
// in the table.
const StateWords& words_of(CacheState state) {
    return STATE_WORDS[static_cast<int>(state)];
}

// True for what lies between the two ends: a cache is there but cannot be played, be it outdated,
// unfinished or damaged.
bool needs_reimport(CacheState state) {
    return state != CacheState::MISSING && state != CacheState::USABLE;
}

std::string title_of(const std::string& id) {
    return std::string(RomRegistry::title_for(id));
}

/// In lower case and without the dot.
std::string extension_of(const std::filesystem::path& path) {
    // "Dump.ZIP" gives "zip". A name without an extension has to be returned as it is, since
    // substr(1) throws on an empty string.
    const std::string extension = lower_case(text_of_path(path.extension()));
    return extension.empty() ? extension : extension.substr(1);
}

bool is_dump_extension(const std::string& extension) {
    return std::ranges::find(RomRegistry::EXTENSIONS, extension) !=
           std::end(RomRegistry::EXTENSIONS);
}

// Tells a zipped dump from a broken mod. One entry is enough, by its extension or by a size the
// registry knows; an archive that cannot be opened counts as holding none.
bool holds_dump(const std::filesystem::path& path) {
    const auto archive = ArchiveReader::open(path);
    return archive && std::ranges::any_of(archive->entries(), [](const auto& entry) {
               return is_dump_extension(extension_of(path_of(entry.name))) ||
                      RomRegistry::is_known_size(static_cast<std::int64_t>(entry.size));
           });
}

} // namespace

// The shelf takes play_sound from around_, not from the argument, which has been moved from by
// then. That relies on around_ being declared before shelf_.
Gen2LauncherRoot::Gen2LauncherRoot(const LauncherWork& work, Surroundings around, LauncherKit* kit)
    : work_(work),
      around_(std::move(around)),
      art_(work_.folders),
      shell_(kit),
      shelf_(around_.play_sound),
      backdrop_(work_.sound) {
    // The shelf only asks. Whether a request is turned down is decided in insert(), play() and
    // manage(), so it holds for other callers too.
    shelf_.insert_requested.listen([this](const std::string& id) { insert(id); });
    shelf_.play_requested.listen([this](const std::string& id) { play(id); });
    shelf_.manage_requested.listen([this](const std::string& id) { manage(id); });
}

void Gen2LauncherRoot::open() {
    std::string lines = "supported cartridges:";
    for (const Edition& edition : RomRegistry::editions()) {
        // Titles are padded to nine characters, so that the checksums stand in one column.
        lines += format_text("\n  %-9s %s", std::string(edition.title).c_str(),
                             work_.facts.sha1_for(edition.id).c_str());
    }
    work_.log.info("tavrel", lines);
    reload();
    tell_of_troubles();
}

/// What the last run has left behind, on one card.
void Gen2LauncherRoot::tell_of_troubles() {
    // Each trouble is collected as a card of its own first, because only one can be shown: a
    // second show_status() would replace the first.
    std::vector<LauncherStatus> troubles;
    const std::vector<std::string> hanging = work_.mods.state.found_hanging();
    if (!hanging.empty()) { // once: from then on they are switched off like any other
        work_.mods.state.set_all_enabled(hanging, false);
        troubles.push_back(
            {Kind::ERROR, "A mod hung the program the last time.",
             join_texts(hanging, ", ") + " is off now. You can switch it on again under Mods."});
    }
    if (work_.diagnostics.take_crash_notice()) {
        troubles.push_back({Kind::ERROR, "The last session ended unexpectedly.",
                            "About > Report a bug will save a file with the logs in it."});
    }
    if (work_.settings.unreadable()) {
        const std::string file = text_of_path(work_.settings.path());
        troubles.push_back(
            {Kind::ERROR, "Your settings could not be read.",
             "The defaults hold for now. Once you change one, your file is kept as " + file +
                 ".unreadable."});
    }
    if (troubles.empty()) {
        return;
    }
    // The first trouble keeps its title and the others are added to its detail, each on a new
    // line. With a hung mod and unreadable settings, the card is titled after the mod and ends
    // with the words about the settings.
    LauncherStatus& told = troubles.front();
    for (const LauncherStatus& other : std::span(troubles).subspan(1)) {
        told.detail += "\n" + other.title + " " + other.detail;
    }
    show_status(told);
}

void Gen2LauncherRoot::fetch_pictures() {
    for (const auto& [cartridge, slot] : shelf_.in_sight()) {
        // Slots count from the middle: 0 is shown whole, -1 fades to the left and 1 to the right.
        pictures_.fetch(cartridge->id(), !cartridge->imported(),
                        slot == 0  ? Fade::NONE
                        : slot < 0 ? Fade::LEFT
                                   : Fade::RIGHT);
    }
}

void Gen2LauncherRoot::reload() {
    const Gen2Options& options = work_.settings.current();
    const std::vector<std::string> offered = options.offered_cartridges();
    // The cartridge played last comes first. Without one it is the first offered whose cache
    // exists in whatever state: if A is missing, B outdated and C usable, B is taken. If nothing
    // is imported, the shelf is built with an empty id.
    std::string first = options.last_played;
    if (first.empty()) { // who has not played yet looks for what has been imported
        const auto imported = std::ranges::find_if(offered, [this](const std::string& id) {
            return work_.library.state(id) != CacheState::MISSING;
        });
        first = imported == offered.end() ? "" : *imported;
    }
    // The slots have to exist before refresh_cartridges() can give them their states by id.
    shelf_.build(offered, first);
    refresh_cartridges();
}

// Asks the library anew for every offered cartridge, so it also picks up what another process has
// changed. Only usable ones enter imported_, and only for those does advance() prepare pictures.
void Gen2LauncherRoot::refresh_cartridges() {
    imported_.clear();
    for (const std::string& id : work_.settings.current().offered_cartridges()) {
        const CacheState state = work_.library.state(id);
        shelf_.set_slot_state(id, state, words_of(state).note);
        if (state == CacheState::USABLE) {
            imported_.push_back(id);
        }
    }
    // The shelf keeps its own flag, and this is where it is let go after an import:
    // finish_import() has emptied import_ before it calls here.
    shelf_.set_busy(busy());
    // The id in the middle may be the same while its cache is a new one. An empty id matches
    // neither a cartridge nor "none", so the next tick loads the title again.
    backdrop_id_.clear();
}

/// The title of the cartridge in the middle runs behind the shelf.
void Gen2LauncherRoot::refresh_backdrop() {
    // On every other page nothing counts as selected, so the title goes away there and comes back
    // with the shelf.
    const ShelfCartridge* selected =
        shell_.current() == "shelf" ? shelf_.selected_cartridge() : nullptr;
    const std::string id = selected && selected->imported() ? selected->id() : "none";
    // This runs in every tick; the comparison keeps the library from being opened each time.
    if (id == backdrop_id_) {
        return;
    }
    backdrop_id_ = id;
    SharedPicture picture;
    if (id == "none") {
        backdrop_.hide();
    } else {
        picture = backdrop_.show(work_.library.open(id));
    }
    // With "none" the picture is still empty here, and that takes the old title off the shell.
    shell_.set_backdrop_art(picture, true);
}

void Gen2LauncherRoot::advance(double seconds) {
    // The shelf moves first, so that the backdrop follows the selection of this tick and not of
    // the one before.
    shelf_.advance(seconds);
    refresh_backdrop();
    if (SharedPicture picture = backdrop_.advance(seconds)) {
        shell_.update_backdrop_art(std::move(picture));
    }
    // An import has no loop of its own: it gets one step in each tick, which keeps the window
    // alive meanwhile. The step that returns false was the last.
    if (import_ && !import_->step()) {
        finish_import();
    }
    // Preparing pictures waits while an import or a start is under way, so as not to slow it down.
    if (!busy()) {
        pictures_.prepare(imported_);
    }
}

void Gen2LauncherRoot::show_status(const LauncherStatus& status) {
    status_ = status;
    shell_.toast()->show(status);
}

// Importing.

void Gen2LauncherRoot::insert(const std::string& id) {
    if (busy()) {
        return;
    }
    // The state is read from the library and not from the slot, which may show an older one.
    const CacheState state = work_.library.state(id);
    if (state == CacheState::USABLE) { // another window has imported it meanwhile
        refresh_cartridges();
        shelf_.play_insert(id);
    } else if (needs_reimport(state)) {
        ask_for_update(id, state);
    } else {
        // No id is passed for an empty place, so a dump of another offered cartridge is welcome
        // too. The ways through a sheet pass theirs and accept no other.
        choose_dump();
    }
}

void Gen2LauncherRoot::ask_for_update(const std::string& id, CacheState state) {
    // The action holds its own copy of the id, because the sheet is answered long after this call
    // has returned.
    around_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
        .title = title_of(id),
        .texts = {{words_of(state).sentence}, {SAVES_ARE_SAFE}},
        .actions = {{"Import again", "download", Theme::PRIMARY, [this, id] { choose_dump(id); }}},
    }));
}

void Gen2LauncherRoot::choose_dump(const std::string& wanted) {
    // Asked again although insert() and manage() have done so: an import may have begun while
    // their sheet was open.
    if (busy()) {
        return;
    }
    show_status({Kind::INFO, "Choose a cartridge dump.",
                 "The importer identifies the cartridge by SHA-1, never by filename."});
    FileQuestion question{.title = "Choose a cartridge dump"};
    FileFilter& dumps = question.filters.emplace_back(FileFilter{"Cartridge dump", {}});
    // The filter takes its extensions from the registry, the same list that is_dump_extension()
    // searches, so dialog and drop agree on what looks like a dump.
    dumps.extensions.assign(std::begin(RomRegistry::EXTENSIONS), std::end(RomRegistry::EXTENSIONS));
    question.filters.push_back({"All files", {}});
    picker_ = around_.files.ask(question, [this, wanted](const auto& path) {
        // The connection ends first, or close_picker() would still take the dialog for open and
        // go_back() would spend a step on it. Without a path nothing is imported.
        picker_.end();
        if (path) {
            import(*path, wanted);
        }
    });
}

bool Gen2LauncherRoot::close_picker() {
    // Has to be read before end(), which cuts the connection. The answer tells go_back() whether
    // this used up the step.
    const bool open = picker_.connected();
    picker_.end();
    return open;
}

void Gen2LauncherRoot::import_rom_path(const std::filesystem::path& path) {
    import(path, {});
}

void Gen2LauncherRoot::import(const std::filesystem::path& path, const std::string& wanted) {
    // The last gate for every way in, since a file dialog may be answered after a dropped dump has
    // started an import.
    if (busy()) {
        return;
    }
    // This only sets the run up and makes busy() true; the work is done by the steps in advance().
    // The offered cartridges are handed over as they are now.
    import_ = std::make_unique<ImportRun>(
        work_.folders, work_.facts, work_.importers,
        ImportRun::Job{path, work_.settings.current().offered_cartridges(), wanted},
        ImportRun::Listener{
            [this](const LauncherStatus& status) { show_status(status); },
            [this](double percent) { shell_.toast()->set_progress(true, percent); }});
    shelf_.set_busy(true);
}

void Gen2LauncherRoot::finish_import() {
    // Moving the run out makes busy() false for all that follows, while its message and game id
    // live on until the end of this method.
    const std::unique_ptr<ImportRun> ended = std::move(import_);
    shell_.toast()->set_progress(false);
    if (!ended->ok()) {
        work_.log.info("import", ended->message()); // a small window cuts it short
    }
    for (const std::string& remark : ended->remarks()) {
        work_.log.info("import", remark);
    }
    if (!ended->ok()) {
        around_.play_sound("error");
        show_status({Kind::ERROR, "Import stopped.", ended->message()});
    } else {
        work_.session.select_game(ended->game_id());
        show_status({Kind::SUCCESS, "Import complete.", ended->message()});
    }
    // Needed after a failure as well, because it frees the shelf. After a success the slot must
    // know its cartridge before the shelf turns to it and plays the insertion.
    refresh_cartridges();
    if (ended->ok()) {
        shelf_.focus_game(ended->game_id());
        shelf_.play_insert(ended->game_id());
    }
    shell_.log_layers("import");
}

// Looking after a cartridge.

void Gen2LauncherRoot::manage(const std::string& id) {
    if (busy()) {
        return;
    }
    // The state decides what the sheet offers: a missing cartridge has no cache to open or delete,
    // while its art can be changed in any case.
    const CacheState state = work_.library.state(id);
    const std::filesystem::path folder = work_.library.directory(id);
    QuestionSheet::Content sheet{.title = title_of(id), .texts = {{words_of(state).sentence}}};
    if (needs_reimport(state)) {
        sheet.texts.push_back({SAVES_ARE_SAFE});
    }
    sheet.texts.push_back({text_of_path(folder), true});
    if (state != CacheState::MISSING) {
        sheet.buttons.push_back({"Open cache folder", "folder", Theme::NEUTRAL,
                                 [this, folder] { around_.desktop.open_folder(folder); }, "",
                                 true});
        sheet.buttons.push_back({.label = "Delete cache",
                                 .glyph = "trash",
                                 .variant = Theme::DANGER,
                                 .run = [this, id] { delete_cache(id); },
                                 .apart = true});
    }
    sheet.buttons.push_back({"Use your own art", "gallery", Theme::NEUTRAL,
                             [this, id] { choose_art(id); },
                             "Replace this cartridge's picture with an image of your own"});
    if (art_.has_custom_art(id)) {
        sheet.buttons.push_back({"Use the default art", "refresh", Theme::NEUTRAL,
                                 [this, id] { revert_cartridge_art(id); }});
    }
    // Even for a missing cartridge the id goes along, so from this sheet only a dump of this very
    // cartridge is accepted, unlike with insert().
    sheet.actions.push_back({state == CacheState::MISSING ? "Import" : "Re-import", "download",
                             Theme::PRIMARY, [this, id] { choose_dump(id); }});
    around_.ask(std::make_unique<QuestionSheet>(std::move(sheet)));
}

void Gen2LauncherRoot::delete_cache(const std::string& id) {
    if (busy()) { // the sheet may have been open when a dump was dropped on the window
        return;
    }
    const std::filesystem::path folder = work_.library.directory(id);
    // The files go before anything is shown, so that the shelf does not eject a cartridge whose
    // removal fails. A running import elsewhere gets its own words; for other reasons the folder
    // is named, where the user can look.
    if (const Result removed = remove_imported(id, work_.folders); !removed) {
        around_.play_sound("error");
        show_status({Kind::ERROR, "Could not remove the " + title_of(id) + " cache.",
                     removed.reason == refusals::IMPORT_RUNNING
                         ? "Another tavrel is importing a cartridge. Try again when it is done."
                         : text_of_path(folder)});
        refresh_cartridges();
        return;
    }
    // Kept as a function because it may have to wait for the ejection. Refreshing earlier would
    // empty the slot while its cartridge is still moving.
    const auto tell = [this, id] {
        show_status({Kind::INFO, "Removed the " + title_of(id) + " cache.",
                     "Your saves were not touched. Import the cartridge again to play."});
        refresh_cartridges();
    };
    const ShelfCartridge* const cartridge = shelf_.cartridge(id);
    // The slot still has its state from the last refresh, so imported() is true here although the
    // files are gone. A cartridge that is not on the shelf, or was not usable, has nothing to
    // eject and is reported at once.
    if (cartridge && cartridge->imported()) {
        shelf_.play_eject(id, tell);
    } else {
        tell();
    }
}

void Gen2LauncherRoot::choose_art(const std::string& id) {
    picker_ = around_.files.ask(
        {.title = "Choose cartridge art", .filters = {{"Image", {"png", "webp", "jpg", "jpeg"}}}},
        [this, id](const auto& path) {
            picker_.end();
            if (path) {
                adopt_cartridge_art(id, *path);
            }
        });
}

Result Gen2LauncherRoot::adopt_cartridge_art(const std::string& id,
                                             const std::filesystem::path& path) {
    const Result adopted = art_.adopt(id, path);
    // A refused picture leaves the shown art alone. The result is also returned, for callers that
    // want more than the toast.
    if (!adopted.ok) {
        show_status({Kind::ERROR, "That art was not used.",
                     VellCartridgeArt::refusal_text(adopted.reason)});
        return adopted;
    }
    refresh_art(id);
    show_status({Kind::SUCCESS, title_of(id) + " is wearing your own art.",
                 "Cartridge options has a way back to the default."});
    return adopted;
}

void Gen2LauncherRoot::revert_cartridge_art(const std::string& id) {
    // If there was nothing to take back, nothing is said.
    if (art_.revert(id)) {
        refresh_art(id);
        show_status({Kind::INFO, title_of(id) + " is wearing its own art again.",
                     "The picture you chose was removed."});
    }
}

void Gen2LauncherRoot::refresh_art(const std::string& id) {
    // The kept pictures have to go before the cartridge looks for its art again, or it could be
    // given the old one. A cartridge that is not on the shelf needs no more than that.
    pictures_.forget(id);
    if (ShelfCartridge* const cartridge = shelf_.cartridge(id)) {
        cartridge->refresh_art();
    }
}

// Playing.

void Gen2LauncherRoot::play(const std::string& id) {
    if (busy()) {
        return;
    }
    // Some editions can be imported but not played yet, so a usable cache is not enough.
    if (!RomRegistry::is_playable(id)) {
        show_status({Kind::INFO, title_of(id) + " is not playable yet.",
                     "Its cartridge is read and cached; the world is not built."});
        return;
    }
    // The cache is not what the shelf took it for. The slots are brought up to date and insert()
    // chooses what follows: if the cache was deleted meanwhile, the state is MISSING and the file
    // dialog opens.
    if (!work_.library.open_for_play(id)) {
        refresh_cartridges();
        insert(id);
        return;
    }
    if (!work_.session.select_game(id)) {
        show_status({Kind::ERROR, "Could not select " + title_of(id) + ".",
                     "The registry did not recognise that cartridge."});
        return;
    }
    // Written only when it changes, so playing the same cartridge again does not touch the
    // settings file. It is stored before the start, because the restart comes last.
    if (work_.settings.current().last_played != id) {
        work_.settings.current().last_played = id;
        work_.settings.save();
    }
    // Nothing in this class sets it back: from here on busy() holds, and imports, sheets and going
    // back are turned down while the start plays.
    launching_ = true;
    shelf_.set_busy(true);
    // One after the other: the shelf's animation, then the flash, and only when that has ended the
    // restart.
    shelf_.play_start(id, [this] { shell_.flash([this] { work_.session.restart(); }); });
}

// The rest.

void Gen2LauncherRoot::dropUrls(const QList<QUrl>& urls) {
    std::vector<std::filesystem::path> paths;
    for (const QUrl& url : urls) {
        // A web address dragged from a browser has no path and is left out. If nothing remains,
        // drop() gets an empty list and says that there is nothing to import.
        if (url.isLocalFile()) {
            paths.push_back(path_of(url.toLocalFile().toStdString()));
        }
    }
    drop(paths);
}

void Gen2LauncherRoot::drop(const std::vector<std::filesystem::path>& paths) {
    if (busy()) {
        return;
    }
    // The order of the list decides and one file is taken. Of "notes.txt" and "mod.zip" the first
    // is passed over, unless its size is that of a known dump, and the archive is installed.
    for (const std::filesystem::path& path : paths) {
        const std::string extension = extension_of(path);
        if (extension == "zip") {
            import_mod_path(path);
            return;
        }
        std::error_code error;
        // A single file is tried whatever its name, because the importer goes by content. The
        // overload with an error code answers false for a path that cannot be read, where the
        // other would throw.
        const bool alone = paths.size() == 1 && std::filesystem::is_regular_file(path, error);
        if (is_dump_extension(extension) || RomVerifier::has_known_size(path) || alone) {
            import_rom_path(path);
            return;
        }
    }
    show_status({Kind::ERROR, "Nothing to import there.", "Drop a cartridge dump or a mod .zip."});
}

void Gen2LauncherRoot::choose_mod() {
    if (busy()) {
        return;
    }
    picker_ =
        around_.files.ask({.title = "Choose a mod .zip", .filters = {{"Mod archive", {"zip"}}}},
                          [this](const auto& path) {
                              picker_.end();
                              if (path) {
                                  import_mod_path(*path);
                              }
                          });
}

void Gen2LauncherRoot::import_mod_path(const std::filesystem::path& path, bool replace) {
    Gen2ModInstaller installer(work_.folders, work_.mods.state, work_.mods.stored_options);
    const auto installed = installer.install_zip(path, replace);
    // Nothing is replaced unasked: the first run stops with this reason, and the answer calls this
    // method again with the same path and replace set.
    if (installed.reason == refusals::ALREADY_INSTALLED) {
        around_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
            .title = "Replace mod",
            .texts = {{installed.detail + " is already installed. Replace it with this archive?"}},
            .actions = {{"Replace", "download", Theme::PRIMARY,
                         [this, path] { import_mod_path(path, true); }}},
            .careful = true,
        }));
    } else if (installed.reason == refusals::ARCHIVE_HAS_NO_MANIFEST && holds_dump(path)) {
        // The archive is opened a second time only when its manifest is missing, so a mod that
        // happens to carry a dump-sized file is not mistaken for a dump.
        show_status({Kind::ERROR, "That archive holds a cartridge dump.", "Unpack it first."});
    } else if (!installed) {
        show_status({Kind::ERROR, "That mod was not installed.", VellModRefusal::text(installed)});
    } else {
        work_.session.reload_mods(); // else those that run would stay, and the new one out
        // Tells the listeners only after the session has read the mods again, so that they find
        // the new one.
        mods_changed();
        show_status({Kind::SUCCESS, "Installed " + installed.name + ".",
                     std::to_string(installed.files) + " files in " +
                         text_of_path(work_.folders.user / "mods" / installed.id) + "."});
    }
}

void Gen2LauncherRoot::go_back() {
    // Each call undoes one thing, and the first that applies ends it. With a dialog over a sheet
    // on another page, the first call closes the dialog, the second the sheet, the third returns
    // to the shelf and the fourth asks whether to quit. While busy, none of this happens.
    if (busy() || close_picker() || around_.close_sheet()) {
        return;
    }
    if (shell_.current() != "shelf") {
        shell_.select("shelf");
    } else {
        ask_to_quit();
    }
}

void Gen2LauncherRoot::ask_to_quit() {
    // The words hold when the question is put, because go_back() does not get this far during an
    // import or a start.
    around_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
        .title = "Quit tavrel",
        .texts = {{"Close the app? Nothing is running, so there is nothing to lose."}},
        .actions = {{"Quit", "power", Theme::DANGER, around_.quit}},
    }));
}

} // namespace tavrel
