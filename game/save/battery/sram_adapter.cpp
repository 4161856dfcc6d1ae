#include "game/save/battery/sram_adapter.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"
#include "game/save/battery/gen1_sram_adapter.h"
#include "game/save/battery/sram_bytes.h"
#include "game/save/save_slots.h"
#include "game/save/save_validator.h"

namespace tavrel {

namespace {

using Gen2SramAdapter::Exported;
using Gen2SramAdapter::Imported;

constexpr int CHECK_1 = 99, CHECK_2 = 127;
constexpr int NAME_LENGTH = Gen2MonBytes::MON_NAME_LENGTH;
constexpr int LIST_END = 255, EGG = Gen2Layout::EGG_SPECIES;
constexpr int FEMALE_BIT = 1, CAPPED_BIT = 1;

/// Where a piece of the primary copy is repeated.
struct Mirror {
    int primary, backup, length;
};

/// Where the two copies lie in an edition's file.
struct Layout {
    /// The bytes and the sum by which a copy is known to be whole.
    struct Marks {
        int check_1, checksum, check_2;
    };
    Marks primary, backup;
    std::span<const Mirror> mirrors; ///< together the whole primary copy

    int player_id, player_name;
    int party;
    int player_gender; ///< 0: the edition has none
    int time;          ///< cap, hours (2), minutes, seconds, frames
};

constexpr Mirror FIRST_MIRRORS[] = {{8201, 5575, 550},
                                    {8751, 15766, 426},
                                    {9177, 3179, 1149},
                                    {10326, 32313, 52},
                                    {10378, 4328, 1247}};
constexpr Mirror THIRD_MIRRORS[] = {{8201, 4617, 2938}};

constexpr Layout FIRST_EDITIONS = {
    {8200, 11625, 11627}, {32312, 32365, 32367}, FIRST_MIRRORS, 8201, 8203, 10378, 0, 8274};
constexpr Layout THIRD_EDITION = {
    {8200, 11533, 11535}, {4616, 7949, 7951}, THIRD_MIRRORS, 8201, 8203, 10341, 15933, 8273};

/// The party: a count, a list of species with an end mark, records, trainers' names, nicknames.
struct PartyPlaces {
    static constexpr int MONS = 6, RECORDS = 8;
    static constexpr int TRAINERS = RECORDS + MONS * Gen2MonBytes::PARTYMON_SIZE;
    static constexpr int NICKNAMES = TRAINERS + MONS * NAME_LENGTH;
    int at;

