/*
 * Takes save slots out to files and brings files in again, both as JSON and as cartridge battery
 * saves, and fetches games that were played with another dump. File dialogs and question sheets
 * answer through callbacks, which work on the slot selected at that time. A battery coming in
 * passes through open_battery() and then put_into_slot(), directly or by way of a free slot. One
 * going out is made by patch(), once to try the chosen file and once more to write the result.
 * Outcomes are reported through tell() and fail().
 */
#include "game/core/files/files.h"
#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/launcher/look/qt_text.h"
#include "game/launcher/saves/slots_model.h"
#include "game/rom/rom_registry.h"
#include "game/save/new_game.h"

/// Save slots that go out as files and come in again: our own, and cartridges' batteries.
namespace tavrel {

namespace fs = std::filesystem;

namespace {

using Kind = LauncherStatus::Kind;

constexpr std::uintmax_t MAX_BATTERY_FILE = 1 << 20;
const FileFilter SLOT_FILES{"tavrel save", {"json"}};
const FileFilter BATTERY_FILES{"Cartridge save", {"sav"}};
const FileFilter ANY_SAVE{"tavrel or cartridge save", {"json", "sav"}};
const FileFilter ALL_FILES{"All files", {}};

/// Of the second generation's battery saves only player and party are read and written.
bool brings_whole_game(const GameData& data) {
    return data.generation() == RomRegistry::GEN1;
}

Result read_battery(const fs::path& file, Bytes& bytes) {
    std::error_code error;
    // On an error file_size() returns the largest possible number, so without the test of error a
    // missing file would be called too large. It goes on to read_file() instead and is refused as
    // one that could not be opened.
    if (fs::file_size(file, error) > MAX_BATTERY_FILE && !error) {
        return Result::refusal("The selected file is too large for a cartridge save.");
    }
    std::optional<Bytes> read = read_file(file, MAX_BATTERY_FILE);
    if (!read) {
        return Result::refusal("The selected file could not be opened.");
    }
    bytes = std::move(*read);
    return bytes.empty() ? Result::refusal("The selected file is empty.") : Result::success();
}

std::string counted(std::size_t games) {
    return std::to_string(games) + (games == 1 ? " saved game" : " saved games");
}

/// Our own saves are text, in which no byte is 0; whatever else they are called.
bool is_battery(const fs::path& file) {
    // A file that cannot be read does not count as a battery. It goes on to the store's import,
    // which then has to report the failure.
    const std::optional<Bytes> bytes = read_file(file, MAX_BATTERY_FILE);
    return bytes && is_one_of(0, *bytes);
}

} // namespace

// Builds a name from game, slot and label. With the id "abc", slot number 2 and the label "My Run:
// 1/2" it gives "abc-slot-2-my-run_-1_2" and the extension. Slashes in a label must go, or they
// would be read as directories.
std::string SlotsModel::export_name(const char* extension) const {
    std::string name = (data_ ? data_->id() + "-" : "") + "slot-" + number();
    if (const std::string label = trimmed(row().label); !label.empty()) {
        name += "-" + label;
    }
    name = lower_case(name);
    constexpr std::string_view UNFIT = ":/\\?*\"|%<>"; // for names of files
    for (char& letter : name) {
        letter = letter == ' ' ? '-' : UNFIT.find(letter) != std::string_view::npos ? '_' : letter;
    }
    return name + "." + extension;
}

void SlotsModel::exportSlot() {
    dialog_ = parts_.files.ask(
        {.title = "Export this save slot",
         .save = true,
         .suggested_name = export_name("json"),
         .filters = {SLOT_FILES}},
        [this](const auto& path) {
            // The dialog is ended before the answer is looked at, as a cancelled one also has to
            // be closed. No path means that the user cancelled, and nothing is reported.
            dialog_.end();
            if (!path) {
                return;
            }
            const Result exported = parts_.store.export_slot(slot_, *data_, *path);
            if (exported) {
                tell({Kind::SUCCESS, "Exported slot " + number() + ".", text_of_path(*path)});
            } else {
                fail("The save was not exported.", exported);
            }
        });
}

void SlotsModel::importSlot() {
    if (!data_) {
        return;
    }
    dialog_ = parts_.files.ask(
        {.title = "Import a save", .filters = {ANY_SAVE, ALL_FILES}}, [this](const auto& path) {
            dialog_.end();
            if (!path) {
                return;
            }
            // The content decides and not the extension, since the filter for all files lets any
            // name through. open_battery() has already reported its own failures, so there is
            // nothing to add when it returns none.
            if (is_battery(*path)) {
                if (const auto battery = open_battery(*path)) {
                    put_into_free_slot(*battery);
                }
                return;
            }
            const Gen2SaveStore::Loading imported = parts_.store.import_slot(*path, *data_);
            if (!imported) {
                fail("That save was not imported.", imported);
                return;
            }
            // The store has chosen the slot. The selection follows it before the message names the
            // slot.
            slot_ = imported.save->slot;
            tell({Kind::SUCCESS, "Imported into slot " + number() + ".", text_of_path(*path)});
            refresh();
        });
}

// Games lie apart by the dump that they were played with, and a better one shows none of them.

QString SlotsModel::former_games() const {
    std::size_t games = 0;
    for (const Gen2SaveStore::Former& former : former_) {
        games += former.slots.size();
    }
    return games == 0 ? "" : qt(counted(games) + " of another dump");
}

void SlotsModel::offerFormerGames() {
    refresh(); // another window may have taken them
    if (former_.empty()) {
        return;
    }
    std::size_t games = 0, fitting = 0;
    QuestionSheet::Content sheet{.title = "Your saved games", .dismissal = "Leave them"};
    for (const Gen2SaveStore::Former& former : former_) {
        games += former.slots.size();
        // Counts per former dump how many games this one can continue. The directories are listed
        // even if nothing in them fits.
        fitting += parts_.store.count_fitting(former, *data_);
        sheet.texts.push_back({text_of_path(parts_.store.directory_for(former.dump)), true});
    }
    std::string words = counted(games) + " of " + data_->title() + " came from another dump of it.";
    // The action is offered only if at least one game fits; otherwise the sheet can just be
    // dismissed. With 2 of 3 fitting it says "2 of them", and with 3 of 3 "all of them".
    if (fitting > 0) {
        words += fitting == games ? " This one can go on with all of them."
                                  : format_text(" This one can go on with %zu of them.", fitting);
        sheet.actions = {{"Take them along", "save", Gen2LauncherTheme::PRIMARY,
                          [this] { take_former_games(); }}};
    } else {
        words += " This one cannot go on with them.";
    }
    // The opening text goes in front last, because its counts are complete only after the loop,
    // which has already added the directories.
    sheet.texts.insert(sheet.texts.begin(), {{words}, {"What is not taken along stays here:"}});
    parts_.ask(std::make_unique<QuestionSheet>(std::move(sheet)));
}

void SlotsModel::take_former_games() {
    Result taken = parts_.store.take_former_games(*data_);
    // Reads former_ anew, so that the loop below names just the directories where games are left.
    // Some can be left after a success too, and then the message of success lists them.
    refresh();
    std::string left;
    for (const Gen2SaveStore::Former& former : former_) {
        left += (left.empty() ? "The others are still here:\n" : "\n") +
                text_of_path(parts_.store.directory_for(former.dump));
    }
    if (!taken) {
        taken.detail += (taken.detail.empty() ? "" : "\n") + left;
        fail("Not all saved games came along.", taken);
    } else {
        tell({Kind::SUCCESS, "Your saved games came along.", left});
    }
}

// Battery saves.

void SlotsModel::importBattery() {
    dialog_ = parts_.files.ask(
        {.title = "Choose an original cartridge save", .filters = {BATTERY_FILES, ALL_FILES}},
        [this](const auto& path) {
            dialog_.end();
            const auto battery = path ? open_battery(*path) : std::nullopt;
            // An occupied slot is not overwritten without a question. An empty one has nothing to
            // lose and is filled at once.
            if (battery && row().exists) {
                ask_for_place(*battery);
            } else if (battery) {
                put_into_slot(*battery);
            }
        });
}

/// A battery save takes the place of a whole game, or an empty slot.
void SlotsModel::ask_for_place(const Gen2SramAdapter::Imported& battery) {
    // The wording depends on how much the battery brings along. Both actions hold their own copy
    // of it, as they may run after the caller's is gone.
    parts_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
        .title = "Replace slot " + number() + "?",
        .texts = {{!brings_whole_game(*data_)
                       ? "Only player and party of this cartridge save come along. Money, items, "
                         "boxes and the story begin anew."
                   : battery.left_out.empty()
                       ? "The whole game of this cartridge save comes along."
                       : "The game of this cartridge save comes along, but not everything in it."},
                  {"The game in the slot is lost, and its backup too. An empty slot keeps both."}},
        .actions = {{"Use an empty slot", "plus", Gen2LauncherTheme::PRIMARY,
                     [this, battery] { put_into_free_slot(battery); }},
                    {"Replace", "", Gen2LauncherTheme::DANGER,
                     [this, battery] { put_into_slot(battery); }}},
        .careful = true}));
}

