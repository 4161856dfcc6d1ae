/*
 * Keeps saved games on disk, one folder for each dump, with a main file and a backup for each
 * slot. Reading goes from read() through load_file and load_record, and turns to the backup where
 * the main file fails. Writing goes from save() or write() to write_both, which compares the slot
 * with known_ under a folder lock and refuses if another window has changed it. known_ holds a
 * digest of what this store last accepted or wrote, so loading, listing and writing must keep it
 * up to date. The last part moves games from the folder of one dump to that of another so that it
 * can be stopped and repeated.
 */
#include "game/save/save_store.h"

#include <unistd.h>

#include <limits>
#include <tuple>

#include "game/core/clock.h"
#include "game/core/files/digest.h"
#include "game/core/files/files.h"
#include "game/core/files/folder_lock.h"
#include "game/core/json.h"
#include "game/core/log.h"
#include "game/core/numbers.h"
#include "game/data/game_data.h"
#include "game/save/mod_content.h"
#include "game/save/new_game.h"
#include "game/save/save_validator.h"
#include "game/save/slot_file.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

// Slot 0 lies in slot_0.json, its backup in slot_0.json.bak and the note of a move in
// slot_0.json.moved. Files count from 0, while most messages to the player count from 1.
constexpr std::string_view SLOT_PREFIX = "slot_", SLOT_SUFFIX = ".json", BACKUP_SUFFIX = ".bak";
constexpr std::string_view NOTE_SUFFIX = ".moved"; ///< tells which game went where
constexpr const char* APART = "apart";             ///< lies with games that fit no other dump
constexpr std::uintmax_t MAX_IMPORT_BYTES = std::uintmax_t{64} << 20;
constexpr std::string_view OWNERS = "mod_content"; ///< see ModContent::owners()
constexpr std::size_t DIGEST_CHARACTERS = 8;       ///< of the dump's, in the folder's name
constexpr std::chrono::seconds PATIENCE{1};        ///< with a program that hangs while it saves

constexpr bool is_slot(int slot) {
    return slot >= 0 && slot < Gen2SaveStore::MAX_SLOTS;
}

/// A file that cannot be looked at is taken to be there.
bool is_there(const fs::path& path) {
    // If the look fails, the type is none and not not_found. A slot in a folder that cannot be
    // read thus counts as occupied, and no new game is put there.
    std::error_code unknown;
    return fs::status(path, unknown).type() != fs::file_type::not_found;
}

/// Whether two paths lead to one folder, be it through a link.
bool is_same(const fs::path& a, const fs::path& b) {
    // Gives false if either folder is missing, without throwing.
    std::error_code missing;
    return fs::equivalent(a, b, missing);
}

struct FileState {
    fs::file_time_type time;
    std::uintmax_t size = 0;
    bool operator==(const FileState&) const = default;
};

FileState state_of(const fs::path& path) {
    std::error_code missing;
    // The calls with an error code do not throw. For a missing file they give fixed values, so two
    // looks at a missing file compare equal.
    return {fs::last_write_time(path, missing), fs::file_size(path, missing)};
}

/// The record in a slot's file as it stands there; nothing if the file is damaged.
std::optional<Record> record_in(const fs::path& path) {
    const std::string text = read_text_file(path).value_or("");
    const auto file = SlotFile::unwrap(text);
    auto value = file ? parse_json(file.json) : std::nullopt;
    return value && value->is_object() ? std::optional(std::move(value->get_object()))
                                       : std::nullopt;
}

std::optional<Record> record_in(const fs::path& path, const fs::path& backup) {
    std::optional<Record> row = record_in(path);
    if (!row) {
        row = record_in(backup);
    }
    return row;
}

/// Whether a game may be what became of another one. An earlier copy of that is not.
bool goes_on_from(const Record& before, const Record& game) {
    // Compares hours first, then minutes, then seconds: 10:05:00 comes after 9:59:59. Equal times
    // count as going on, since the game may not have been played since the move.
    const auto played = [](const Record& row) {
        const VellGameTime time = Gen2SaveData::from_record(row).save.game_time;
        return std::tuple<int, int, int>(time.hours, time.minutes, time.seconds);
    };
    return value_of(game, "player_id") == value_of(before, "player_id") &&
           played(game) >= played(before);
}

