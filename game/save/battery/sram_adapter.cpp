/*
 * Imports second-generation battery files into saves and exports saves back into them;
 * first-generation files pass the same opening checks and are then handed to Gen1SramAdapter. Such
 * a file holds its data twice, each copy with two markers and a checksum, and settle_copies makes
 * the primary copy usable before anything is read from it. Only the player, the clock and the
 * party are carried over, and an export starts from the bytes of an existing file, so the rest
 * stays as it was. After writing, the primary copy must be repeated into the backup and both
 * sealed, in that order.
 */
#include "game/save/battery/sram_adapter.h"

#include <algorithm>

#include "game/core/numbers.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"
#include "game/save/battery/gen1_sram_adapter.h"
#include "game/save/battery/sram_mons.h"
#include "game/save/save_slots.h"
#include "game/save/save_validator.h"

namespace tavrel {

namespace {

using Gen2SramAdapter::Exported;
using Gen2SramAdapter::Imported;

constexpr const char* BOTH_BROKEN = "both cartridge save copies failed their markers or checksum";
constexpr std::string_view FIRST_GENERATION = "the first generation";
constexpr int CHECK_1 = 99, CHECK_2 = 127;
constexpr int NAME_LENGTH = Gen2MonBytes::MON_NAME_LENGTH, EGG = Gen2Layout::EGG_SPECIES;
constexpr int FEMALE_BIT = 1, CAPPED_BIT = 1;

/// Where a piece of the primary copy is repeated.
struct Mirror {
    // Offsets into the file. A pointer to `primary` or `backup` is handed to the functions below,
    // so that one piece of code serves both copies.
    int primary, backup, length;
};

/// Where the two copies lie in an edition's file.
struct Layout {
    /// The bytes and the sum by which a copy is known to be whole.
    struct Marks {
        int check_1, checksum, check_2;
    };
    std::string_view editions; ///< that have it, as the user knows them
    Marks primary, backup;
    std::span<const Mirror> mirrors; ///< together the whole primary copy

