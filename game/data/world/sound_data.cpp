#include "game/data/world/sound_data.h"

#include "game/core/sound_assets.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen1/layout/audio.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int STOP_ALL_MUSIC = 255, SFX_CAUGHT_MON = 154;
constexpr int CRY_CHANNELS = 3, FLUTE_CHANNELS = 3;

SoundBank bank_of(const Record& row, ByteView bytes) {
    SoundBank bank;
    bank.bank = small_int_of(row, "bank", -1);
    bank.address = small_int_of(row, "data_address", bank.address);
    bank.bytes = share(Bytes(bytes.begin(), bytes.end()));
    bank.wave_pointers = small_int_of(row, "wave_pointers");
    bank.max_sfx_id = small_int_of(row, "max_sfx_id", bank.max_sfx_id);
    return bank;
}

Record stop_record(int bank) {
    return {{"index", 0}, {"bank", bank}, {"sound_id", STOP_ALL_MUSIC}};
}

} // namespace

Record SoundData::world_audio(std::string_view kind, int index) const {
    if (data_.generation() != RomRegistry::GEN1) {
        return record_at(list_of(tables().record(Section::AUDIO), kind), index);
    }
    if (kind != "music") {
        const int id = Gen1Layout::sfx_role(index);
        return id < 0 ? Record{} : gen1_sound(-1, id);
    }
    if (index == 0) {
        return stop_record(-1);
    }
    const auto song = Gen1Layout::music_role(index);
    return song ? gen1_sound(song->bank, song->id) : Record{};
}

Record SoundData::world_audio_pointer(std::string_view kind, int bank, int address) const {
    for (const Value& entry : list_of(tables().record(Section::AUDIO), kind)) {
        const Record& row = as_record(entry);
        if (int_of(row, "bank", -1) == bank && int_of(row, "address", -1) == address) {
            return row;
        }
    }
    return {};
}

Record SoundData::gen1_sound(int bank, int id) const {
    if (id <= 0) {
        return {};
    }
    if (id == STOP_ALL_MUSIC) {
        return stop_record(bank);
    }
    for (const char* kind : {"music", "sfx"}) {
        for (const Value& entry : list_of(tables().record(Section::AUDIO), kind)) {
            const Record& row = as_record(entry);
            if (int_of(row, "index", -1) == id && (bank < 0 || int_of(row, "bank", -1) == bank)) {
                Record sound = row;
                sound["sound_id"] = id;
                sound["bank"] = bank;
                return sound;
            }
        }
    }
    return {};
}

std::optional<MonCry> SoundData::mon_cry(int species) const {
    const Record& row =
        record_at(list_of(tables().record(Section::AUDIO), "mon_cries"), std::int64_t{species} - 1);
    return row.empty()
               ? std::nullopt
               : std::optional(MonCry{small_int_of(row, "index"), small_int_of(row, "pitch"),
                                      small_int_of(row, "length")});
}

Record SoundData::species_cry(int species) const {
    const auto cry = mon_cry(species);
    if (!cry) {
        return {};
    }
    Record sound;
    if (data_.generation() != RomRegistry::GEN1) {
        sound = world_audio("cries", cry->index);
    } else if (cry->index >= 0 && cry->index < Gen1Layout::AUDIO_CRY_COUNT) {
        sound = gen1_sound(-1, Gen1Layout::AUDIO_CRY_FIRST_ID + cry->index * CRY_CHANNELS);
    }
    if (!sound.empty()) {
        sound["cry_pitch"] = cry->pitch;
        sound["cry_length"] = cry->length;
    }
    return sound;
}

std::shared_ptr<const SoundAssets> SoundData::audio_assets() const {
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
    if (data_.generation() == RomRegistry::GEN1) {
        add_banks("audio_banks");
    } else {
        for (const char* kind : {"music", "sfx", "cries"}) {
            add_banks(kind);
        }
        const auto shared = [this](const char* kind) {
            const ByteView bytes = world_audio_asset_bytes(kind);
            return share(Bytes(bytes.begin(), bytes.end()));
        };
        assets->wave_samples = shared("wave_samples");
        assets->drumkits = shared("drumkits");
        assets->drumkits_address = small_int_of(world_audio_asset("drumkits"), "address");
    }
    assets_ = std::move(assets);
    return assets_;
}

const Record& SoundData::world_audio_asset(std::string_view kind) const {
    return record_of(tables().record(Section::AUDIO), kind);
}

ByteView SoundData::world_audio_asset_bytes(std::string_view kind) const {
    return tables().bytes(Section::AUDIO, world_audio_asset(kind));
}

ByteView SoundData::gen1_zumbrel_cry(int clip) const {
    return tables().bytes(
        Section::AUDIO, record_at(list_of(tables().record(Section::AUDIO), "zumbrel_cries"), clip));
}

Record SoundData::gen1_alternate_music(std::string_view routine) const {
    const Record& row =
        record_of(record_of(tables().record(Section::AUDIO), "alternate_music"), routine);
    Record sound = gen1_sound(small_int_of(row, "bank", -1), small_int_of(row, "id", -1));
    if (!sound.empty()) {
        sound["pointers"] = list_of(row, "pointers");
        sound["fade_frames"] = int_of(row, "fade_frames");
        sound["delay_frames"] = int_of(row, "delay_frames");
    }
    return sound;
}

Record SoundData::gen1_vell_flute() const {
    const List& channels = list_of(tables().record(Section::AUDIO), "vell_flute");
    if (channels.size() < FLUTE_CHANNELS) {
        return {};
    }
    Record sound = gen1_sound(-1, SFX_CAUGHT_MON);
    if (!sound.empty()) {
        sound["channels"] = channels;
    }
    return sound;
}

const List& SoundData::gen1_audio_rows(std::string_view kind) const {
    return list_of(tables().record(Section::AUDIO), kind);
}

} // namespace tavrel