/// "species 300 of the mod "lamp", which is off, missing or no longer has it"; nothing if all is
/// there.
std::string missing_mod(const Gen2SaveData& save, const Record& stored, const GameData& data) {
    // The list of owners stands in the record beside the game's own fields and is not part of
    // Gen2SaveData, so the record is needed as well as the save.
    const auto missing = ModContent::missing(save, list_of(stored, OWNERS), data);
    return !missing               ? ""
           : missing->mod.empty() ? "a mod that brings " + missing->what
                                  : missing->what + " of the mod \"" + missing->mod +
                                        "\", which is off, missing or no longer has it";
}

/// Whether the game is sound once it has been settled; it stays as it is.
Result check(Gen2SaveData save, const GameData& data) {
    // The parameter is a copy on purpose: validation settles what it is given, and the caller's
    // game must not change.
    return Gen2SaveValidator::settle_and_validate(save, data);
}

} // namespace

// A row of the slot list together with the state of both files that it was made from. It is used
// again until a file's time or size or the revision of the game's content differs. The digest
// belongs to the same reading as the row.
struct Gen2SaveStore::KeptRow {
    FileState file, backup;
    std::int64_t content_revision = 0;
    SlotRow row;
    std::string content;
};

DumpId dump_of(const GameData& data) {
    return {data.id(), data.sha1()};
}

Gen2SaveStore::Gen2SaveStore(fs::path root, const Clock& clock, Log& log)
    : root_(std::move(root)), clock_(clock), log_(log) {}

fs::path Gen2SaveStore::directory_for(const DumpId& dump) const {
    // Only the first 8 characters of the digest go into the name. former_games relies on this: it
    // knows no more than those 8 of a dump and still gets the same folder from here.
    return root_ / path_of(dump.game_id + "_" + dump.sha1.substr(0, DIGEST_CHARACTERS));
}

fs::path Gen2SaveStore::path_for(const DumpId& dump, int slot) const {
    return directory_for(dump) /
           (std::string(SLOT_PREFIX) + std::to_string(slot) + std::string(SLOT_SUFFIX));
}

fs::path Gen2SaveStore::backup_path_for(const DumpId& dump, int slot) const {
    // The operator appends to the file name without a separator, so the backup lies beside its
    // game.
    return path_for(dump, slot) += BACKUP_SUFFIX;
}

Result Gen2SaveStore::reach(const DumpId& dump) const {
    // A missing file is no error here, so a folder that does not exist yet passes. The type none
    // means that the look itself has failed.
    std::error_code error;
    return fs::status(path_for(dump, 0), error).type() != fs::file_type::none
               ? Result()
               : refuse(text_of_path(directory_for(dump)) + ": " + error.message());
}

bool Gen2SaveStore::exists(const DumpId& dump, int slot) const {
    // A backup alone makes a slot occupied, as read() can still recover the game from it.
    return is_slot(slot) &&
           (is_there(path_for(dump, slot)) || is_there(backup_path_for(dump, slot)));
}

/// Each slot is looked for by its name: a folder that does not list its files may still hold them.
std::vector<int> Gen2SaveStore::occupied_slots(const DumpId& dump) const {
    std::vector<int> slots;
    for (int slot = 0; slot < MAX_SLOTS; ++slot) {
        if (exists(dump, slot)) {
            slots.push_back(slot);
        }
    }
    return slots;
}

int Gen2SaveStore::next_free_slot(const DumpId& dump) const {
    int free = 0;
    for (const int slot : occupied_slots(dump)) {
        // Works because the slots come in rising order. With 0, 1 and 3 occupied, free goes to 1,
        // then 2, and stays there. If all are occupied it ends at MAX_SLOTS, which is no slot, and
        // the result is -1.
        free += slot == free;
    }
    return is_slot(free) ? free : -1;
}

SlotRow Gen2SaveStore::empty_slot_row(int slot) {
    return {.slot = slot};
}