// Reports each failure itself, so callers only have to test whether they got a battery.
std::optional<Gen2SramAdapter::Imported> SlotsModel::open_battery(const fs::path& file) {
    if (!data_) {
        fail("Save import unavailable.", "No imported cartridge cache is selected.");
        return std::nullopt;
    }
    Bytes bytes;
    if (const Result read = read_battery(file, bytes); !read) {
        fail("Save import failed.", read);
        return std::nullopt;
    }
    // slot_ can be negative, and the import is then given slot 0. put_into_slot() writes the final
    // slot into the save in either case.
    Gen2SramAdapter::Imported battery =
        Gen2SramAdapter::import_bytes(parts_.facts, *data_, std::max(slot_, 0), bytes);
    if (!battery) {
        fail("Save import rejected.", battery);
        return std::nullopt;
    }
    return battery;
}

void SlotsModel::put_into_free_slot(const Gen2SramAdapter::Imported& battery) {
    // Remembers the selection, because put_into_slot() writes to slot_ and the free slot has to be
    // selected before it is known whether the import succeeds. On a failure the former slot is
    // selected again.
    const int before = slot_, free = parts_.store.next_free_slot(dump_of(*data_));
    if (free < 0) {
        fail("No empty slot is left.", "Delete a save to free one.");
        return;
    }
    slot_ = free;
    if (!put_into_slot(battery)) {
        select(before);
    }
}