    int species(int index) const { return at + 1 + index; }
    int record(int index) const { return at + RECORDS + index * Gen2MonBytes::PARTYMON_SIZE; }
    int trainer(int index) const { return at + TRAINERS + index * NAME_LENGTH; }
    int nickname(int index) const { return at + NICKNAMES + index * NAME_LENGTH; }
};

int checksum(const SramBytes& file, const Layout& layout, int Mirror::*place) {
    int sum = 0;
    for (const Mirror& mirror : layout.mirrors) {
        sum += file.sum(mirror.*place, mirror.length);
    }
    return sum & 0xFFFF;
}

bool is_whole(const SramBytes& file, const Layout& layout, const Layout::Marks& marks,
              int Mirror::*place) {
    // Unlike all other numbers these have their low byte first.
    const int stored = file.u8(marks.checksum) | file.u8(marks.checksum + 1) << 8;
    return file.u8(marks.check_1) == CHECK_1 && file.u8(marks.check_2) == CHECK_2 &&
           stored == checksum(file, layout, place);
}

void seal(SramBytes& file, const Layout& layout, const Layout::Marks& marks, int Mirror::*place) {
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
    if (is_whole(file, layout, layout.primary, &Mirror::primary)) {
        return "primary";
    }
    if (!is_whole(file, layout, layout.backup, &Mirror::backup)) {
        return {};
    }
    for (const Mirror& mirror : layout.mirrors) {
        file.copy(mirror.backup, mirror.primary, mirror.length);
    }
    seal_both(file, layout);
    return "backup";
}

std::string name_at(const SramBytes& file, int at) {
    return Gen2Text::decode_fixed(file.raw, at, NAME_LENGTH);
}

/// What a field holds behind an unchanged name stays there.
void put_name(SramBytes& file, int at, const std::string& name) {
    if (name_at(file, at) == name) {
        return;
    }
    file.put_name(at, NAME_LENGTH, Gen2Text::encode(name), Gen2Text::TERMINATOR);
}

/// False if the party makes no sense.
bool read_party(const SramBytes& file, PartyPlaces places, std::vector<Gen2SaveMon>& party) {
    const int count = file.u8(places.at);
    if (count < 1 || count > PartyPlaces::MONS || file.u8(places.species(count)) != LIST_END) {
        return false;
    }
    for (int index = 0; index < count; ++index) {
        Gen2SaveMon mon = *Gen2MonBytes::read_party_mon(file.raw, places.record(index));
        const int listed = file.u8(places.species(index));
        mon.is_egg = listed == EGG;
        if (mon.species == 0 || mon.species >= EGG || (!mon.is_egg && listed != mon.species)) {
            return false;
        }
        mon.original_trainer = name_at(file, places.trainer(index));
        mon.nickname = name_at(file, places.nickname(index));
        party.push_back(std::move(mon));
    }
    return true;
}

void write_mon(SramBytes& file, int at, Gen2SaveMon mon, const GameData& data) {
    if (!mon.stats) {
        calc_stats(mon, data);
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
        file.put16(std::exchange(place, place + 2), value);
    }
    file.put16(at + 21, mon.dvs);
    file.put8(at + 27, mon.happiness);
    file.put8(at + 28, mon.vellrus);
    file.put8(at + 29,
              std::clamp(mon.caught_time, 0, 3) << 6 | std::clamp(mon.caught_level, 0, 63));
    file.put8(at + 30, (mon.caught_gender > 0) << 7 | std::clamp(mon.caught_location, 0, 127));
    file.put8(at + 31, mon.level);
    file.put8(at + 32, mon.status);
    file.put8(at + 33, 0);
    file.put16(at + 34, mon.hp);
    place = at + 36;
    for (const Stat stat : ALL_STATS) {
        file.put16(std::exchange(place, place + 2), (*mon.stats)[stat]);
    }
}

void write_party(SramBytes& file, PartyPlaces places, const std::vector<Gen2SaveMon>& party,
                 const GameData& data) {
    std::vector<Gen2SaveMon> there;
    if (read_party(file, places, there) && there == party) {
        return; // and with it what no reader understands
    }
    const int count = static_cast<int>(party.size());
    file.put8(places.at, count);
    file.fill(places.species(0), PartyPlaces::MONS + 1, LIST_END);
    for (int index = 0; index < PartyPlaces::MONS; ++index) {
        const Gen2SaveMon* mon = index < count ? &party[index] : nullptr;
        if (mon) {
            file.put8(places.species(index), mon->is_egg ? EGG : mon->species);
            write_mon(file, places.record(index), *mon, data);
        } else {
            file.fill(places.record(index), Gen2MonBytes::PARTYMON_SIZE, 0);
        }
        put_name(file, places.trainer(index), mon ? mon->original_trainer : "");
        put_name(file, places.nickname(index), mon ? mon->nickname : "");
    }
}

/// Nothing for a malformed party.
std::optional<Gen2SaveData> read_save(const SramBytes& file, const Layout& layout) {
    Gen2SaveData save;
    save.player_name = name_at(file, layout.player_name);
    save.player_id = file.u16(layout.player_id);
    if (layout.player_gender) {
        save.gender = file.u8(layout.player_gender) & FEMALE_BIT;
    }
    save.game_time.capped = file.u8(layout.time) & CAPPED_BIT;
    save.game_time.hours = file.u16(layout.time + 1);
    save.game_time.minutes = file.u8(layout.time + 3);
    save.game_time.seconds = file.u8(layout.time + 4);
    save.game_time.frames = file.u8(layout.time + 5);
    return read_party(file, {layout.party}, save.party) ? std::optional(std::move(save))
                                                        : std::nullopt;
}

void write_save(SramBytes& file, const Layout& layout, const Gen2SaveData& save,
                const GameData& data) {
    put_name(file, layout.player_name, save.player_name);
    file.put16(layout.player_id, save.player_id);
    if (layout.player_gender) {
        file.put_bits(layout.player_gender, FEMALE_BIT, save.gender);
    }
    file.put_bits(layout.time, CAPPED_BIT, save.game_time.capped);
    file.put16(layout.time + 1, save.game_time.hours);
    file.put8(layout.time + 3, save.game_time.minutes);
    file.put8(layout.time + 4, save.game_time.seconds);
    file.put8(layout.time + 5, save.game_time.frames);
    write_party(file, {layout.party}, save.party, data);
}

const Layout& layout_of(const GameData& data) {
    return data.id() == RomRegistry::QUENLOE ? THIRD_EDITION : FIRST_EDITIONS;
}

constexpr const char* BOTH_BROKEN = "both cartridge save copies failed their markers or checksum";

/// No cartridge has creatures without names. The editor leaves some: they are called like their
/// species, and belong to the player.
Gen2SaveData with_names(Gen2SaveData save, const GameData& data) {
    const auto name = [&](Gen2SaveMon& mon) {
        mon.nickname = display_name(mon, data);
        if (mon.original_trainer.empty()) {
            mon.original_trainer = save.player_name;
        }
    };
    std::ranges::for_each(save.party, name);
    for (Gen2SaveBox& box : save.boxes) {
        std::ranges::for_each(box.mons, name);
    }
    if (save.world) {
        save.world->world_state.change([&](WorldValues& values) {
            for (auto& guest : values.day_care_mons) {
                if (guest) {
                    name(*guest);
                }
            }
            return true;
        });
    }
    return save;
}

/// The first number of a creature that no byte can hold; 0 if there is none.
int modded_number(const Gen2SaveMon& mon) {
    constexpr int FIRST = Gen2ContentOverlay::FIRST_MOD_NUMBER;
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
    if (file.size() < SRAM_SIZE) {
        return Result::refusal("cartridge save is shorter than 32 KiB");
    }
    return {};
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
        checked = checked ? check(box.mons) : checked;
    }
    return checked;
}

Result Gen2SramAdapter::check_imported(const GameData& data, Gen2SaveData& save) {
    return data.has_content_overlay() ? Gen2SaveValidator::settle_and_validate(save, data)
                                      : Gen2SaveValidator::validate(save, data);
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
    const std::string_view copy = settle_copies(bytes, layout);
    if (copy.empty()) {
        return {Result::refusal(BOTH_BROKEN)};
    }
    auto save = read_save(bytes, layout);
    if (!save) {
        return {Result::refusal("the cartridge party data is malformed")};
    }
    save->game_id = data.id();
    save->rom_sha1 = data.sha1();
    save->slot = slot;
    if (const Result valid = check_imported(data, *save); !valid) {
        return {Result::refusal("cartridge party is invalid: " + valid.message)};
    }
    return {{}, std::move(*save), std::move(bytes.raw), copy};
}

Exported Gen2SramAdapter::export_bytes(const EditionFacts& facts, const GameData& data,
                                       const Gen2SaveData& played, ByteView file) {
    if (Result fits = check_file(facts, data, played.slot, file); !fits) {
        return {std::move(fits)};
    }
    if (Result fits = check_save(data, played); !fits) {
        return {std::move(fits)};
    }
    const Gen2SaveData save = with_names(played, data);
    if (data.generation() == RomRegistry::GEN1) {
        return Gen1SramAdapter::export_bytes(data, save, file);
    }
    const Layout& layout = layout_of(data);
    SramBytes bytes(file);
    const std::string_view copy = settle_copies(bytes, layout);
    if (copy.empty()) {
        return {Result::refusal(BOTH_BROKEN)};
    }
    write_save(bytes, layout, save, data);
    for (const Mirror& mirror : layout.mirrors) {
        bytes.copy(mirror.primary, mirror.backup, mirror.length);
    }
    seal_both(bytes, layout);
    return {{}, std::move(bytes.raw), copy};
}

} // namespace tavrel
