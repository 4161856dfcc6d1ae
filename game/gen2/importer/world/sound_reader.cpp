/*
 * Reads the pointer tables for music, effects and cries, the wave samples and drum kits, and the
 * cry values of each species. Everything is checked against the layout and known values first;
 * only then are raw bytes gathered. Sounds are stored by whole bank, and every row names the
 * payload of its bank, so rows and bytes belong together. The first refusal is carried past all
 * later steps and returned with an empty section.
 */
#include <algorithm>
#include <map>

#include "game/core/text.h"
#include "game/gen2/importer/world/service_reader.h"
#include "game/gen2/layout/world/sound.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

// Bounds a count from the layout before it is multiplied by the size of a pointer.
constexpr std::size_t MAX_SOUNDS = 512;

/// A table of sounds. Its first entry is the same in all dumps of an edition.
struct SoundTable {
    // The key names the list in the section; the kind appears only in messages.
    const char *key, *kind;
    int at, count;
    BankedAddress first;
};

// Proves the table and turns each pointer into a row with its offset in the dump. check_channels()
// and add_banks() rely on these rows.
Result read_table(const RomFile& rom, const SoundTable& table, Record& section) {
    if (table.count < 1 || table.count > static_cast<int>(MAX_SOUNDS) ||
        !rom.in_bounds(table.at, table.count * AUDIO_POINTER_SIZE)) {
        return Result::refusal(
            format_text("%s pointer table is outside the cartridge.", table.kind));
    }
    // A table at a wrong place can still hold pointers that lead somewhere, so the first one is
    // compared with the layout before the rest are read.
    if (const BankedAddress first = rom.far_pointer(table.at); first != table.first) {
        return Result::refusal(format_text(
            "%s pointer table starts at $%02X:$%04X, expected $%02X:$%04X.", table.kind,
            static_cast<unsigned>(first.bank), static_cast<unsigned>(first.address),
            static_cast<unsigned>(table.first.bank), static_cast<unsigned>(table.first.address)));
    }
    List sounds;
    for (int i = 0; i < table.count; ++i) {
        const BankedAddress at = rom.far_pointer(table.at + i * AUDIO_POINTER_SIZE);
        const int offset = rom.target(at);
        if (offset < 0) {
            return Result::refusal(format_text("%s %d has an invalid far pointer.", table.kind, i));
        }
        sounds.push_back(
            Record{{"index", i}, {"bank", at.bank}, {"address", at.address}, {"offset", offset}});
    }
    // Set only once every pointer has passed, so the section never holds part of a table.
    section[table.key] = std::move(sounds);
    return {};
}

/// Instruments, which the layout places twice over. Their first and last bytes are known.
struct Instruments {
    // The offset and the banked address must mean the same place; check_instruments() compares the
    // two.
    const char *key, *name;
    int at;
    BankedAddress banked;
    int size;
    Bytes start, end;
};

Result check_instruments(const RomFile& rom, const Instruments& instruments) {
    const ByteView bytes = rom.view(instruments.at, instruments.size);
    // An empty view has to be ruled out before the comparison below takes its first and last
    // bytes.
    if (RomFile::linear(instruments.banked) != instruments.at || bytes.empty()) {
        return Result::refusal(format_text("Audio %s is outside the cartridge.", instruments.name));
    }
    const auto &start = instruments.start, &end = instruments.end;
    // Only the two ends are compared. The last bytes also prove the size: were it off by one,
    // other bytes would be compared with them.
    return std::ranges::equal(bytes.first(start.size()), start) &&
                   std::ranges::equal(bytes.last(end.size()), end)
               ? Result()
               : Result::refusal(format_text("Audio %s does not match the known cartridge data.",
                                             instruments.name));
}

// A row is three words: the cry at 0, its pitch at 2 and its length at 4. Species count from 1, in
// the loop as in the messages, so species 1 is the first row and stands at index 0 of the list.
Result read_mon_cries(const RomFile& rom, const LayoutProfile& layout, Record& section) {
    int at = layout.mon_cries;
    if (!rom.in_bounds(at, MON_CRY_COUNT * MON_CRY_ROW_SIZE)) {
        return Result::refusal("Mirelk cry table is outside the cartridge.");
    }
    List cries;
    for (int species = 1; species <= MON_CRY_COUNT; ++species, at += MON_CRY_ROW_SIZE) {
        const int cry = rom.u16le(at);
        // The number is an index into the table of cries, which has exactly AUDIO_CRY_COUNT rows.
        if (cry >= AUDIO_CRY_COUNT) {
            return Result::refusal(format_text("Mirelk cry row %d names cry %d.", species, cry));
        }
        cries.push_back(
            Record{{"index", cry}, {"pitch", rom.u16le(at + 2)}, {"length", rom.u16le(at + 4)}});
    }
    // Pins are known rows, compared in all three values; they catch a table that is in bounds and
    // plausible but shifted. Their rows also count from 1, hence the step back by one.
    for (const auto& [row, cry, pitch, length] : MON_CRY_PINS) {
        if (cries[static_cast<std::size_t>(row - 1)] !=
            Record{{"index", cry}, {"pitch", pitch}, {"length", length}}) {
            return Result::refusal(
                format_text("Mirelk cry row %d does not match the pinned values.", row));
        }
    }
    section["mon_cries"] = std::move(cries);
    return {};
}