bool SlotsModel::put_into_slot(const Gen2SramAdapter::Imported& battery) {
    Gen2SaveData save = battery.save;
    save.slot = slot_;
    begin_story(save, *data_, parts_.clock);
    const Result saved = parts_.store.save(save, *data_);
    // A refusal for want of a backup still means that the save itself was written. The import then
    // goes on as a success and returns true, but the message at the end goes through fail() to
    // tell of the missing backup.
    const bool lies_there = saved || saved.reason == Gen2SaveStore::NO_BACKUP;
    if (!lies_there) {
        fail("Save import failed.", saved);
        if (saved.reason == Gen2SaveStore::CHANGED_ELSEWHERE) {
            refresh(); // the user sees what is there, and may choose again
        }
        return false;
    }
    // The stored game has just been replaced, so the session has to load it again instead of going
    // on with the former one.
    parts_.session.reload_selected_save();
    naming_ = false;
    std::string detail =
        !brings_whole_game(*data_) ? "Player and party came along. The story begins anew."
        : battery.left_out.empty() ? "The whole game came along."
                                   : "The game came along, but not everything in it.";
    if (battery.copy == "backup") {
        detail += " The file's backup was read, since the rest is damaged.";
    }
    if (saved) {
        tell({Kind::SUCCESS, "Save imported into slot " + number() + ".", detail});
    } else {
        fail("Save imported into slot " + number() + ", but it has no backup.",
             saved.detail + " " + detail);
    }
    refresh();
    // Comes after the refresh and opens a sheet only if something was left out.
    tell_what_stayed(battery.left_out);
    return true;
}

