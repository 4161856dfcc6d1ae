#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/options/rules.h"
#include "game/save/brennock.h"
#include "game/save/game_time.h"
#include "game/save/hall_of_fame.h"
#include "game/save/link_record.h"
#include "game/save/save_box.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {

namespace refusals {
inline constexpr char STORAGE_FULL[] = "storage_full";
} // namespace refusals

/// The whole saved game of one slot, for both playable generations.
///
/// A plain value: copies are cheap and share nothing but the rule set, which nobody changes once
/// the run has begun. SaveStore reads and writes it, the validator decides whether it may be used.
class Gen2SaveData {
public:
    static constexpr int FORMAT_VERSION = 6, LEGACY_FORMAT_VERSION = 1;
    static constexpr int MAX_PARTY = 6, BOX_COUNT = 14;
    static constexpr int MAX_PLAYER_NAME = 10; ///< characters of the cartridge
    static constexpr int MAX_LABEL = 24, MAX_BOX_NAME = 8;
    static constexpr int MAX_MOD_BYTES = 65536;
    static constexpr int GENDER_MALE = 0, GENDER_FEMALE = 1;

    int format_version = FORMAT_VERSION;
    std::string game_id;  ///< the edition it belongs to
    std::string rom_sha1; ///< and the dump
    int slot = -1;

    std::string player_name;
    Word player_id;
    Masked<1> gender;
    VellGameTime game_time;
    std::string label; ///< what the player calls the slot

    std::vector<Gen2SaveMon> party;
    std::vector<Gen2SaveMon> contest_stashed_party; ///< waits outside the bug-catching contest
    std::array<Gen2SaveBox, BOX_COUNT> boxes;
    bool boxes_shape_valid = true; ///< false if a damaged file lost some: it is not written
    Clamped<0, BOX_COUNT - 1> current_box;
    std::vector<ShortText<MAX_BOX_NAME>> box_names; ///< see box_name()
    std::vector<Gen2SaveMail> mailbox;

    std::optional<Gen2WorldSnapshot> world;

    HallOfFame hall_of_fame;
    LinkRecord link_record;
    Gen2MysteryGift mystery_gift;
    Gen2Brennock brennock;

    std::int64_t saved_at = 0;    ///< by the host's clock, in seconds since 1970; 0: unknown
    int reset_count = 0;          ///< soft resets, counted in the stored slot
    bool save_file_exists = true; ///< false until the player has saved for the first time

    Record mods; ///< what each mod keeps, by its id; see set_mod_data()

    // The run, fixed when it begins.

    struct RunMod {
        std::string id, version;

        static void fields(auto& self, auto&& field) {
            field("id", self.id);
            field("version", self.version);
        }
        bool operator==(const RunMod&) const = default;
    };
    std::int64_t run_seed = 0; ///< 32 bits; 0: not chosen yet
    std::vector<RunMod> run_mods;
    Record run_options; ///< the mods' settings, by id

    /// None in saves that are older than rule sets.
    std::shared_ptr<Gen2Rules> run_rules;

    /// Takes everything over from another record except what belongs to the slot: the count of
    /// resets and whether the player has saved.
    void copy_from(const Gen2SaveData& source);

    // Party and boxes.

    /// Where a creature went, or why it went nowhere.
    struct Place : Result {
        int party_index = -1; ///< -1: it lies in a box
        int box = -1, slot = -1;
    };

    /// Gives a new creature to the party, or to the front of the current box.
    Place add_party_or_box(Gen2SaveMon mon, const GameData& data);

    /// The same for somebody who must not be lost: where the current box is full, the next one with
    /// room takes him.
    Place add_anywhere(const Gen2SaveMon& mon, const GameData& data);

    /// Where a deposit goes: behind the last creature of the current box.
    Place deposit_box_slot() const;
    int box_free_space() const;

    /// Marks them as caught in the world's index of creatures.
    void note_owned(const Gen2SaveMon& mon);
    void note_all_owned();

    /// Whether nobody else could still fight.
    bool others_all_fainted(int party_index) const;

    std::string box_name(int index) const; ///< "BOX4" for one without a name
    bool set_box_name(int index, std::string_view name);

    // Letters. Each is false, with nothing changed, where something is missing or full.

    bool send_mail_to_pc(int party_index);
    bool delete_mail_from_pc(int index);

    /// Takes away what the member held: ask first.
    bool move_mail_from_pc_to_party(int index, int party_index);

    // Mods.

    static bool is_mod_id(std::string_view id);

    /// An empty value removes the entry. Refuses what is not an id ("invalid_mod_save_id") and more
    /// than MAX_MOD_BYTES of JSON, or JSON nested too deep to be read again ("mod_save_too_large").
    Result set_mod_data(const std::string& id, const Record& value);

    Record to_record() const;

    /// The record of any format since the first, or the reason why there is none.
    struct Reading;
    static Reading from_record(const Value& stored);
};

struct Gen2SaveData::Reading : Result {
    Gen2SaveData save;
    bool migrated = false; ///< from an older format
};

} // namespace tavrel
