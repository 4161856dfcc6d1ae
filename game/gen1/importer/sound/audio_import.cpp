/*
 * Gathers the game's sound into one section: whole audio banks as bytes, and records that say
 * where the sounds in them begin. The table of headers in a bank is walked to find its sounds,
 * which are then split into music and effects by their ids. Cries, the companion's clips and the
 * songs that scripts start their own way are added afterwards. The bytes of banks and clips
 * collect in one SectionBytes, which is handed over with the finished record at the end.
 */
#include "game/gen1/layout/audio.h"

#include "game/core/text.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/sound/alternate_music.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/offsets.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// Serves both as the size of a bank and as the address where a switched bank begins, since the
// handheld shows it from $4000 to $7FFF.
constexpr int BANK = RomFile::BANK_SIZE;

// Gives the address the handheld sees, the same in all banks; RomFile::linear makes an offset of
// it.
int header_address(int id) {
    return AUDIO_HEADER_TABLE + id * AUDIO_HEADER_ENTRY_SIZE;
}

/// Entries of the table that begin at this one, for a sound's channels.
int channel_count(const RomFile& rom, int at) {
    // The top two bits hold the number of channels less one, the low four the channel. A first
    // byte of $84 means three channels, beginning with channel 4.
    return (rom.u8(at) >> 6) + 1;
}

/// All sounds of an audio bank. The table of their headers ends where the first program begins.
struct BankSounds : Result {
    List rows;
};
// Walks the table without knowing its length. Each program address read may lower the point where
// the table has to end, and the walk stops on reaching it.
BankSounds read_sounds(const RomFile& rom, int audio_bank) {
    const int bank = AUDIO_BANK_ROM[static_cast<std::size_t>(audio_bank)];
    const auto refused = [](std::string message) {
        return BankSounds{Result::refusal(std::move(message)), {}};
    };
    if (!rom.in_bounds(RomFile::linear(bank, BANK), BANK)) {
        return refused(format_text("Audio bank %d is outside the cartridge.", bank));
    }
    BankSounds sounds;
    // The limit starts at $8000, just behind the bank, so the first address read lowers it. Ids
    // count from 1, and entry 0 is passed over.
    int lowest = 2 * BANK, id = 1;
    while (header_address(id) < lowest) {
        const int first = id, address = header_address(id), at = RomFile::linear(bank, address);
        List channels;
        // Advances the same id that the outer loop tests, so a sound of three channels at id 10 is
        // followed by one at id 13. The count comes from the sound's first entry.
        for (const int count = channel_count(rom, at); id < first + count; ++id) {
            const int entry = RomFile::linear(bank, header_address(id));
            const int program = rom.u16le(entry + 1);
            // An address outside the bank would also spoil the limit that ends the walk.
            if (!RomFile::is_banked(program)) {
                return refused(
                    format_text("Audio bank %d id %d points outside the bank.", bank, id));
            }
            lowest = std::min(lowest, program);
            channels.push_back(Record{{"channel", rom.u8(entry) & 15}, {"address", program}});
        }
        // The index is the id of the first channel, so indexes have gaps. The data named is the
        // whole bank, not the sound's own part.
        sounds.rows.push_back(Record{{"index", first},
                                     {"bank", bank},
                                     {"audio_bank", audio_bank},
                                     {"address", address},
                                     {"offset", at},
                                     {"channels", std::move(channels)},
                                     {"data_address", BANK},
                                     {"byte_count", BANK}});
    }
    // The last sound may run past the first program, and a gap may lie before it; either means
    // that the table was misread.
    if (header_address(id) != lowest) {
        return refused(format_text("Audio bank %d table ends at $%04X, its data at $%04X.", bank,
                                   static_cast<unsigned>(header_address(id)),
                                   static_cast<unsigned>(lowest)));
    }
    return sounds;
}

/// The cries that all species share; fewer than there are if one does not have three channels.
List read_base_cries(const RomFile& rom) {
    constexpr int CHANNELS = 3;
    List cries;
    for (int cry = 0; cry < AUDIO_CRY_COUNT; ++cry) {
        // A cry takes three ids in a row, so cry 2 begins six behind the first.
        const int id = AUDIO_CRY_FIRST_ID + cry * CHANNELS, address = header_address(id);
        // Looks into the first audio bank alone. Stopping here leaves the list as long as the
        // number of the cry that failed, which import_audio uses in its message.
        if (channel_count(rom, RomFile::linear(AUDIO_BANK_ROM.front(), address)) != CHANNELS) {
            break;
        }
        cries.push_back(Record{{"index", cry},
                               {"sound_id", id},
                               {"bank", -1},
                               {"address", address},
                               {"data_address", BANK},
                               {"byte_count", BANK}});
    }
    return cries;
}