void SlotsModel::tell_what_stayed(const std::vector<std::string>& sentences) {
    if (sentences.empty()) {
        return;
    }
    QuestionSheet::Content sheet{.title = "Not everything came along"};
    for (const std::string& sentence : sentences) {
        sheet.texts.push_back({sentence});
    }
    sheet.texts.push_back({"It is still where it was.", true});
    parts_.ask(std::make_unique<QuestionSheet>(std::move(sheet)));
}

/// The selected slot in a copy of a battery save.
Gen2SramAdapter::Exported SlotsModel::patch(const fs::path& base) const {
    // Loads the slot from the store and writes it into the bytes of the base file in memory; the
    // file itself is only read. Whichever step fails first, its refusal is what the caller gets.
    const Gen2SaveStore::Loading loaded = parts_.store.load_result(slot_, *data_);
    if (!loaded) {
        return {loaded};
    }
    Bytes bytes;
    if (Result read = read_battery(base, bytes); !read) {
        return {std::move(read)};
    }
    return Gen2SramAdapter::export_bytes(parts_.facts, *data_, *loaded.save, bytes);
}

void SlotsModel::exportBattery() {
    // The steps stand here in reverse, since each one needs the next: the question at the end
    // leads to choose_base, that to choose_target, and that to export_battery(). They capture one
    // another and the path by value, because they may run after this function has returned.
    const auto choose_target = [this](const fs::path& base) {
        tell({Kind::INFO, "Now choose where to save the new .sav.", text_of_path(base.filename())});
        dialog_ = parts_.files.ask({.title = "Export this slot as a cartridge save",
                                    .save = true,
                                    .suggested_name = export_name("sav"),
                                    .filters = {BATTERY_FILES}},
                                   [this, base](const auto& target) {
                                       dialog_.end();
                                       if (target) {
                                           export_battery(base, *target);
                                       }
                                   });
    };
    const auto choose_base = [this, choose_target] {
        dialog_ = parts_.files.ask({.title = "Choose the cartridge save to write into",
                                    .filters = {BATTERY_FILES, ALL_FILES}},
                                   [this, choose_target](const auto& base) {
                                       dialog_.end();
                                       if (!base) {
                                           return;
                                       }
                                       // Tries the patch now and drops the result, so that an
                                       // unfit file is reported before the user is asked for a
                                       // target.
                                       if (const Result patched = patch(*base); !patched) {
                                           fail("The save was not exported.", patched);
                                       } else {
                                           choose_target(*base);
                                       }
                                   });
    };
    ask("Export slot " + number() + " as a .sav",
        std::string("First choose your cartridge save for this game: the .sav your emulator or "
                    "flash cart uses. ") +
            (brings_whole_game(*data_)
                 ? "This slot is written into a copy of it, "
                 : "Only player and party of this slot are written into a copy of it. Money, "
                   "items, boxes and the story stay as the file has them, ") +
            "and the original is not changed. Then choose where to save the new file.",
        "Choose cartridge save", choose_base);
}

bool SlotsModel::export_battery(const fs::path& base, const fs::path& target) {
    // Patches anew from the path, so the file written has the slot and the base as they are now.
    // written takes over just the outcome, which the checks below may replace, while the bytes
    // stay in patched.
    const Gen2SramAdapter::Exported patched = patch(base);
    Result written = patched;
    std::error_code error;
    // Compares the files and not their names, so another spelling of the path or a link is caught
    // too. It has to come before the write, which would overwrite the original. A target that does
    // not exist yet gives false, and passing error keeps that from throwing.
    if (written && fs::equivalent(base, target, error)) {
        written = Result::refusal("That is the file to start from. Choose another name.");
    }
    if (written && !write_file(target, patched.raw)) {
        written = Result::refusal("The file could not be written.");
    }
    if (!written) {
        fail("The save was not exported.", written);
        return false;
    }
    tell({Kind::SUCCESS, "Exported slot " + number() + " as a cartridge save.",
          text_of_path(target)});
    std::vector<std::string> letters;
    // Each entry names the holder of a letter whose text did not go into the file. With none,
    // tell_what_stayed() shows nothing.
    for (const std::string& holder : patched.letters) {
        letters.push_back("The text of the letter that " + holder + " holds.");
    }
    tell_what_stayed(letters);
    return true;
}

} // namespace tavrel
