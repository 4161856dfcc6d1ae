#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/save/save_data.h"
#include "game/save/save_slots.h"

namespace tavrel {

class Clock;
class GameData;
class Log;

/// One dump of a cartridge. Each has slots of its own.
struct DumpId {
    std::string game_id, sha1;
    bool operator==(const DumpId&) const = default;
};
DumpId dump_of(const GameData& data);

/// A slot as lists show it.
struct SlotRow {
    int slot = -1;
    bool exists = false;
    bool valid = false; ///< it can be played
    std::string label, player_name;
    std::string message = "Empty"; ///< "Ready", or why it cannot be played
    std::string challenge{Gen2Rules::CHALLENGE_VANILLA};
    bool run_over = false;
    std::string needs; ///< a missing mod, in words; nothing is wrong with the game

    // Where its player is, how long he has played and when he saved.
    MapId map, came_from; ///< the latter for maps that belong to the one that leads into them
    VellGameTime played;
    double saved_at = 0; ///< seconds since 1970; 0: unknown

    bool operator==(const SlotRow&) const = default;
};

/// The save slots of every cartridge: text files with a checksum, each with a backup beside it.
/// Nothing else reads or writes them.
///
/// Whatever happens while a slot is written, it holds the old game or the new one, whole. Only what
/// passes the validator is written.
///
/// Another window may play the same slots. The store remembers what each of them held when it was
/// last listed, read or written here; a save over anything else fails with CHANGED_ELSEWHERE. Ask
/// the player, then accept() and save again.
class Gen2SaveStore {
public:
    static constexpr int MAX_SLOTS = SaveSlots::COUNT;
    static constexpr std::string_view CHANGED_ELSEWHERE = "changed_elsewhere";

    /// A save that fails with this reason lies in the slot all the same: only the backup is still
    /// that of the game before.
    static constexpr std::string_view NO_BACKUP = "no_backup";

    Gen2SaveStore(std::filesystem::path root, const Clock& clock, Log& log);

    // Which slots there are. Of a folder that cannot be looked into every slot counts as taken.

    /// Fails if the slots of a dump cannot be looked at: the message says where and why.
    Result reach(const DumpId& dump) const;

    bool exists(const DumpId& dump, int slot) const;
    std::vector<int> occupied_slots(const DumpId& dump) const;
    int next_free_slot(const DumpId& dump) const; ///< -1: all are taken

    /// A row for each occupied slot. Rows are kept until the files or the mods' content change.
    std::vector<SlotRow> slots_for(const GameData& data);
    static SlotRow empty_slot_row(int slot);

    struct Loading : Result {
        std::shared_ptr<Gen2SaveData> save;
        bool recovered = false; ///< from the backup, since the slot's file is unsound or lost
        bool migrated = false;  ///< from an older format
        std::string needs;      ///< a missing mod, for its creatures, items or moves
    };

    /// The game in a slot; it takes the number of the slot that it was read from. What mods have
    /// changed since it was written is settled.
    Loading load_result(int slot, const GameData& data);

    /// The same without that: for whoever puts the mods of this very game in force first.
    Loading load_unsettled(int slot, const GameData& data);

    /// Like load_result(), for whoever only compares: the player has not seen what lies there.
    Loading peek(int slot, const GameData& data) const;

    /// Finds out, before somebody plays for it, whether the game in a slot could be saved again, or
    /// in an empty one a long game.
    Result try_writing(const DumpId& dump, int slot = -1) const;

    /// The player lets go what another window has put into the slot: the next save replaces it.
    void accept(const DumpId& dump, int slot);

    /// Writes the game into its slot. Its world's clock goes on from where it was stamped; one
    /// without a stamp begins to run now. If the disk refuses, the detail tells the user why.
    Result save(Gen2SaveData& save, const GameData& data);

    /// Gives the game the first free slot.
    Result save_in_free_slot(Gen2SaveData& save, const GameData& data);