std::vector<SlotRow> Gen2SaveStore::slots_for(const GameData& data) {
    const DumpId dump = dump_of(data);
    std::vector<SlotRow> rows;
    for (int slot = 0; slot < MAX_SLOTS; ++slot) {
        const fs::path path = path_for(dump, slot);
        if (!exists(dump, slot)) {
            // Remembers the slot as empty. If another window puts a game there later, a write from
            // here finds content that differs from the empty entry and is refused.
            known_[path].clear();
            continue;
        }
        // The state is taken before the file is read. Should the file change during the reading,
        // the next call sees a different state and reads again.
        const KeptRow state{
            state_of(path), state_of(backup_path_for(dump, slot)), data.content_revision(), {}, {}};
        auto& kept = rows_[path];
        if (!kept || kept->file != state.file || kept->backup != state.backup ||
            kept->content_revision != state.content_revision) {
            KeptRow fresh = state;
            fresh.row = {.slot = slot, .exists = true};
            // load_result also accepts the slot's content into known_, from where it is copied
            // into the fresh row below.
            const Loading loaded = load_result(slot, data);
            fresh.row.valid = loaded.ok;
            fresh.row.needs = loaded.needs;
            fresh.row.message = loaded ? "Ready" : loaded.message;
            if (loaded) {
                const Gen2SaveData& save = *loaded.save;
                fresh.row.label = save.label;
                fresh.row.player_name = save.player_name;
                if (save.run_rules) {
                    fresh.row.challenge = save.run_rules->challenge();
                }
                fresh.row.run_over = save.brennock.run_over();
                fresh.row.played = save.game_time;
                if (save.world) {
                    fresh.row.map = save.world->map_id;
                    if (save.world->backup_warp) {
                        fresh.row.came_from = save.world->backup_warp->map;
                    }
                }
                // A game with a world but without saved_at falls back on the stamp in its world;
                // without a world the 0 stays.
                fresh.row.saved_at = save.saved_at > 0 || !save.world
                                         ? static_cast<double>(save.saved_at)
                                         : save.world->world_clock_stamp; // of an older program
            }
            fresh.content = known_[path];
            kept = std::make_shared<const KeptRow>(std::move(fresh));
        }
        // Done for a kept row as well: what the list shows is what a later write or deletion is
        // compared with.
        known_[path] = kept->content;
        rows.push_back(kept->row);
    }
    return rows;
}

Result Gen2SaveStore::refuse(std::string message) const {
    log_.warning("save", "refused: " + message);
    return Result::refusal(std::move(message));
}

Result Gen2SaveStore::refuse_changed() const {
    Result refused = refuse("another window has saved into this slot");
    // Callers tell this refusal from others by its reason: save_in_free_slot and move_games try
    // another place, and update only asks.
    refused.reason = CHANGED_ELSEWHERE;
    return refused;
}

Gen2SaveStore::Loading Gen2SaveStore::load_file(const fs::path& path, int slot,
                                                const GameData& data) const {
    const std::string name = format_text("save slot %d", slot + 1);
    const auto text = read_text_file(path);
    if (!text) {
        return {refuse(name + " could not be opened")};
    }
    const auto file = SlotFile::unwrap(*text);
    if (!file) {
        return {refuse(name + ": " + file.message)};
    }
    const auto value = parse_json(file.json);
    if (!value) {
        return {refuse(name + " is not valid JSON data")};
    }
    return load_record(*value, slot, data);
}

Gen2SaveStore::Loading Gen2SaveStore::load_record(const Value& stored, int slot,
                                                  const GameData& data) const {
    const std::string name = format_text("save slot %d", slot + 1);
    auto reading = Gen2SaveData::from_record(stored);
    if (!reading) {
        return {refuse(name + ": " + reading.message)};
    }
    reading.save.slot = slot; // a copied file belongs to where it lies now
    repair_gen1_starter(reading.save, data);
    if (reading.save.world) {
        reading.save.world->world_state.battle_tower().on_load();
    }
    // Comes before the validation, so that a game whose mod is switched off is told as waiting and
    // not as broken. The filled needs also keeps read() from turning to the backup.
    if (std::string needs = missing_mod(reading.save, as_record(stored), data); !needs.empty()) {
        Loading waiting{refuse(name + " needs " + needs)};
        waiting.needs = std::move(needs);
        return waiting;
    }
    // check() works on a copy, so the game that is returned has not been settled yet. load_result
    // and peek do what concerns mods; rename_slot leaves it out.
    if (const Result valid = check(reading.save, data); !valid) {
        return {refuse(name + ": " + valid.message)};
    }
    return {{}, std::make_shared<Gen2SaveData>(std::move(reading.save)), false, reading.migrated};
}

Gen2SaveStore::Loading Gen2SaveStore::load_result(int slot, const GameData& data) {
    // This way accepts the slot's content as known, while peek only looks: after a peek, a change
    // by another window is still noticed.
    Loading loaded = load_unsettled(slot, data);
    if (loaded) {
        ModContent::settle(*loaded.save, data);
    }
    return loaded;
}

Gen2SaveStore::Loading Gen2SaveStore::peek(int slot, const GameData& data) const {
    Loading loaded = read(slot, data);
    if (loaded) {
        ModContent::settle(*loaded.save, data);
    }
    return loaded;
}

