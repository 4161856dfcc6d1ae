/*
 * Looks up facts about sound in constant tables, by edition or by track, and holds no state.
 */
#include "game/gen1/layout/audio.h"

#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {

int audio_bank_count(std::string_view id) {
    return id == RomRegistry::OSTRIN ? AUDIO_BANK_COUNT_OSTRIN : AUDIO_BANK_COUNT_TARSEL_MIRAVO;
}

std::span<const int> audio_record_counts(std::string_view id) {
    if (id == RomRegistry::OSTRIN) {
        return AUDIO_RECORD_COUNT_OSTRIN;
    }
    return AUDIO_RECORD_COUNT_TARSEL_MIRAVO;
}

int audio_wave_pointers(std::string_view id, int index) {
    if (id != RomRegistry::OSTRIN) {
        return AUDIO_WAVE_POINTERS_TARSEL_MIRAVO;
    }
    return index == 0 ? AUDIO_WAVE_POINTERS_OSTRIN : 0;
}

std::optional<Song> music_role(int track) {
    // The key is tested first because the fallback of value_for would be a Song of bank 0 and id
    // 0, not silence.
    if (!has_key(MUSIC_ROLES, track)) {
        return std::nullopt;
    }
    return value_for(MUSIC_ROLES, track, {});
}

} // namespace tavrel::Gen1Layout
