/*
 * Turns the rows of the AUDIO section into Sound values by one of two routes, chosen by
 * habits().sounds_lie_in_banks. Without banks a number is a position in one of the lists; with
 * them it is translated to a bank and an id, which gen1_sound() searches for. The lists and the
 * assets are made at the first call and kept in mutable members. Each listed sound carries the
 * assets, so lists() calls audio_assets(), which must never call lists() in turn. Sounds are
 * returned by value, so changing one leaves the kept lists as they were.
 */
#include "game/data/world/sound_data.h"

#include <algorithm>
#include <utility>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/audio.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// A cry's id is its index times CRY_CHANNELS beyond the first cry's id; a flute needs at least
// FLUTE_CHANNELS addresses.
constexpr int CRY_CHANNELS = 3, FLUTE_CHANNELS = 3;
// Used as a mask that keeps the low 16 bits: -1 becomes 65535.
constexpr int WORD = 0xFFFF;

// Copies the bytes into shared storage, so the bank does not depend on the view it was made from.
// For the address and the highest effect id, the value SoundBank starts with is the fallback when
// the row has none.
SoundBank bank_of(const Record& row, ByteView bytes) {
    SoundBank bank;
    bank.bank = small_int_of(row, "bank", -1);
    bank.address = small_int_of(row, "data_address", bank.address);
    bank.bytes = share(Bytes(bytes.begin(), bytes.end()));
    bank.wave_pointers = small_int_of(row, "wave_pointers");
    bank.max_sfx_id = small_int_of(row, "max_sfx_id", bank.max_sfx_id);
    return bank;
}

// An index outside the list gives an empty Sound rather than an error.
Sound found_in(const std::vector<Sound>& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? list[index] : Sound();
}

Sound started(Sound effect, bool waited) {
    if (waited) {
        effect.kind = SoundKind::WAITED_EFFECT;
    }
    return effect;
}

} // namespace

const SoundData::Lists& SoundData::lists() const {
    if (lists_) {
        return *lists_;
    }
    const auto sounds = [this](const char* list, SoundKind kind) {
        std::vector<Sound> sounds;
        // No row is skipped, so a position in the vector is also the row's number in the
        // cartridge's list, which found_in() relies on.
        for (const Value& row : list_of(tables().record(Section::AUDIO), list)) {
            sounds.push_back(Sound::of(as_record(row), kind, audio_assets()));
        }
        return sounds;
    };
    return lists_.emplace(Lists{sounds("music", SoundKind::MUSIC), sounds("sfx", SoundKind::EFFECT),
                                sounds("cries", SoundKind::CRY)});
}

Sound SoundData::music(int index) const {
    if (!habits().sounds_lie_in_banks) {
        return found_in(lists().music, index);
    }
    // Silence has no role to look up, so it is answered before music_role() is asked.
    if (index == 0) {
        return gen1_silence(-1);
    }
    const auto song = Gen1Layout::music_role(index);
    return song ? gen1_sound(song->bank, song->id) : Sound();
}

// With banks, the number is translated to a bank and an id first; an id of 0 or below comes back
// from gen1_sound() as an empty Sound.
Sound SoundData::effect(int index, bool waited) const {
    return started(habits().sounds_lie_in_banks
                       ? gen1_sound(Gen1Layout::sfx_bank(index), Gen1Layout::sfx_role(index))
                       : found_in(lists().effects, index),
                   waited);
}

// Without banks the cartridge's own numbers are those effect() takes. With them the number is an
// id already, and bank -1 lets it match in whichever bank has it.
Sound SoundData::own_effect(int number, bool waited) const {
    return habits().sounds_lie_in_banks ? started(gen1_sound(-1, number), waited)
                                        : effect(number, waited);
}

Sound SoundData::own_music(int number, int bank) const {
    return habits().sounds_lie_in_banks ? gen1_sound(bank, number) : music(number);
}

// Species count from 1, so species 1 reads row 0. The row names a base cry by index and adds the
// species' own pitch and length, so several species can share one cry.
Sound SoundData::cry(int species) const {
    const Record& row =
        record_at(list_of(tables().record(Section::AUDIO), "mon_cries"), std::int64_t{species} - 1);
    const int index = small_int_of(row, "index");
    Sound sound;
    if (row.empty()) {
        return sound;
    }
    if (!habits().sounds_lie_in_banks) {
        sound = found_in(lists().cries, index);
    } else if (index >= 0 && index < Gen1Layout::AUDIO_CRY_COUNT) {
        // Cry ids lie three apart: index 2 is the first id plus 6. gen1_sound() marks what it
        // finds without a bank as an effect, so the kind is set to CRY afterwards.
        sound = gen1_sound(-1, Gen1Layout::AUDIO_CRY_FIRST_ID + index * CRY_CHANNELS);
        sound.kind = SoundKind::CRY;
    }
    sound.cry_pitch = small_int_of(row, "pitch") & WORD;
    sound.cry_length = small_int_of(row, "length") & WORD;
    return sound;
}