Gen2SaveStore::Loading Gen2SaveStore::load_unsettled(int slot, const GameData& data) {
    const DumpId dump = dump_of(data);
    // Held over both steps, so that no write_both of another window gets between the digest and
    // the reading.
    const FolderLock alone(directory_for(dump), PATIENCE);
    accept(dump, slot);
    return read(slot, data);
}

Gen2SaveStore::Loading Gen2SaveStore::read(int slot, const GameData& data) const {
    const DumpId dump = dump_of(data);
    if (!is_slot(slot)) {
        return {refuse(format_text("save slot %d is out of range", slot))};
    }
    if (!exists(dump, slot)) {
        return {refuse(format_text("save slot %d is empty", slot + 1))};
    }
    const fs::path path = path_for(dump, slot), backup = backup_path_for(dump, slot);
    Loading loaded;
    // Without a main file nothing has been loaded, and this makes the test below go on to the
    // backup.
    loaded.ok = false;
    if (is_there(path)) {
        loaded = load_file(path, slot, data);
    }
    // A game that waits for a mod is whole: an older copy must not take its place.
    if (!loaded && loaded.needs.empty() && is_there(backup)) {
        Loading recovered = load_file(backup, slot, data);
        recovered.recovered = true;
        // The backup's answer counts if it loads or waits for a mod, or if the main file gave no
        // message because it is missing. If both are damaged, the message about the main file is
        // returned.
        if (recovered || !recovered.needs.empty() || loaded.message.empty()) {
            return recovered;
        }
    }
    return loaded;
}

/// Tells what a slot holds apart from everything else; "" for an empty one.
std::string Gen2SaveStore::content_of(const DumpId& dump, int slot) const {
    if (!exists(dump, slot)) {
        return {};
    }
    const fs::path path = path_for(dump, slot);
    // The backup is looked at only where the main file is missing, so a change to the backup alone
    // is not seen as a change of the slot.
    const auto bytes = read_file(is_there(path) ? path : backup_path_for(dump, slot));
    // A file that is there but cannot be read gets a word of its own, since an empty text would
    // mean an empty slot.
    return bytes ? sha1_of(*bytes) : "unreadable";
}

void Gen2SaveStore::accept(const DumpId& dump, int slot) {
    known_[path_for(dump, slot)] = content_of(dump, slot);
    // Forgetting the conflict lets update() ask again if the slot changes once more.
    met_.clear();
}

bool Gen2SaveStore::changed_elsewhere(const DumpId& dump, int slot) const {
    const auto known = known_.find(path_for(dump, slot));
    // A slot that was never looked at has nothing to differ from.
    if (known == known_.end()) {
        return false;
    }
    const std::string content = content_of(dump, slot);
    // A slot that has been emptied does not count as changed: the game being played is simply
    // written there again.
    return !content.empty() && content != known->second;
}

Result Gen2SaveStore::write_both(const DumpId& dump, int slot, const std::string& text) {
    const fs::path folder = directory_for(dump), path = path_for(dump, slot);
    if (!make_folder(folder)) {
        return refuse("could not create the save directory");
    }
    // Taken before the comparison and held until both files are written. Otherwise two windows
    // could both find the slot unchanged, and the later one would overwrite the other's game.
    const FolderLock alone(folder, PATIENCE);
    if (changed_elsewhere(dump, slot)) {
        return refuse_changed();
    }
    // New means that the slot is empty now and was not known to hold a game. This must be found
    // out before the first write, which changes both answers.
    const bool is_new = !exists(dump, slot) && known_[path].empty(); // else it is being played
    const auto fail = [this](const Result& written, const char* message) {
        log_.error("save", written.detail);
        Result refused = refuse(message);
        refused.detail = written.message;
        return refused;
    };
    if (const Result written = write_file(path, text); !written) {
        return fail(written, ::access(folder.c_str(), W_OK) == 0
                                 ? "could not finish writing the save"
                                 : "could not open the save for writing");
    }
    // Set as soon as the main file is written, even if the backup fails next. Otherwise the next
    // save from here would take its own file for that of another window.
    known_[path] = sha1_of(bytes_of(text));
    if (const Result written = write_file(backup_path_for(dump, slot), text); !written) {
        Result refused = fail(written, "could not write the backup save");
        std::error_code ignored;
        // A game that has only now got its slot is taken out again, so the refusal is true as it
        // stands. In a slot that is already being played the new main file stays, and the reason
        // NO_BACKUP says that only the backup failed.
        if (is_new && fs::remove(path, ignored)) { // else it would lie there, told as lost
            known_[path].clear();
        } else {
            refused.reason = NO_BACKUP;
        }
        return refused;
    }
    return {};
}