/// Whether every channel of a sound begins somewhere in the dump.
Result check_channels(const RomFile& rom, const Record& sound) {
    constexpr int ENTRY_SIZE = 3;
    const int header = small_int_of(sound, "offset"), bank = small_int_of(sound, "bank");
    // The top two bits of the first byte hold the number of channels less one, so there are 1 to
    // 4. $80 gives 2 + 1 = 3 channels, and a header of 9 bytes.
    const int channels = (rom.u8(header) >> 6) + 1;
    for (int entry = header; entry < header + channels * ENTRY_SIZE; entry += ENTRY_SIZE) {
        // read_table() has proved only where the header starts; a later entry may still run over
        // the end of the dump.
        if (!rom.in_bounds(entry, ENTRY_SIZE)) {
            return Result::refusal("Audio record channel header is truncated.");
        }
        // The word behind the first byte of an entry is an address in the sound's own bank.
        if (!rom.in_bounds(RomFile::linear(bank, rom.u16le(entry + 1)))) {
            return Result::refusal("Audio record channel pointer is outside the cartridge.");
        }
    }
    return {};
}

/// Gives every sound its bank, since programs of one bank may call each other. Sounds of the same
/// bank share its bytes.
Result add_banks(const RomFile& rom, List& sounds, std::map<int, List>& banks,
                 SectionBytes& bytes) {
    for (Value& entry : sounds) {
        // A reference into the section: the fields set below are added to the rows that
        // read_table() made.
        Record& sound = entry.as_object();
        if (Result sane = check_channels(rom, sound); !sane) {
            return sane;
        }
        const int bank = small_int_of(sound, "bank"), start = RomFile::linear(bank, 0);
        // A bank at the end of the dump may be cut short, so the size is what is left, up to the
        // limit.
        const int size = std::min(rom.size() - start, AUDIO_MAX_RECORD_BYTES);
        // The map outlives the call and serves all three tables. If a piece of music and an effect
        // lie in the same bank, the bytes are added for the first and the second gets the same
        // payload.
        const auto [kept, is_new] = banks.try_emplace(bank);
        if (is_new) {
            kept->second = bytes.add(rom.view(start, size));
        }
        sound["payload"] = kept->second;
        sound["byte_count"] = size;
        sound["data_offset"] = start;
        sound["data_address"] = RomFile::BANK_SIZE;
    }
    return {};
}

} // namespace

ServiceRead read_sounds(const RomFile& rom, const LayoutProfile& layout) {
    // The cries take their count from a constant, the same one that bounds the cry numbers in
    // read_mon_cries(). The order of the tables is also the order in which their banks are stored.
    const SoundTable tables[] = {
        {"music",
         "music",
         layout.music_pointers,
         layout.music_count,
         {layout.music_first_bank, layout.music_first_address}},
        {"sfx",
         "sfx",
         layout.sfx_pointers,
         layout.sfx_count,
         {layout.sfx_first_bank, layout.sfx_first_address}},
        {"cries",
         "cry",
         layout.cry_pointers,
         AUDIO_CRY_COUNT,
         {layout.cry_first_bank, layout.cry_first_address}},
    };
    const Instruments waves = {"wave_samples",
                               "wave-sample table",
                               layout.wave_samples,
                               {layout.wave_samples_bank, layout.wave_samples_address},
                               AUDIO_WAVE_SAMPLE_COUNT * AUDIO_WAVE_SAMPLE_BYTES,
                               {0x02, 0x46},
                               {0x43, 0x21}};
    const Instruments drums = {"drumkits",
                               "drum-kit data",
                               layout.drumkits,
                               {layout.drumkits_bank, layout.drumkits_address},
                               AUDIO_DRUMKIT_BYTES,
                               {0x5E, 0x4E},
                               {0xCB}};
    Record section;
    Result read;
    for (const SoundTable& table : tables) {
        // A refusal is passed on unchanged, so the first message survives to the end.
        read = read.ok ? read_table(rom, table, section) : read;
    }
    for (const Instruments* instruments : {&waves, &drums}) {
        read = read.ok ? check_instruments(rom, *instruments) : read;
    }
    read = read.ok ? read_mon_cries(rom, layout, section) : read;

    SectionBytes bytes;
    std::map<int, List> banks;
    for (const SoundTable& table : tables) {
        // The lists exist only if every table was read, and the test comes before the lookup, so a
        // missing key is never asked for.
        read = read.ok ? add_banks(rom, section.at(table.key).as_array(), banks, bytes) : read;
    }
    if (!read.ok) {
        return {std::move(read), {}, {}};
    }
    // Stores the bytes and completes the row with where they are kept. The size is given apart,
    // since the drum kits are stored at another length than the one checked.
    const auto keep = [&](const Instruments& instruments, int size, Record row) {
        row["payload"] = bytes.add(rom.view(instruments.at, size));
        row["byte_count"] = size;
        section[instruments.key] = std::move(row);
    };
    keep(waves, waves.size,
         {{"bank", waves.banked.bank},
          {"address", waves.banked.address},
          {"offset", waves.at},
          {"sample_count", AUDIO_WAVE_SAMPLE_COUNT},
          {"sample_bytes", AUDIO_WAVE_SAMPLE_BYTES}});
    // The block by which the kits are known ends within their last sample.
    const int rest = std::min(RomFile::bank_end(drums.banked.bank), rom.size()) - drums.at;
    // Takes all bytes up to the end of the bank or of the dump, whichever comes first: kits at
    // $7000 in a bank that ends at $8000 give $1000 bytes.
    keep(drums, rest,
         {{"bank", drums.banked.bank}, {"address", drums.banked.address}, {"offset", drums.at}});
    return {Result(), std::move(section), std::move(bytes)};
}

} // namespace tavrel::Gen2Import