Sound SoundData::music_at(int bank, int address) const {
    const std::vector<Sound>& music = lists().music;
    const auto found = std::ranges::find_if(
        music, [&](const Sound& sound) { return sound.bank == bank && sound.address == address; });
    return found == music.end() ? Sound() : *found;
}

// Made without a row from the lists: the id that stops all music, as music number 0, with the
// assets attached.
Sound SoundData::gen1_silence(int bank) const {
    Sound silence;
    silence.kind = SoundKind::MUSIC;
    silence.index = 0;
    silence.bank = bank;
    silence.sound_id = Gen1Sfx::SFX_STOP_ALL_MUSIC;
    silence.assets = audio_assets();
    return silence;
}

// Searches the music before the effects and returns the first row with this id, in the given bank
// or, for -1, in any. The copy takes the bank asked for, so a row of bank 2 found with -1 is
// returned with bank -1.
Sound SoundData::gen1_sound(int bank, int id) const {
    // Callers pass -1 when a row or role gave them no id, and get an empty Sound.
    if (id <= 0) {
        return {};
    }
    if (id == Gen1Sfx::SFX_STOP_ALL_MUSIC) {
        return gen1_silence(bank);
    }
    for (const auto* list : {&lists().music, &lists().effects}) {
        for (const Sound& sound : *list) {
            if (sound.index == id && (bank < 0 || sound.bank == bank)) {
                Sound found = sound;
                found.sound_id = id;
                found.bank = bank;
                if (bank < 0) {
                    found.kind = SoundKind::EFFECT; // one bank's effect is another's music
                }
                return found;
            }
        }
    }
    return {};
}

// The assets are filled in a local object and stored only when complete; later calls return that
// same object.
const SharedSoundAssets& SoundData::audio_assets() const {
    if (assets_) {
        return assets_;
    }
    auto assets = std::make_shared<SoundAssets>();
    assets->cartridge = data_.id() + '_' + data_.sha1();
    assets->generation = data_.generation();
    assets->ostrin = data_.id() == RomRegistry::OSTRIN;
    const Record& audio = tables().record(Section::AUDIO);
    const auto add_banks = [&](const char* kind) {
        for (const Value& entry : list_of(audio, kind)) {
            // Every sound of the second generation brings its whole bank; one of each is enough.
            const Record& row = as_record(entry);
            if (assets->bank(small_int_of(row, "bank", -1)) == nullptr) {
                assets->banks.push_back(bank_of(row, tables().bytes(Section::AUDIO, row)));
            }
        }
    };
    if (habits().sounds_lie_in_banks) {
        add_banks("audio_banks");
    } else {
        // The same bank can turn up in all three lists. The first row that names it supplies its
        // address, wave pointers and highest effect id, and later rows add nothing.
        for (const char* kind : {"music", "sfx", "cries"}) {
            add_banks(kind);
        }
        const auto shared = [&](const char* name) {
            const ByteView bytes = tables().bytes(Section::AUDIO, record_of(audio, name));
            return share(Bytes(bytes.begin(), bytes.end()));
        };
        assets->wave_samples = shared("wave_samples");
        assets->drumkits = shared("drumkits");
        assets->drumkits_address = small_int_of(record_of(audio, "drumkits"), "address");
    }
    assets_ = std::move(assets);
    return assets_;
}

ByteView SoundData::gen1_zumbrel_cry(int clip) const {
    return tables().bytes(
        Section::AUDIO, record_at(list_of(tables().record(Section::AUDIO), "zumbrel_cries"), clip));
}

// Starts from the ordinary song and adds other channel pointers and the frames before it starts.
// An unknown routine has no bank or id, so the search is made with -1 and yields an empty Sound,
// returned before anything is added.
Sound SoundData::gen1_alternate_music(std::string_view routine) const {
    const Record& row =
        record_of(record_of(tables().record(Section::AUDIO), "alternate_music"), routine);
    Sound sound = gen1_sound(small_int_of(row, "bank", -1), small_int_of(row, "id", -1));
    if (!sound) {
        return sound;
    }
    for (const Value& pointer : list_of(row, "pointers")) {
        // Entries that are not pairs are passed over. The second number of a pair is cut to 16
        // bits.
        if (const List& pair = as_list(pointer); pair.size() == 2) {
            sound.pointers.push_back({as_small_int(pair[0], -1), as_small_int(pair[1]) & WORD});
        }
    }
    sound.fade_frames = small_int_of(row, "fade_frames");
    sound.delay_frames = small_int_of(row, "delay_frames");
    return sound;
}

// Borrows the caught-mon effect as its base and lists the flute's own channel addresses. With
// fewer than three addresses the id is -1, so the base is an empty Sound, though its kind and
// channels are still filled in.
Sound SoundData::gen1_vell_flute() const {
    const List& channels = list_of(tables().record(Section::AUDIO), "vell_flute");
    Sound sound = gen1_sound(-1, channels.size() < FLUTE_CHANNELS ? -1 : Gen1Sfx::SFX_CAUGHT_MON);
    sound.kind = SoundKind::FLUTE;
    for (const Value& address : channels) {
        sound.channels.push_back(as_small_int(address) & WORD);
    }
    return sound;
}

} // namespace tavrel