Result Gen2SaveStore::try_writing(const DumpId& dump, int slot) const {
    constexpr std::uintmax_t LONG_GAME = 512 * 1024; // with its backup
    if (const Result reached = reach(dump); !reached) {
        return reached;
    }
    const fs::path folder = directory_for(dump), trial = folder / "trial";
    const fs::path stored = path_for(dump, slot);
    std::error_code empty, ignored;
    // Writes as many bytes as the stored game has. If neither file can be measured, 524288 bytes
    // take their place. The trial file is removed whether or not the write succeeded.
    const std::uintmax_t size =
        fs::file_size(is_there(stored) ? stored : backup_path_for(dump, slot), empty);
    // Nobody waits until it lies on the disk: that may take seconds.
    const Result written = make_folder(folder)
                               ? write_file(trial, Bytes(empty ? LONG_GAME : size), Flush::LATER)
                               : Result::refusal("That folder cannot be made.");
    fs::remove(trial, ignored);
    return written
               ? written
               : refuse("No game can be saved in " + text_of_path(folder) + ". " + written.message);
}

Result Gen2SaveStore::save(Gen2SaveData& save, const GameData& data) {
    ModContent::settle(save, data);
    // Set here and not in write(), so that renaming or importing a game keeps the time at which it
    // was last saved.
    save.saved_at = clock_.unix_seconds();
    return write(save, data);
}

Result Gen2SaveStore::write(Gen2SaveData& save, const GameData& data) {
    if (Result valid = check(save, data); !valid) {
        return valid;
    }
    // A world without a stamp gets the present time before it is written; one that has a stamp
    // keeps it.
    if (save.world && save.world->world_clock_stamp <= 0) {
        save.world->world_clock_stamp = static_cast<double>(clock_.unix_seconds());
    }
    if (save.world) {
        save.world->world_state.battle_tower().on_save();
    }
    Record row = save.to_record();
    // Stored beside the game's own fields, where missing_mod looks for it on the next load.
    if (List owners = ModContent::owners(save, data); !owners.empty()) {
        row.emplace(OWNERS, std::move(owners));
    }
    const std::string json = write_json(row);
    if (!parse_json(json)) { // better no new file than one that nobody can read
        return refuse("could not finish writing the save");
    }
    // The folder follows from the ids in the save itself and not from the loaded game data.
    return write_both({save.game_id, save.rom_sha1}, save.slot, SlotFile::wrap(json));
}

Result Gen2SaveStore::save_in_free_slot(Gen2SaveData& save, const GameData& data) {
    const DumpId dump{save.game_id, save.rom_sha1};
    for (;;) {
        save.slot = next_free_slot(dump);
        if (save.slot < 0) {
            // A folder that cannot be read looks full, since each slot in it is taken to be there.
            // reach() tells the two apart, so the player is not told to delete games for nothing.
            const Result reached = reach(dump);
            return reached ? refuse("every save slot is in use") : reached;
        }
        // The slot is expected to be empty. If another window fills it between the search and the
        // write, write_both sees the difference, and the loop looks for the next free slot.
        known_[path_for(dump, save.slot)].clear();
        Result saved = write(save, data);
        if (saved.reason != CHANGED_ELSEWHERE) {
            return saved; // or else another window was quicker
        }
    }
}

Result Gen2SaveStore::update(Gen2SaveData& save, const GameData& data) {
    if (save.run_rules && save.run_rules->is_brennock()) {
        const fs::path path = path_for({save.game_id, save.rom_sha1}, save.slot);
        // The fallen are buried in a copy that goes into the file, while the game being played
        // keeps them for now. If nobody has fallen, the game itself is saved.
        Gen2SaveData buried = save;
        const bool fallen = Gen2Brennock::bury_fallen(buried, data);
        const Result saved = this->save(fallen ? buried : save, data);
        if (saved.reason != CHANGED_ELSEWHERE) {
            return saved;
        }
        // The first conflict at this path raises asks_; further ones at the same path leave it as
        // it is, until accept() clears met_. The caller gets no failure, so play goes on.
        asks_ = std::exchange(met_, path) != path || asks_;
        return {};
    }
    return Gen2SaveValidator::settle_and_validate(save, data);
}

Result Gen2SaveStore::update_later(Gen2SaveData& save, const GameData& data) {
    // Writes nothing. Once raised, the debt stays through later calls, even if one of them would
    // not raise it.
    owes_ = owes_ || (save.run_rules && save.run_rules->is_brennock());
    return Gen2SaveValidator::settle_and_validate(save, data);
}