// Goes by species number, from 1, while the cartridge orders its rows by internal index. The first
// element therefore belongs to species 1.
List read_mon_cries(const RomFile& rom, const LayoutProfile& layout) {
    List cries;
    const auto indexes = index_of_dex(rom, layout);
    for (int number = 1; number <= SPECIES_COUNT; ++number) {
        const int at = cry_offset(layout, indexes[static_cast<std::size_t>(number)]);
        cries.push_back(
            Record{{"index", rom.u8(at)}, {"pitch", rom.u8(at + 1)}, {"length", rom.u8(at + 2)}});
    }
    return cries;
}

/// What the companion says, sampled.
List read_clips(const RomFile& rom, const LayoutProfile& layout, SectionBytes& bytes) {
    constexpr int ROW_SIZE = 3, LENGTH_BYTES = 2;
    List clips;
    // The place is tested in the loop's condition, so editions without clips get an empty list.
    for (int clip = 0; layout.zumbrel_cries > 0 && clip < ZUMBREL_CRIES; ++clip) {
        const int row = layout.zumbrel_cries + clip * ROW_SIZE;
        // A row holds a bank and an address. The clip there begins with its length in two bytes,
        // which are not part of the samples.
        const int at = banked(rom.u8(row), rom.u16le(row + 1)), length = rom.u16le(at);
        Record entry{{"index", clip}, {"byte_count", length}};
        bytes.put(entry, rom.view(at + LENGTH_BYTES, length));
        clips.push_back(std::move(entry));
    }
    return clips;
}

} // namespace

// Fails the job at the first bank or cry that does not fit; the section is written only after all
// of them have passed.
void import_audio(Gen1Job& job) {
    const RomFile& rom = job.rom;
    SectionBytes bytes;
    List banks, music, effects;
    for (int index = 0; index < audio_bank_count(job.layout.id); ++index) {
        const auto place = static_cast<std::size_t>(index);
        const int bank = AUDIO_BANK_ROM[place], highest_effect = AUDIO_MAX_SFX_ID[place];
        BankSounds sounds = read_sounds(rom, index);
        if (!sounds) {
            return job.fail(sounds);
        }
        const auto count = static_cast<int>(sounds.rows.size());
        // A table can end neatly and still be the wrong one, so the number of sounds is compared
        // too. Sounds are counted, not channels.
        if (const int expected = audio_record_counts(job.layout.id)[place]; count != expected) {
            return job.fail(
                format_text("Audio bank %d holds %d records, expected %d.", bank, count, expected));
        }
        Record row{{"index", index},
                   {"bank", bank},
                   {"address", BANK},
                   {"data_address", BANK},
                   {"offset", RomFile::linear(bank, BANK)},
                   {"wave_pointers", audio_wave_pointers(job.layout.id, index)},
                   {"max_sfx_id", highest_effect},
                   {"record_count", count},
                   {"byte_count", BANK}};
        bytes.put(row, rom.view(RomFile::linear(bank, BANK), BANK));
        banks.push_back(std::move(row));
        // An id equal to the highest effect is still an effect; music starts above it. The sounds
        // are moved out here, after they were counted.
        for (Value& sound : sounds.rows) {
            (int_of(as_record(sound), "index") > highest_effect ? music : effects)
                .push_back(std::move(sound));
        }
    }
    List cries = read_base_cries(rom);
    if (cries.size() < AUDIO_CRY_COUNT) {
        return job.fail(
            format_text("Cry %d is not three channels long.", static_cast<int>(cries.size())));
    }
    // The counts must be taken before the lists are moved into the record below.
    job.count("audio_bank_count", std::ssize(banks));
    job.count("audio_record_count", std::ssize(music) + std::ssize(effects));
    Record audio{{"generation", 1},
                 {"audio_banks", std::move(banks)},
                 {"music", std::move(music)},
                 {"sfx", std::move(effects)},
                 {"cries", std::move(cries)},
                 {"mon_cries", read_mon_cries(rom, job.layout)},
                 {"zumbrel_cries", read_clips(rom, job.layout, bytes)},
                 {"alternate_music", read_alternate_music(rom, job.layout)},
                 {"vell_flute",
                  List{address_of(job.layout.vell_flute_ch5), address_of(job.layout.vell_flute_ch6),
                       address_of(job.layout.vell_flute_ch7)}}};
    // Such a routine is reported without failing the job, and its record stays in the section.
    for (const auto& [name, song] : record_of(audio, "alternate_music")) {
        if (int_of(as_record(song), "id") < 0) {
            job.wonder("the code of " + std::string(name) + " plays no song");
        }
    }
    job.write_section(RomCache::WORLD_AUDIO, std::move(audio), std::move(bytes), "the audio banks");
}

} // namespace tavrel::Gen1Import