    int player_id, player_name;
    int party;
    int player_gender; ///< 0: the edition has none
    int time;          ///< cap, hours (2), minutes, seconds, frames
};

// The five pieces join without a gap in the primary copy: 8201 + 550 = 8751, and so on up to 10378
// + 1247 = 11625, where its checksum lies. In the backup they are scattered.
constexpr Mirror FIRST_MIRRORS[] = {{8201, 5575, 550},
                                    {8751, 15766, 426},
                                    {9177, 3179, 1149},
                                    {10326, 32313, 52},
                                    {10378, 4328, 1247}};
constexpr Mirror THIRD_MIRRORS[] = {{8201, 4617, 2938}};

constexpr Layout FIRST_EDITIONS = {"Belvan or Corrith",
                                   {8200, 11625, 11627},
                                   {32312, 32365, 32367},
                                   FIRST_MIRRORS,
                                   8201,
                                   8203,
                                   10378,
                                   0,
                                   8274};
// The gender byte at 15933 lies outside the mirrored piece, which ends at 8201 + 2938 - 1 = 11138.
// Neither the checksum nor the backup copy covers it, so restoring the primary copy does not
// change it.
constexpr Layout THIRD_EDITION = {
    "Quenloe", {8200, 11533, 11535}, {4616, 7949, 7951}, THIRD_MIRRORS, 8201, 8203, 10341, 15933,
    8273};

constexpr SramMonList party_list(const Layout& layout) {
    return {layout.party, Gen2SaveData::MAX_PARTY, Gen2MonBytes::PARTYMON_SIZE};
}

int checksum(const SramBytes& file, const Layout& layout, int Mirror::*place) {
    int sum = 0;
    for (const Mirror& mirror : layout.mirrors) {
        sum += file.sum(mirror.*place, mirror.length);
    }
    // Only the low 16 bits are kept, as two bytes hold them: a sum of 70000 becomes 4464.
    return sum & 0xFFFF;
}

bool is_whole(const SramBytes& file, const Layout& layout, const Layout::Marks& marks,
              int Mirror::*place) {
    // Unlike all other numbers these have their low byte first.
    const int stored = file.u8(marks.checksum) | file.u8(marks.checksum + 1) << 8;
    // A copy counts only if both markers and the sum agree.
    return file.u8(marks.check_1) == CHECK_1 && file.u8(marks.check_2) == CHECK_2 &&
           stored == checksum(file, layout, place);
}

void seal(SramBytes& file, const Layout& layout, const Layout::Marks& marks, int Mirror::*place) {
    // The markers and the stored sum lie outside the mirrored pieces, so writing them does not
    // alter the sum. Any later change within a piece does, and needs a new seal.
    const int sum = checksum(file, layout, place);
    file.put8(marks.check_1, CHECK_1);
    file.put8(marks.check_2, CHECK_2);
    file.put8(marks.checksum, sum);
    file.put8(marks.checksum + 1, sum >> 8);
}

void seal_both(SramBytes& file, const Layout& layout) {
    seal(file, layout, layout.primary, &Mirror::primary);
    seal(file, layout, layout.backup, &Mirror::backup);
}

/// Which copy is sound; nothing if none is. A broken primary copy is restored from the other.
std::string_view settle_copies(SramBytes& file, const Layout& layout) {
    // A whole primary copy wins without a look at the backup, even if the two differ.
    if (is_whole(file, layout, layout.primary, &Mirror::primary)) {
        return "primary";
    }
    if (!is_whole(file, layout, layout.backup, &Mirror::backup)) {
        return {};
    }
    // The pieces do not include the markers or the checksum, so copying alone would leave the
    // primary copy broken; sealing completes it. This changes `file`, and everything after it can
    // read the primary copy alone.
    for (const Mirror& mirror : layout.mirrors) {
        file.copy(mirror.backup, mirror.primary, mirror.length);
    }
    seal_both(file, layout);
    return "backup";
}

std::string name_at(const SramBytes& file, int at) {
    return Gen2Text::decode(file.raw, at, NAME_LENGTH);
}

class Gen2MonForm final : public SramMonForm {
public:
    explicit Gen2MonForm(const GameData& data) : data_(data) {}

    Gen2SaveMon read(const SramBytes& file, int record, int listed) const override {
        // The result is dereferenced unchecked, so the record must lie within the file.
        Gen2SaveMon mon = *Gen2MonBytes::read_party_mon(file.raw, record);
        // Being an egg shows only in the party's species list; the record itself names the species
        // inside. `listed` does the reverse when the party is written.
        mon.is_egg = listed == EGG;
        if (data_.creatures().species(mon.species).number == 0) {
            mon.species = listed;
        }
        return mon;
    }
    void write(SramBytes& file, int record, const Gen2SaveMon& mon) const override;
    int listed(const Gen2SaveMon& mon) const override { return mon.is_egg ? EGG : mon.species; }
    std::string name(const SramBytes& file, int at) const override { return name_at(file, at); }

private:
    Bytes encode(const std::string& text) const override { return Gen2Text::encode(text); }
    std::string_view character(int code) const override { return Gen2Text::character(code); }