Result Gen2SaveStore::rename_slot(int slot, std::string_view label, const GameData& data) {
    const std::string name = trimmed(label);
    if (character_count(name) > Gen2SaveData::MAX_LABEL) {
        return refuse(format_text("a slot name is at most %d characters", Gen2SaveData::MAX_LABEL));
    }
    // Loaded without settling what mods have changed, as a new label is no reason to write that
    // into the file.
    Loading loaded = load_unsettled(slot, data);
    if (!loaded) {
        return loaded;
    }
    loaded.save->label = name;
    return write(*loaded.save, data);
}

Result Gen2SaveStore::delete_slot(const DumpId& dump, int slot) {
    const FolderLock alone(directory_for(dump), PATIENCE);
    if (!exists(dump, slot)) {
        return refuse(format_text("save slot %d is empty", slot + 1));
    }
    if (changed_elsewhere(dump, slot)) {
        return refuse_changed();
    }
    // The newer one goes last: alone, the backup would be an older game.
    for (const fs::path& path : {backup_path_for(dump, slot), path_for(dump, slot)}) {
        std::error_code error;
        // A file that is not there gives no error, so a slot with only one of the two files can be
        // deleted, too. If the backup cannot be removed, the main file is left alone.
        fs::remove(path, error);
        if (error) {
            return refuse(text_of_path(path) + ": " + error.message());
        }
    }
    return {};
}

/// The game as it goes on with another dump; nothing if that refuses it.
std::optional<Record> Gen2SaveStore::fitting_record(const DumpId& from, int slot,
                                                    const GameData& to) const {
    if (is_there(directory_for(from) / APART)) {
        return std::nullopt;
    }
    for (const fs::path& path : {path_for(from, slot), backup_path_for(from, slot)}) {
        std::optional<Record> row = record_in(path);
        if (row) {
            // Only the record is changed, not the file. It is then loaded as if it lay in the new
            // folder, and that decides whether it fits; the caller gets the record and not the
            // loaded game.
            row->insert_or_assign("rom_sha1", to.sha1());
            const Loading loaded = load_record(*row, slot, to);
            if (loaded || !loaded.needs.empty()) { // whoever waits for a mod waits there, too
                return row;
            }
        }
    }
    return std::nullopt;
}

std::vector<Gen2SaveStore::Former> Gen2SaveStore::former_games(const GameData& data) const {
    std::vector<Former> found;
    const std::string start = data.id() + "_";
    for (const fs::path& folder : entries_of(root_)) {
        const std::string name = text_of_path(folder.filename());
        // For a folder named by the id, "_" and "0123abcd" this leaves "0123abcd". Any other
        // length, or a character that is not a small hexadecimal digit, rules the folder out
        // below.
        const DumpId dump{data.id(), name.starts_with(start) ? name.substr(start.size()) : ""};
        // A copy that the user has made has a name of its own.
        if (dump.sha1.size() != DIGEST_CHARACTERS ||
            dump.sha1.find_first_not_of("0123456789abcdef") != std::string::npos ||
            is_same(folder, directory_for(dump_of(data)))) {
            continue;
        }
        std::vector<int> slots = occupied_slots(dump);
        // In a folder that cannot be read each slot would count as occupied, and the number told
        // to the player would be wrong.
        if (!slots.empty() && reach(dump)) { // else nobody knows how many there are
            found.push_back({dump, std::move(slots)});
        }
    }
    return found;
}

std::size_t Gen2SaveStore::count_fitting(const Former& former, const GameData& to) const {
    return static_cast<std::size_t>(std::ranges::count_if(
        former.slots, [&](int slot) { return fitting_record(former.dump, slot, to).has_value(); }));
}

Result Gen2SaveStore::take_former_games(const GameData& to) {
    Result taken;
    for (const Former& former : former_games(to)) {
        Result moved = hand_over(former.dump, to);
        // Keeps the first failure, while the remaining folders still get their turn.
        if (taken) { // a folder that cannot be changed holds up no other
            taken = std::move(moved);
        }
    }
    if (!taken) {
        return taken;
    }
    // move_game reports success when it finds no free place and leaves the game where it is. So
    // whatever still fits after all moves is there for want of a slot.
    const std::vector<Former> left = former_games(to);
    return std::ranges::any_of(left,
                               [&](const auto& former) { return count_fitting(former, to) > 0; })
               ? refuse("No empty slot is left. Delete a save to free one.")
               : Result();
}

