/*
 * Turns a loosely typed record into a SoundRecord with numbers held to the range of a word. Plain
 * fields are clamped, with -1 for a number that isn't there, while optional fields and addresses
 * in lists are masked.
 */
#include "game/audio/sound_record.h"

#include <algorithm>

namespace tavrel {
namespace {

/// Addresses, ids and lengths are words at most; anything beyond is no number of a cartridge.
constexpr int LIMIT = 0xFFFF;

// 70000 becomes 65535, and anything below -1 becomes -1.
int word_of(const Record& record, std::string_view key) {
    return std::clamp(small_int_of(record, key, -1), -1, LIMIT);
}

// Keeps an absent key apart from a stored 0. The mask wraps where word_of() clamps: -1 becomes
// 65535.
std::optional<int> optional_word(const Record& record, std::string_view key) {
    return has(record, key) ? std::optional(small_int_of(record, key) & LIMIT) : std::nullopt;
}

} // namespace

SoundRecord SoundRecord::of(const Record& record) {
    SoundRecord sound;
    sound.empty = record.empty();
    sound.index = word_of(record, "index");
    sound.bank = word_of(record, "bank");
    sound.address = word_of(record, "address");
    sound.sound_id = word_of(record, "sound_id");
    sound.cry_pitch = optional_word(record, "cry_pitch");
    sound.cry_length = optional_word(record, "cry_length");
    sound.fade_time = small_int_of(record, "fade_time");
    // A row that isn't a pair is left out, so positions here may differ from those in the record.
    for (const Value& row : list_of(record, "pointers")) {
        if (const List& pair = as_list(row); pair.size() == 2) {
            sound.pointers.push_back(
                {as_small_int(pair[0], -1), static_cast<int>(as_int(pair[1]) & LIMIT)});
        }
    }
    for (const Value& address : list_of(record, "channels")) {
        sound.channels.push_back(static_cast<int>(as_int(address) & LIMIT));
    }
    return sound;
}

} // namespace tavrel