    const GameData& data_;
};

void Gen2MonForm::write(SramBytes& file, int at, const Gen2SaveMon& mon) const {
    // Stats that are missing are worked out on a copy, because the caller's creature must not
    // change. The other fields are still taken from `mon`.
    Gen2SaveMon counted = mon;
    if (!counted.stats) {
        calc_stats(counted, data_);
    }
    file.put8(at, mon.species);
    file.put8(at + 1, mon.item);
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        file.put8(at + 2 + slot, mon.moves[slot]);
        file.put8(at + 23 + slot, packed_pp(mon.pp[slot], mon.pp_ups[slot]));
    }
    file.put16(at + 6, mon.ot_id);
    file.put24(at + 8, mon.exp);
    const auto& trained = mon.stat_exp;
    int place = at + 11;
    for (const int value :
         {trained.hp, trained.attack, trained.defense, trained.speed, trained.special}) {
        // The exchange hands out the current offset and moves on by two. The five values go to 11,
        // 13, 15, 17 and 19, which ends just before the DVs at 21.
        file.put16(std::exchange(place, place + 2), value);
    }
    file.put16(at + 21, mon.dvs);
    file.put8(at + 27, mon.happiness);
    file.put8(at + 28, mon.vellrus);
    // Two bits of time stand above six bits of level: time 2 and level 5 give 128 + 5 = 133. A
    // level above 63 is stored as 63, since it would otherwise spill into the time.
    file.put8(at + 29,
              std::clamp(mon.caught_time, 0, 3) << 6 | std::clamp(mon.caught_level, 0, 63));
    // The top bit is the gender and the lower seven are the place: gender 1 and location 20 give
    // 148.
    file.put8(at + 30, (mon.caught_gender > 0) << 7 | std::clamp(mon.caught_location, 0, 127));
    file.put8(at + 31, mon.level);
    file.put8(at + 32, mon.status);
    file.put8(at + 33, 0);
    file.put16(at + 34, mon.hp);
    place = at + 36;
    for (const Stat stat : ALL_STATS) {
        file.put16(std::exchange(place, place + 2), (*counted.stats)[stat]);
    }
}

/// Who holds a letter whose text is not in the file. Texts lie there by place, and stay.
std::vector<std::string> new_letters(const std::vector<Gen2SaveMon>& party, const SramMons& there,
                                     const GameData& data) {
    std::vector<std::string> names;
    for (int index = 0; const Gen2SaveMon& mon : party) {
        const int place = index++;
        if (!is_one_of(mon.item, Gen2Layout::MAIL_ITEMS)) {
            continue;
        }
        // `places` and `mons` run in parallel, and a place need not equal its index. If the places
        // are 0 and 2, place 2 leads to mons[1].
        const auto before = std::ranges::find(there.places, place);
        const bool written_here = mon.mail && !mon.mail->author.empty();
        if (before != there.places.end() && !written_here) {
            const Gen2SaveMon& holder = there.mons[before - there.places.begin()];
            // The same item, DVs and trainer number at the same place are taken as the same
            // holder, whose letter still lies there. A holder who has moved from place 0 to place
            // 2 is reported, because the text at place 2 is not its own. So is one whose letter
            // was written in this game.
            if (holder.item == mon.item && holder.dvs == mon.dvs && holder.ot_id == mon.ot_id) {
                continue;
            }
        }
        names.push_back(display_name(mon, data));
    }
    return names;
}

// Leaves the party out, as reading it needs the game data. write_save calls this too, to learn
// what the file says before it changes anything.
Gen2SaveData read_save(const SramBytes& file, const Layout& layout) {
    Gen2SaveData save;
    save.player_name = mended_player_name(name_at(file, layout.player_name));
    save.player_id = file.u16(layout.player_id);
    // Offset 0 stands for an edition without this byte, and the save then keeps its default.
    if (layout.player_gender) {
        save.gender = file.u8(layout.player_gender) & FEMALE_BIT;
    }
    save.game_time.capped = file.u8(layout.time) & CAPPED_BIT;
    save.game_time.hours = file.u16(layout.time + 1);
    save.game_time.minutes = file.u8(layout.time + 3);
    save.game_time.seconds = file.u8(layout.time + 4);
    save.game_time.frames = file.u8(layout.time + 5);
    return save;
}

/// What is other than in the file.
void write_save(SramBytes& file, const Layout& layout, const Gen2SaveData& save,
                const GameData& data) {
    const Gen2SaveData there = read_save(file, layout);
    const Gen2MonForm form(data);
    // Both names have been through the same mending, so a name that was only mended does not
    // overwrite the original bytes.
    if (save.player_name != there.player_name) {
        form.put_name(file, layout.player_name, save.player_name);
    }
    file.put16(layout.player_id, save.player_id);
    if (layout.player_gender) {
        file.put_bits(layout.player_gender, FEMALE_BIT, save.gender);
    }
    if (save.game_time != there.game_time) {
        // The stopped clock is one bit, and the mask keeps the write to that bit. The other bits
        // of the byte are not this code's to set.
        file.put_bits(layout.time, CAPPED_BIT, save.game_time.capped);
        file.put16(layout.time + 1, save.game_time.hours);
        file.put8(layout.time + 3, save.game_time.minutes);
        file.put8(layout.time + 4, save.game_time.seconds);
        file.put8(layout.time + 5, save.game_time.frames);
    }
    write_mons(file, party_list(layout), form, data, save.party, save.player_name);
}

const Layout& layout_of(const GameData& data) {
    return data.id() == RomRegistry::QUENLOE ? THIRD_EDITION : FIRST_EDITIONS;
}

/// Which cartridges write such a file; empty if it is sound for none.
std::string_view editions_of(const SramBytes& file) {
    // One whole copy is enough to know the edition. The second-generation layouts are tried before
    // the first generation is asked.
    for (const Layout* layout : {&FIRST_EDITIONS, &THIRD_EDITION}) {
        if (is_whole(file, *layout, layout->primary, &Mirror::primary) ||
            is_whole(file, *layout, layout->backup, &Mirror::backup)) {
            return layout->editions;
        }
    }
    return Gen1SramAdapter::is_battery(file) ? FIRST_GENERATION : std::string_view();
}

/// The first number of a creature that no byte can hold; 0 if there is none.
int modded_number(const Gen2SaveMon& mon) {
    constexpr int FIRST = Gen2ContentOverlay::FIRST_MOD_NUMBER;
    // Numbers from FIRST on belong to added content. Species, item and moves are tried in that
    // order, and the first hit is the one the refusal shows.
    if (mon.species >= FIRST) {
        return mon.species;
    }
    if (mon.item >= FIRST) {
        return mon.item;
    }
    const auto move = std::ranges::find_if(mon.moves, [](int number) { return number >= FIRST; });
    return move == mon.moves.end() ? 0 : *move;
}

} // namespace