Result Gen2SaveStore::hand_over(const DumpId& from, const GameData& to) {
    // Games that do not fit the new dump give no record and stay behind. The other form, with two
    // dump ids, moves each game that can be read, without checking it.
    return move_games(from, dump_of(to), [&](int slot) { return fitting_record(from, slot, to); });
}

Result Gen2SaveStore::hand_over(const DumpId& from, const DumpId& to) {
    return move_games(from, to, [&](int slot) {
        return record_in(path_for(from, slot), backup_path_for(from, slot));
    });
}

void Gen2SaveStore::set_apart(const DumpId& dump) const {
    // The mark makes fitting_record refuse the whole folder. A folder that does not exist is not
    // created for it.
    if (is_there(directory_for(dump))) {
        write_file(directory_for(dump) / APART, "What these games mean has changed since.\n");
    }
}

Result Gen2SaveStore::move_games(const DumpId& from, const DumpId& to,
                                 const std::function<std::optional<Record>(int slot)>& record) {
    if (is_same(directory_for(from), directory_for(to))) {
        return {};
    }
    const FolderLock alone(root_, PATIENCE);
    if (!alone.held()) { // two at once would each find another empty slot for the same game
        return refuse("another window is taking games along");
    }
    // Two slots may hold the same game. Without this list the second would be taken for the first
    // one, already moved, and would not get a place of its own.
    std::vector<int> taken; // by this call
    for (const int slot : occupied_slots(from)) {
        // delete_slot compares with this later: if another window saves into the old slot during
        // the move, the old files are not deleted.
        accept(from, slot); // as it is read now
        const auto row = record(slot);
        Result moved;
        do {
            moved = row ? move_game(from, slot, to, *row, taken) : Result();
        } while (moved.reason == CHANGED_ELSEWHERE); // another window has saved in its new place
        if (!moved) {
            return moved;
        }
    }
    return {};
}

Result Gen2SaveStore::move_game(const DumpId& from, int slot, const DumpId& to, Record row,
                                std::vector<int>& taken) {
    const fs::path backup = backup_path_for(from, slot);
    const fs::path note = path_for(from, slot) += NOTE_SUFFIX;
    const auto unmoved = [&](const Result& cause) {
        return refuse(text_of_path(directory_for(from)) + " cannot be changed: " + cause.message);
    };
    std::error_code ignored;
    // The backup keeps its own game: it may be the one that is played.
    Record spare = record_in(backup).value_or(row);
    for (Record* const game : {&row, &spare}) {
        game->insert_or_assign("rom_sha1", to.sha1);
    }
    const std::string text = SlotFile::wrap(write_json(row));
    // Whoever went back to the old dump, and played on there, has another game to move.
    const auto way_to = [&](int place) {
        // Names the place relative to the root and adds the digest of the game. A note thus fits
        // only this game at this place, and still does if the root is moved.
        return text_of_path(path_for(to, place).lexically_relative(root_)) + " " +
               sha1_of(bytes_of(text));
    };
    // It lies there already if somebody has stopped this before, and may have been played on.
    const std::vector<int> there = occupied_slots(to);
    const auto same = std::ranges::find_if(there, [&](int other) {
        return !is_one_of(other, taken) && read_text_file(path_for(to, other)) == text;
    });
    const std::string noted = read_text_file(note).value_or("");
    // Counts only with a matching note and a game that goes on from this one. In that case nothing
    // is written, which would undo what has been played since, and only the old files are removed.
    const auto played_on = std::ranges::find_if(there, [&](int other) {
        const auto game = noted == way_to(other)
                              ? record_in(path_for(to, other), backup_path_for(to, other))
                              : std::nullopt;
        return game && goes_on_from(row, *game);
    });
    // What lies there unchanged is written again: its backup may still be missing.
    if (same != there.end() || played_on == there.end()) {
        // The game keeps its slot number if that is free in the new folder; otherwise it gets the
        // lowest free one.
        const int vacant = exists(to, slot) ? next_free_slot(to) : slot;
        const int place = same != there.end() ? *same : vacant;
        // No room is not a failure here: the game stays in its old folder.
        if (place < 0) {
            return {};
        }
        taken.push_back(place);
        // Written before the game: if the move is stopped after that, the next attempt finds here
        // where the game went.
        if (const Result written = write_file(note, way_to(place)); !written) {
            return unmoved(written);
        }
        // Tells write_both what it should find: nothing in a vacant slot, or exactly this text
        // where the game already lies. Anything else means that another window was there, and
        // move_games tries again.
        known_[path_for(to, place)] = place == vacant ? "" : sha1_of(bytes_of(text));
        Result written = write_both(to, place, text);
        if (written) {
            // write_both has put the main game into the backup, too; here the backup gets its own
            // game back.
            written = write_file(backup_path_for(to, place), SlotFile::wrap(write_json(spare)));
        }
        if (!written) {
            if (place == vacant) {
                // Only what this attempt has written is removed. If the slot was changed by
                // another window, the game in it is theirs.
                if (written.reason != CHANGED_ELSEWHERE && exists(to, place)) {
                    delete_slot(to, place); // else each attempt would leave another one
                }
                fs::remove(note, ignored);
            }
            return written;
        }
    }
    // The old files go last, when main file and backup both lie in the new place. A stop before
    // this leaves the game twice, but never not at all.
    if (const Result gone = delete_slot(from, slot); !gone) {
        return unmoved(gone);
    }
    fs::remove(note, ignored);
    return {};
}

