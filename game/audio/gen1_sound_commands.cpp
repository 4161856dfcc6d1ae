/*
 * Reads the byte programs of the sound slots and carries out their commands. read_next_note()
 * calls execute() until a note or an end stops it; a note sets the slot's delay and, if it may be
 * heard, the registers. Each slot has its own pointer, one return address and one loop counter,
 * while tempos, panning, wave instruments and the parked effect are shared. Each read moves the
 * pointer, so operands must be read in their exact order and number, even when they are not used.
 */
#include <utility>

#include "game/audio/gen1_sound_engine.h"
#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"
#include "game/core/log.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

constexpr int PITCHES[] = {0xF82C, 0xF89D, 0xF907, 0xF96B, 0xF9CA, 0xFA23,
                           0xFA77, 0xFAC7, 0xFB12, 0xFB58, 0xFB9B, 0xFBDA};

// The table holds 16-bit negative distances from 2048 for octave 7, the deepest. Each octave
// number less halves the distance: note 0 is -2004, which gives 44 in octave 7 and 1046 in octave
// 6. The table has twelve notes; higher numbers give 0.
int frequency_of(int note, int octave) {
    if (note >= static_cast<int>(std::size(PITCHES))) {
        return 0;
    }
    return octave > 7 ? 2047 : 2048 + ((PITCHES[note] - 0x10000) >> (7 - octave));
}

} // namespace

std::uint8_t Gen1SoundEngine::next_byte(int slot) {
    Slot& s = at(slot);
    const int address = s.command_pointer++;
    // Without a bank the slot reads 0xFF, the end command, and so comes to a stop.
    return s.source.bank != nullptr ? s.source.bank->at(address) : 0xFF;
}

std::uint16_t Gen1SoundEngine::next_word(int slot) {
    // The low byte comes first and needs a statement of its own, because C++ leaves the order of
    // two reads around | open.
    const int low = next_byte(slot);
    return static_cast<std::uint16_t>(low | next_byte(slot) << 8);
}

void Gen1SoundEngine::read_next_note(int slot) {
    Slot& s = at(slot);
    s.vibrato_delay = s.vibrato_reload;
    // A slide belongs to one note, so it is cleared before the commands that may start the next
    // one.
    s.pitch_slide_on = false;
    s.pitch_slide_decreasing = false;
    if (slot == CHAN5 && (low_health_alarm & LOW_HEALTH_ALARM) != 0) {
        if (ostrin()) {
            enable_output(slot);
        }
        if (ostrin() || battle_bank()) {
            return; // the alarm holds the slot
        }
    }
    // A program that jumps in a circle without a note would never return, so the slot is given up
    // after MAX_PARSE_STEPS commands.
    for (int read = 0; read < MAX_PARSE_STEPS; ++read) {
        if (execute(slot) == Reading::STOPS) {
            return;
        }
    }
    at(slot).sound_id = 0;
    if (log_ != nullptr) {
        log_->warning("sound",
                      format_text("Gen1SoundEngine: channel %d read %d commands without a note.",
                                  slot, MAX_PARSE_STEPS));
    }
}

/// The first matching case wins: the same byte means other things on other slots.
Gen1SoundEngine::Reading Gen1SoundEngine::execute(int slot) {
    Slot& s = at(slot);
    const int byte = next_byte(slot);
    // Whole bytes are matched before the high halves; otherwise 0xE8 or 0xEC would be taken for an
    // octave.
    switch (byte) {
        case 0xFF:
            return end_sound(slot);
        case 0xFD:
            call(slot);
            return Reading::GOES_ON;
        case 0xFE:
            loop(slot);
            return Reading::GOES_ON;
        case 0xEB:
            read_pitch_slide(slot);
            return Reading::STOPS;
        case 0xE8:
            s.perfect_pitch = !s.perfect_pitch;
            return Reading::GOES_ON;
        case 0xEA:
            read_vibrato(slot);
            return Reading::GOES_ON;
        case 0xEC:
            // The two low bits move to the top, where the register has the duty: 2 becomes 0x80.
            s.duty_cycle = static_cast<std::uint8_t>(next_byte(slot) << 6);
            return Reading::GOES_ON;
        case 0xED:
            read_tempo(slot);
            return Reading::GOES_ON;
        case 0xEE:
            stereo_panning_ = next_byte(slot);
            return Reading::GOES_ON;
        case 0xEF:
            read_play_sound(slot);
            return Reading::GOES_ON;
        case 0xF0:
            apu_.write(registers::NR50, next_byte(slot));
            return Reading::GOES_ON;
        case 0xF8:
            s.execute_music = true;
            return Reading::GOES_ON;
        case 0xFC:
            s.duty_cycle_pattern = next_byte(slot);
            s.duty_cycle = s.duty_cycle_pattern & 0xC0;
            s.rotate_duty_cycle = true;
            return Reading::GOES_ON;
        default:
            break;
    }
    const int kind = byte & 0xF0;
    if (kind == 0xD0) {
        read_note_type(slot, byte & 0x0F);
        return Reading::GOES_ON;
    }
    if (kind == 0xE0) {
        s.octave = byte & 0x0F;
        return Reading::GOES_ON;
    }
    // Once 0xF8 has set execute_music, the effect slots read 0x20 and 0x10 as ordinary notes.
    if (kind == 0x20 && slot >= CHAN4 && !s.execute_music) {
        read_effect_note(slot, byte);
        return Reading::STOPS;
    }
    if (byte == 0x10 && slot >= CHAN5 && !s.execute_music) {
        apu_.write(registers::NR10, next_byte(slot));
        return Reading::GOES_ON;
    }
    if (slot == CHAN4 && kind <= 0xB0) {
        read_drum_note(slot, byte);
    } else {
        read_note(slot, byte);
    }
    return Reading::STOPS;
}