Result Gen2SramAdapter::check_file(const EditionFacts& facts, const GameData& data, int slot,
                                   ByteView file) {
    if (data.generation() != RomRegistry::GEN1 && data.generation() != RomRegistry::GEN2) {
        return Result::refusal("unsupported cartridge game " + data.id());
    }
    if (data.sha1() != facts.played_sha1(data.id())) {
        return Result::refusal("the save belongs to an unsupported cartridge revision");
    }
    if (slot < 0 || slot >= SaveSlots::COUNT) {
        return Result::refusal(format_text("save slot %d is out of range", slot));
    }
    // Must come before anything looks into the file, because the layouts reach up to offset 32367.
    if (file.size() < SRAM_SIZE) {
        return Result::refusal("cartridge save is shorter than 32 KiB");
    }
    const std::string_view editions = editions_of(SramBytes(file));
    const bool first_generation = data.generation() == RomRegistry::GEN1;
    const std::string_view own = first_generation ? FIRST_GENERATION : layout_of(data).editions;
    // A file that is sound for no edition passes here on purpose of the later steps: settle_copies
    // then finds both copies broken, and the refusal says so. Only a file that is known to be
    // another edition's is turned away at this point.
    return editions.empty() || editions == own
               ? Result()
               : Result::refusal("this save comes from " + std::string(editions));
}