    /// After every change during play. Only a run with one catch per area is written at once, with
    /// the fainted buried; the others are looked through and wait until the player saves, and so
    /// does it after another window has saved into the slot.
    Result update(Gen2SaveData& save, const GameData& data);

    /// The same while a script runs, which writes nothing yet: with half of what it does in the
    /// save, a gift could be had twice. Who plays the world updates again as soon as take_owed()
    /// says so and the script has ended.
    Result update_later(Gen2SaveData& save, const GameData& data);
    bool take_owed() { return std::exchange(owes_, false); }
    bool owes() const { return owes_; }

    /// True once after update() has met what another window has saved: time to ask the player.
    bool take_question() { return std::exchange(asks_, false); }

    Result rename_slot(int slot, std::string_view label, const GameData& data);

    /// Not what another window has saved since. If the disk keeps one of the files, the slot is
    /// still there, and the message says why.
    Result delete_slot(const DumpId& dump, int slot);

    /// Counts one soft reset in the slot's files and changes nothing else in them. The new count,
    /// or -1 if it could not be stored.
    int bump_reset_count(const DumpId& dump, int slot);

    /// Copies a slot's file to a place that the user chose.
    Result export_slot(int slot, const GameData& data, const std::filesystem::path& target);

    /// Reads such a file into the next free slot; the record tells which.
    Loading import_slot(const std::filesystem::path& source, const GameData& data);

    /// Games of the same cartridge that were played with another dump of it.
    struct Former {
        DumpId dump; ///< of its digest only the beginning
        std::vector<int> slots;
    };
    std::vector<Former> former_games(const GameData& data) const;

    /// How many of them can go on with the new dump. It reads them all.
    std::size_t count_fitting(const Former& former, const GameData& to) const;

    /// Hands over all that can go on; the message tells why some did not come along.
    Result take_former_games(const GameData& to);

    /// The same from one dump. One that was stopped goes on when it is called again, and leaves
    /// alone what has been played since.
    Result hand_over(const DumpId& from, const GameData& to);

    /// The same for a dump that is not imported yet: all that can be read.
    Result hand_over(const DumpId& from, const DumpId& to);

    /// From now on no other dump counts as fit for the games of this one: the numbers in them mean
    /// other things there, which nothing in the games themselves tells.
    void set_apart(const DumpId& dump) const;

    std::filesystem::path directory_for(const DumpId& dump) const;
    std::filesystem::path path_for(const DumpId& dump, int slot) const;
    std::filesystem::path backup_path_for(const DumpId& dump, int slot) const;

private:
    struct KeptRow;

    Result refuse(std::string message) const;
    Result refuse_changed() const;
    Loading read(int slot, const GameData& data) const;
    Loading load_file(const std::filesystem::path& path, int slot, const GameData& data) const;
    Loading load_record(const Value& stored, int slot, const GameData& data) const;
    std::optional<Record> fitting_record(const DumpId& from, int slot, const GameData& to) const;
    Result move_games(const DumpId& from, const DumpId& to,
                      const std::function<std::optional<Record>(int slot)>& record);
    Result move_game(const DumpId& from, int slot, const DumpId& to, Record row,
                     std::vector<int>& taken);
    Result write(Gen2SaveData& save, const GameData& data);
    Result write_both(const DumpId& dump, int slot, const std::string& text);
    std::string content_of(const DumpId& dump, int slot) const;
    bool changed_elsewhere(const DumpId& dump, int slot) const;

    std::filesystem::path root_;
    const Clock& clock_;
    Log& log_;
    std::map<std::filesystem::path, std::shared_ptr<const KeptRow>> rows_;
    std::map<std::filesystem::path, std::string> known_; ///< what each slot held, as a digest
    std::filesystem::path met_; ///< the slot in which update() has met another window's game
    bool asks_ = false;
    bool owes_ = false; ///< a write, since update_later()
};

} // namespace tavrel