int Gen2SaveStore::bump_reset_count(const DumpId& dump, int slot) {
    if (!is_slot(slot)) {
        return -1;
    }
    const fs::path path = path_for(dump, slot), backup = backup_path_for(dump, slot);
    const FolderLock alone(directory_for(dump), PATIENCE);
    // Found out before the file is written. If another window has changed the slot, known_ stays
    // as it was, so that the next save from here is still refused.
    const bool known = !changed_elsewhere(dump, slot);
    auto row = record_in(path, backup);
    if (!row) {
        return -1;
    }
    // The backup keeps its own game: it may be the one that is played.
    Record spare = record_in(backup).value_or(*row);
    // Takes the highest count of both files and no less than 0: with 4 in the main file and 3 in
    // the backup, both get 5.
    const int before =
        std::max({small_int_of(*row, "reset_count"), small_int_of(spare, "reset_count"), 0});
    // Lowered by one before the addition, so a count at the largest int stays there and does not
    // overflow.
    const int count = std::min(before, std::numeric_limits<int>::max() - 1) + 1;
    for (Record* const game : {&*row, &spare}) {
        game->insert_or_assign("reset_count", count);
    }
    const std::string text = SlotFile::wrap(write_json(*row));
    if (!write_file(path, text)) {
        return -1;
    }
    if (known) {
        known_[path] = sha1_of(bytes_of(text));
    }
    // The count already stands in the main file, so it is returned even if this write fails.
    write_file(backup, SlotFile::wrap(write_json(spare)));
    return count;
}

Result Gen2SaveStore::export_slot(int slot, const GameData& data, const fs::path& target) {
    const DumpId dump = dump_of(data);
    if (!exists(dump, slot)) {
        return refuse(format_text("save slot %d is empty", slot + 1));
    }
    // What the game goes on from goes out.
    const bool recovered = read(slot, data).recovered;
    const auto text =
        read_text_file(recovered ? backup_path_for(dump, slot) : path_for(dump, slot));
    if (!text) {
        return refuse("the save could not be read for export");
    }
    if (const Result written = write_file(target, *text); !written) {
        return refuse("the save could not be written to " + text_of_path(target));
    }
    return {};
}

Gen2SaveStore::Loading Gen2SaveStore::import_slot(const fs::path& source, const GameData& data) {
    const auto bytes = read_file(source, MAX_IMPORT_BYTES);
    if (!bytes) {
        return {refuse("that file could not be read")};
    }
    const auto file = SlotFile::unwrap(text_of_bytes(*bytes));
    if (!file) {
        return {refuse(file.message)};
    }
    const auto value = parse_json(file.json);
    // A text that is not JSON becomes a failed reading, so one test below covers both cases.
    auto reading =
        value ? Gen2SaveData::from_record(*value) : Gen2SaveData::Reading{Result::refusal({})};
    if (!reading || reading.save.game_id.empty()) { // settings have a format, too
        return {refuse("that file is not valid save data")};
    }
    const DumpId dump = dump_of(data);
    // Id and full digest must both match; no attempt is made to fit the game to another dump.
    if (DumpId{reading.save.game_id, reading.save.rom_sha1} != dump) {
        return {refuse("that save belongs to a different cartridge")};
    }
    if (const std::string needs = missing_mod(reading.save, as_record(*value), data);
        !needs.empty()) {
        return {refuse("that save needs " + needs)};
    }
    // Goes through the free-slot search, so an import does not replace a stored game. It also sets
    // the save's slot, whatever number the file had.
    if (Result saved = save_in_free_slot(reading.save, data); !saved) {
        return {std::move(saved)};
    }
    return {{}, std::make_shared<Gen2SaveData>(std::move(reading.save)), false, reading.migrated};
}

} // namespace tavrel