Result Gen2SramAdapter::check_save(const GameData& data, const Gen2SaveData& save) {
    if (const Result valid = Gen2SaveValidator::validate(save, data); !valid) {
        return Result::refusal("save cannot be exported: " + valid.message);
    }
    const auto check = [](const std::vector<Gen2SaveMon>& mons) {
        for (const Gen2SaveMon& mon : mons) {
            if (const int number = modded_number(mon)) {
                const std::string name = mon.nickname.empty() ? "a Mirelk" : mon.nickname;
                return Result::refusal(
                    name +
                    format_text(" carries mod content (%d) no cartridge byte can name", number));
            }
        }
        return Result{};
    };
    Result checked = check(save.party);
    for (const Gen2SaveBox& box : save.boxes) {
        // The first refusal is kept, and the boxes after it are no longer looked at. Boxes count
        // here although the second-generation export writes only the party.
        checked = checked ? check(box.mons) : checked;
    }
    return checked;
}

Imported Gen2SramAdapter::import_bytes(const EditionFacts& facts, const GameData& data, int slot,
                                       ByteView file) {
    if (Result fits = check_file(facts, data, slot, file); !fits) {
        return {std::move(fits)};
    }
    if (data.generation() == RomRegistry::GEN1) {
        return Gen1SramAdapter::import_bytes(data, slot, file);
    }
    const Layout& layout = layout_of(data);
    SramBytes bytes(file);
    // Works on `bytes`, and those are what the import hands on. If the primary copy was broken,
    // the result holds the restored one.
    const std::string_view copy = settle_copies(bytes, layout);
    if (copy.empty()) {
        return {Result::refusal(BOTH_BROKEN)};
    }
    Gen2SaveData save = read_save(bytes, layout);
    save.game_id = data.id();
    save.rom_sha1 = data.sha1();
    save.slot = slot;
    SramMons party = read_mons(bytes, party_list(layout), Gen2MonForm(data), data);
    save.party = std::move(party.mons);
    // Also reached when the list has creatures but none of them could be read into the party.
    if (save.party.empty()) {
        return {Result::refusal("the cartridge party data is malformed")};
    }
    // The save is settled as well as checked, so it may differ from what was read above.
    if (const Result valid = Gen2SaveValidator::settle_and_validate(save, data); !valid) {
        return {Result::refusal("cartridge party is invalid: " + valid.message)};
    }
    Imported imported{{}, std::move(save), std::move(bytes.raw), copy};
    // Creatures that could not be named do not stop the import as long as one other remains; the
    // player is told of them.
    if (!party.nameless.empty()) {
        imported.left_out = {told_of_nameless(party.nameless, "the party")};
    }
    return imported;
}

Exported Gen2SramAdapter::export_bytes(const EditionFacts& facts, const GameData& data,
                                       const Gen2SaveData& save, ByteView file) {
    if (Result fits = check_file(facts, data, save.slot, file); !fits) {
        return {std::move(fits)};
    }
    if (Result fits = check_save(data, save); !fits) {
        return {std::move(fits)};
    }
    if (data.generation() == RomRegistry::GEN1) {
        return Gen1SramAdapter::export_bytes(data, save, file);
    }
    const Layout& layout = layout_of(data);
    SramBytes bytes(file);
    const std::string_view copy = settle_copies(bytes, layout);
    if (copy.empty()) {
        return {Result::refusal(BOTH_BROKEN)};
    }
    // The old party has to be read before write_save overwrites it. new_letters compares it with
    // the new one to find letters whose text the file lacks.
    const SramMons party = read_mons(bytes, party_list(layout), Gen2MonForm(data), data);
    write_save(bytes, layout, save, data);
    // The backup takes over the new content first and is sealed after that. Sealing earlier would
    // leave its checksum on the old bytes.
    for (const Mirror& mirror : layout.mirrors) {
        bytes.copy(mirror.primary, mirror.backup, mirror.length);
    }
    seal_both(bytes, layout);
    return {{}, std::move(bytes.raw), copy, new_letters(save.party, party, data)};
}

} // namespace tavrel