Gen1SoundEngine::Reading Gen1SoundEngine::end_sound(int slot) {
    Slot& s = at(slot);
    // Within a call the same byte only leads back to the caller.
    if (s.sound_call) {
        s.sound_call = false;
        s.command_pointer = s.return_address;
        return Reading::GOES_ON;
    }
    if (slot < CHAN4) {
        disable_output(slot);
    } else {
        s.noise_or_sfx = false;
        s.execute_music = false;
        if (slot == CHAN7) {
            // Switching the wave channel's output off stops the effect's wave; switching it on
            // again leaves the channel ready for use.
            apu_.write(registers::NR30, 0);
            apu_.write(registers::NR30, 0x80);
            if (parked_effect_ != 0) {
                parked_effect_ = 0;
                disable_output(slot);
            }
        }
    }
    if (is_cry(at(CHAN5).sound_id)) {
        if (slot != CHAN5) {
            --s.command_pointer; // waits here for the cry's end
            return Reading::STOPS;
        }
        // The volume put aside for a cry comes back only when CHAN5 itself ends.
        apu_.write(registers::NR50, saved_volume_);
        saved_volume_ = 0;
    }
    s.sound_id = 0;
    return Reading::STOPS;
}

void Gen1SoundEngine::call(int slot) {
    // The target is read first, so the saved pointer is that of the command after the call. A call
    // within a call would overwrite the first return address.
    const std::uint16_t target = next_word(slot);
    Slot& s = at(slot);
    s.return_address = s.command_pointer;
    s.command_pointer = target;
    s.sound_call = true;
}

// The count is how often the passage sounds in all. With a count of 3 and the counter at 1, it
// jumps twice, then sets the counter back to 1 and goes on. A count of 0 jumps each time. Nested
// counted loops would disturb each other, as they share the counter.
void Gen1SoundEngine::loop(int slot) {
    Slot& s = at(slot);
    const int count = next_byte(slot);
    const std::uint16_t target = next_word(slot);
    if (count != 0) {
        if (s.loop_counter == count) {
            s.loop_counter = 1;
            return;
        }
        ++s.loop_counter;
    }
    s.command_pointer = target;
}

// CHAN4 has no second byte. On a wave slot that byte holds the instrument in its low half and the
// level in bits 4 and 5, which move up one place for the register: 0x25 is instrument 5 with
// volume 0x40.
void Gen1SoundEngine::read_note_type(int slot, int speed) {
    Slot& s = at(slot);
    s.note_speed = static_cast<std::uint8_t>(speed);
    if (slot == CHAN4) {
        return;
    }
    const int value = next_byte(slot);
    if (!is_wave(slot)) {
        s.volume = static_cast<std::uint8_t>(value);
        return;
    }
    (slot == CHAN3 ? music_wave_instrument_ : sfx_wave_instrument_) = value & 0x0F;
    s.volume = static_cast<std::uint8_t>((value & 0x30) << 1);
}

void Gen1SoundEngine::read_vibrato(int slot) {
    Slot& s = at(slot);
    s.vibrato_delay = next_byte(slot);
    s.vibrato_reload = s.vibrato_delay;
    const int shape = next_byte(slot);
    // The extent is split into two halves, the upper one taking the odd unit: 5 becomes 0x32. The
    // rate is repeated in both halves of its byte: 4 becomes 0x44.
    const int extent = shape >> 4;
    s.vibrato_extent = static_cast<std::uint8_t>((extent - extent / 2) << 4 | extent / 2);
    s.vibrato_rate = static_cast<std::uint8_t>((shape & 0x0F) * 0x11);
}

void Gen1SoundEngine::read_pitch_slide(int slot) {
    Slot& s = at(slot);
    s.slide_length = next_byte(slot);
    const int target = next_byte(slot);
    s.slide_target = static_cast<std::uint16_t>(frequency_of(target & 0x0F, target >> 4));
    s.pitch_slide_on = true;
    // The note must follow its slide directly. Reading it here uses the slide before
    // read_next_note() clears it.
    read_note(slot, next_byte(slot));
}

void Gen1SoundEngine::read_tempo(int slot) {
    // High byte first, the other way round than next_word().
    const int high = next_byte(slot);
    const auto tempo = static_cast<std::uint16_t>(high << 8 | next_byte(slot));
    (is_music(slot) ? music_tempo : sfx_tempo_) = tempo;
    // All slots of the group drop their fractions together, so that they begin the new tempo in
    // step.
    const int first = is_music(slot) ? 0 : CHAN5;
    for (int other = first; other < first + NUM_MUSIC_CHANS; ++other) {
        at(other).note_delay_fraction = 0;
    }
}

void Gen1SoundEngine::read_play_sound(int slot) {
    const int id = next_byte(slot);
    const Source source = at(slot).source;
    start_sound(id, source);
    // The effect on CHAN8 gives up its slot and its number is parked. As long as it stays there,
    // read_drum_note() starts no drums.
    if (parked_effect_ == 0) {
        parked_effect_ = std::exchange(at(CHAN8).sound_id, 0);
    }
}

/// Sets how long the byte's note lasts. What is left of a frame goes to the next note.
void Gen1SoundEngine::set_note_delay(int slot, int byte) {
    Slot& s = at(slot);
    // Speed 12 with a low half of 3 makes 48 units. At tempo 150 that is 7200, or 28 frames with
    // 32 carried over. Units wrap within a byte, so the product of speed and length has to stay
    // below 256.
    const int units = (s.note_speed * ((byte & 0x0F) + 1)) & 0xFF;
    int tempo = DEFAULT_TEMPO;
    if (is_music(slot)) {
        tempo = music_tempo;
    } else if (slot != CHAN8) {
        sfx_tempo_ = static_cast<std::uint16_t>(cry_or_battle_effect() ? tempo_modifier + 128
                                                                       : DEFAULT_TEMPO);
        tempo = sfx_tempo_;
    }
    const int total = units * tempo + s.note_delay_fraction;
    s.note_delay_fraction = static_cast<std::uint8_t>(total);
    s.note_delay = static_cast<std::uint8_t>(total >> 8);
}

void Gen1SoundEngine::read_effect_note(int slot, int byte) {
    set_note_delay(slot, byte);
    write(slot, DUTY_SOUND_LEN, at(slot).note_delay | at(slot).duty_cycle);
    // After the length come the envelope and the frequency, low byte first; CHAN8 has no high
    // byte. The frequency is written last, when envelope, output and wave are in place.
    write(slot, VOLUME_ENVELOPE, next_byte(slot));
    const int low = next_byte(slot);
    const int high = slot == CHAN8 ? 0 : next_byte(slot);
    write_duty_and_length(slot);
    enable_output(slot);
    load_wave(slot);
    write_frequency(slot, low, high);
}

void Gen1SoundEngine::read_drum_note(int slot, int byte) {
    // 0xB0 has its instrument in the next byte, which is read even if no drum may start. Otherwise
    // the high half names it: 0x43 is instrument 4 for 4 units.
    const int instrument = (byte & 0xF0) == 0xB0 ? next_byte(slot) : byte >> 4;
    if (parked_effect_ == 0) {
        const Source source = at(slot).source;
        start_sound(instrument, source);
    }
    set_note_delay(slot, byte);
}

void Gen1SoundEngine::read_note(int slot, int byte) {
    // The delay is set before any test, so a slot that may not be heard still keeps time with the
    // others.
    set_note_delay(slot, byte);
    if (!music_rules(slot)) {
        return; // only time passes
    }
    if ((byte & 0xF0) == 0xC0) {
        rest(slot);
        return;
    }
    Slot& s = at(slot);
    const int frequency = frequency_of(byte >> 4, s.octave);
    if (s.pitch_slide_on) {
        start_slide(slot, frequency);
    }
    if (partner_sounds(slot)) {
        return;
    }
    write(slot, VOLUME_ENVELOPE, s.volume);
    write_duty_and_length(slot);
    enable_output(slot);
    // Perfect pitch adds one to the low byte; the high byte comes from the plain frequency.
    s.frequency_low = static_cast<std::uint8_t>(frequency + (s.perfect_pitch ? 1 : 0));
    load_wave(slot);
    write_frequency(slot, s.frequency_low, frequency >> 8);
}

} // namespace tavrel
