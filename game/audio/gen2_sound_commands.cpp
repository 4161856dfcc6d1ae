/*
 * Interprets the byte programs of the second-generation channels. parse_music() reads commands for
 * the current channel, cur_, until a note, a rest or the end; octave bytes are handled in place
 * and those from 0xD8 up go through a table of handlers. Each handler must consume exactly its own
 * operands, since the next byte is taken as a command. Commands leave their settings in the
 * channel, and the note readers turn these into a duration, a frequency and perhaps a slide. The
 * drumkits, the slide hold and the sweep value belong to the engine and are shared between
 * channels.
 */
#include <bit>

#include "game/audio/gen2_sound_engine.h"
#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"
#include "game/core/log.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

constexpr int FIRST_MUSIC_COMMAND = 0xD0; ///< bytes below are notes
constexpr int FIRST_TABLE_COMMAND = 0xD8; ///< those between choose an octave
constexpr int SOUND_RETURN = 0xFF;

/// C to B twice, so that a transposition can pass an octave's end. Entry 0 is a rest.
constexpr std::uint16_t FREQUENCY_TABLE[] = {0,      0xF82C, 0xF89D, 0xF907, 0xF96B, 0xF9CA, 0xFA23,
                                             0xFA77, 0xFAC7, 0xFB12, 0xFB58, 0xFB9B, 0xFBDA, 0xFC16,
                                             0xFC4E, 0xFC83, 0xFCB5, 0xFCE5, 0xFD11, 0xFD3B, 0xFD63,
                                             0xFD89, 0xFDAC, 0xFDCD, 0xFDED};

} // namespace

std::uint8_t Gen2SoundEngine::next_byte() {
    Channel& c = channel();
    return c.byte_at(c.music_address++);
}

int Gen2SoundEngine::next_word() {
    // The low byte is read in its own statement because C++ does not fix the order in which the
    // operands of | are evaluated.
    const int low = next_byte();
    return low | next_byte() << 8;
}

/// The commands from $D8 on.
struct Gen2SoundEngine::Commands {
    using Handler = void (*)(Gen2SoundEngine&);

    static void music_note_type(Gen2SoundEngine& e) {
        e.channel().note_length = e.next_byte();
        // On the noise voice the command has one operand; reading a second would swallow the next
        // command.
        if (voice_of(e.cur_) != NOISE) {
            e.channel().volume_envelope = e.next_byte();
        }
    }
    static void music_transpose(Gen2SoundEngine& e) { e.channel().transposition = e.next_byte(); }
    static void music_tempo(Gen2SoundEngine& e) { e.set_group_tempo(big_endian_word(e)); }
    static void music_duty_cycle(Gen2SoundEngine& e) {
        e.channel().duty_cycle = static_cast<std::uint8_t>(e.next_byte() << 6);
    }
    static void music_volume_envelope(Gen2SoundEngine& e) {
        e.channel().volume_envelope = e.next_byte();
    }
    static void music_pitch_sweep(Gen2SoundEngine& e) {
        e.pitch_sweep_value_ = e.next_byte();
        e.channel().note.pitch_sweep = true;
    }
    static void music_duty_cycle_pattern(Gen2SoundEngine& e) {
        Channel& c = e.channel();
        c.duty_loop = true;
        // Turning right by two brings the operand's lowest pair to the top as the first duty: 0x1B
        // becomes 0xC6, so the duty is 0xC0.
        c.duty_cycle_pattern = std::rotr(e.next_byte(), 2);
        c.duty_cycle = c.duty_cycle_pattern & 0xC0;
    }
    // This flag decides whether parse_music() takes the following notes in the long effect form or
    // the one-byte music form.
    static void music_toggle_sfx(Gen2SoundEngine& e) { e.channel().sfx = !e.channel().sfx; }
    static void music_pitch_slide(Gen2SoundEngine& e) {
        // Only the hold and the target are stored here. The step size depends on the next note's
        // length and pitch, so read_music_note() has it worked out then.
        e.slide_hold_ = e.next_byte();
        const int note = e.next_byte();
        // The octave is in the high nibble and the pitch in the low one, the reverse of a music
        // note, which has its pitch on top.
        e.channel().pitch_slide_target =
            static_cast<std::uint16_t>(e.frequency_of(note & 0x0F, note >> 4));
        e.channel().pitch_slide = true;
    }
    static void music_vibrato(Gen2SoundEngine& e) {
        Channel& c = e.channel();
        c.vibrato = true;
        c.vibrato_up = false;
        c.vibrato_delay = e.next_byte();
        c.vibrato_delay_count = c.vibrato_delay;
        const int shape = e.next_byte();
        const int extent = shape >> 4;
        // The extent is split into an upward and a downward half, the odd unit going to the high
        // nibble: 5 gives 0x32. The rate is copied into both nibbles, so 4 gives 0x44.
        c.vibrato_extent = static_cast<std::uint8_t>((extent - extent / 2) << 4 | extent / 2);
        c.vibrato_rate = static_cast<std::uint8_t>((shape & 0x0F) * 0x11);
    }
    static void music_skip_byte(Gen2SoundEngine& e) { e.next_byte(); }
    static void skip_address(Gen2SoundEngine& e) { e.channel().music_address += 2; }
    static void music_toggle_noise(Gen2SoundEngine& e) { toggle_noise(e, e.music_drumkit_); }
    static void music_sfx_toggle_noise(Gen2SoundEngine& e) { toggle_noise(e, e.sfx_drumkit_); }
    static void music_force_stereo_panning(Gen2SoundEngine& e) {
        e.channel().tracks = default_tracks(e.cur_) & e.next_byte();
    }
    static void music_stereo_panning(Gen2SoundEngine& e) {
        if (e.stereo) {
            music_force_stereo_panning(e);
        } else {
            // The operand has to be consumed in mono too, or it would run as a command.
            e.next_byte();
        }
    }
    static void music_volume(Gen2SoundEngine& e) {
        const std::uint8_t level = e.next_byte();
        // While a fade is in progress the level is read but not applied, so the two do not fight
        // over the volume.
        if (e.music_fade_ == 0) {
            e.volume = level;
        }
    }
    static void music_pitch_offset(Gen2SoundEngine& e) {
        e.channel().pitch_offset_enabled = true;
        e.channel().pitch_offset = static_cast<std::uint16_t>(big_endian_word(e));
    }
    static void music_tempo_relative(Gen2SoundEngine& e) {
        // The operand is signed: 0xFE takes a tempo of 160 down to 158, for the whole group.
        e.set_group_tempo(e.channel().tempo + static_cast<std::int8_t>(e.next_byte()));
    }
    static void music_restart_channel(Gen2SoundEngine& e) {
        const int place = e.next_word();
        const Channel& c = e.channel();
        // The operand points to a word that in turn holds the address to load the channel from.
        const int entry = c.byte_at(place) | c.byte_at(place + 1) << 8;
        e.start_channel(e.load_channel(entry, {c.music_id, c.music_bank, c.sounds, c.program}));
    }
    static void music_sfx_priority_on(Gen2SoundEngine& e) { e.sfx_priority = 1; }
    static void music_sfx_priority_off(Gen2SoundEngine& e) { e.sfx_priority = 0; }
    static void nothing(Gen2SoundEngine&) {}
    static void music_set_condition(Gen2SoundEngine& e) { e.channel().condition = e.next_byte(); }
    static void music_jump_if(Gen2SoundEngine& e) {
        if (e.next_byte() == e.channel().condition) {
            music_jump_channel(e);
        } else {
            // The address is stepped over when the jump is not taken.
            skip_address(e);
        }
    }
    static void music_jump_channel(Gen2SoundEngine& e) {
        e.channel().music_address = static_cast<std::uint16_t>(e.next_word());
    }
    static void music_loop_channel(Gen2SoundEngine& e) {
        Channel& c = e.channel();
        const std::uint8_t count = e.next_byte();
        // The count is the number of times the passage plays. With 3, the first arrival stores 2
        // and jumps leaving 1, the second jumps leaving 0, and the third goes on past the address.
        // A count of 0 jumps for ever. There is one counter per channel, so loops cannot be
        // nested.
        if (!c.looping) {
            if (count == 0) {
                music_jump_channel(e);
                return;
            }
            c.looping = true;
            c.loop_count = count - 1;
        }
        if (c.loop_count == 0) {
            c.looping = false;
            skip_address(e);
            return;
        }
        --c.loop_count;
        music_jump_channel(e);
    }
    static void music_call_channel(Gen2SoundEngine& e) {
        Channel& c = e.channel();
        const int target = e.next_word();
        // Saved after the operand has been read, so the return lands on the command behind the
        // call. Only one return address is kept: a call within a subroutine would replace it.
        c.last_music_address = c.music_address;
        c.music_address = static_cast<std::uint16_t>(target);
        c.subroutine = true;
    }
    static void music_ret_channel(Gen2SoundEngine& e) {
        e.channel().subroutine = false;
        e.channel().music_address = e.channel().last_music_address;
    }

    static int big_endian_word(Gen2SoundEngine& e) {
        const int high = e.next_byte();
        return high << 8 | e.next_byte();
    }
    static void toggle_noise(Gen2SoundEngine& e, int& kit) {
        Channel& c = e.channel();
        c.noise = !c.noise;
        // Only switching on has an operand; switching off reads nothing.
        if (c.noise) {
            kit = e.next_byte();
        }
    }

    // Indexed by the command byte minus 0xD8, so the order of the entries is the program format
    // itself, and skipped or empty commands need their place too.
    static const Handler MUSIC_COMMANDS[];
};

// clang-format off
const Gen2SoundEngine::Commands::Handler Gen2SoundEngine::Commands::MUSIC_COMMANDS[] = {
    music_note_type,            // $D8
    music_transpose,
    music_tempo,
    music_duty_cycle,
    music_volume_envelope,      // $DC
    music_pitch_sweep,
    music_duty_cycle_pattern,
    music_toggle_sfx,
    music_pitch_slide,          // $E0
    music_vibrato,
    music_skip_byte,
    music_toggle_noise,
    music_force_stereo_panning, // $E4
    music_volume,
    music_pitch_offset,
    music_skip_byte,
    music_skip_byte,            // $E8
    music_tempo_relative,
    music_restart_channel,
    skip_address,
    music_sfx_priority_on,      // $EC
    music_sfx_priority_off,
    skip_address,
    music_stereo_panning,
    music_sfx_toggle_noise,     // $F0
    nothing, nothing, nothing,
    nothing, nothing, nothing, nothing, nothing, nothing,
    music_set_condition,        // $FA
    music_jump_if,
    music_jump_channel,
    music_loop_channel,
    music_call_channel,         // $FE
    music_ret_channel,
};
// clang-format on

/// Reads the channel's program up to its next note, rest or end.
void Gen2SoundEngine::parse_music() {
    static_assert(std::size(Commands::MUSIC_COMMANDS) == SOUND_RETURN - FIRST_TABLE_COMMAND + 1);
    // A program can jump in circles without ever reaching a note. The limit ends that and switches
    // the channel off instead of hanging the game.
    for (int read = 0; read < MAX_PARSE_STEPS; ++read) {
        const int byte = next_byte();
        // Inside a subroutine the same byte falls through to the table, where music_ret_channel()
        // goes back to the caller.
        if (byte == SOUND_RETURN && !channel().subroutine) {
            end_channel();
            return;
        }
        if (byte < FIRST_MUSIC_COMMAND) {
            // The order matters: the effect form wins over drums when both flags are set.
            if (channel().sfx || channel().cry) {
                read_effect_note(byte);
            } else if (channel().noise) {
                read_drum_note(byte);
            } else {
                read_music_note(byte);
            }
            return;
        }
        if (byte < FIRST_TABLE_COMMAND) {
            channel().octave = byte & 7;
        } else {
            Commands::MUSIC_COMMANDS[byte - FIRST_TABLE_COMMAND](*this);
        }
    }
    channel().channel_on = false;
    channel().note.rest = true;
    if (log_ != nullptr) {
        log_->warning("sound",
                      format_text("Gen2SoundEngine: channel %d parsed %d commands without a note.",
                                  cur_, MAX_PARSE_STEPS));
    }
}

void Gen2SoundEngine::end_channel() {
    Channel& c = channel();
    // The first effect channel also cleans up for its group: a cry's pitch offsets on the other
    // effect channels, and the sweep register, whose setting would otherwise bend later notes.
    if (cur_ == NUM_MUSIC_CHANNELS) {
        if (c.cry) {
            channels[NUM_MUSIC_CHANNELS + SQUARE_2].pitch_offset = 0;
            channels[NUM_MUSIC_CHANNELS + NOISE].pitch_offset = 0;
            end_cry();
        }
        apu_.write(registers::NR10, 0);
    }
    c.channel_on = false;
    c.note.rest = true;
    c.music_id = 0;
    c.music_bank = 0;
}

void Gen2SoundEngine::read_effect_note(int byte) {
    Channel& c = channel();
    c.note.noise_sampling = true;
    // The whole byte is the length here, not just a nibble. An envelope and the frequency follow,
    // one byte of it for noise and two for the other voices.
    set_note_duration(byte);
    c.volume_envelope = next_byte();
    c.frequency = next_byte();
    if (voice_of(cur_) != NOISE) {
        c.frequency |= next_byte() << 8;
    }
}

void Gen2SoundEngine::read_drum_note(int byte) {
    if (voice_of(cur_) != NOISE) {
        return; // only the noise voice has drums: a frame passes
    }
    set_note_duration(byte & 0x0F);
    // The duration is already set at this point, so the music's drums keep time while an effect
    // has the noise voice.
    if (!is_effect(cur_) && effect_on(NOISE)) {
        return;
    }
    const int drum = byte >> 4;
    if (drum == 0) {
        return;
    }
    drum_sounds_ = channel().sounds;
    const auto word = [this](int address) {
        return drum_byte(address) | drum_byte(address + 1) << 8;
    };
    const int kits = drum_sounds_ ? drum_sounds_->drumkits_address & 0xFFFF : 0;
    // Two tables of two-byte addresses are followed, first the kit and then the drum: kit 1, drum
    // 3 reads the word at kits + 2, then the one at kit + 6.
    const int kit = word(kits + 2 * (is_effect(cur_) ? sfx_drumkit_ : music_drumkit_));
    drum_address_ = static_cast<std::uint16_t>(word(kit + 2 * drum));
    drum_delay_ = 0;
}

void Gen2SoundEngine::read_music_note(int byte) {
    Channel& c = channel();
    set_note_duration(byte & 0x0F);
    const int pitch = byte >> 4;
    if (pitch == 0) {
        c.note.rest = true;
        return;
    }
    c.pitch = static_cast<std::uint8_t>(pitch);
    c.frequency = static_cast<std::uint16_t>(frequency_of(pitch, c.octave));
    c.note.noise_sampling = true;
    // The slide is set up last because it needs both the duration and the frequency of this note.
    if (c.pitch_slide) {
        set_up_slide();
    }
}

/// The product wraps at a byte, and what is left of a frame goes to the next note.
void Gen2SoundEngine::set_note_duration(int units) {
    Channel& c = channel();
    const int length = (c.note_length * ((units + 1) & 0xFF)) & 0xFF;
    // Durations are in 1/256 frame. With length 12, units 0 and tempo 160 the total is 1920, so 7
    // frames and a rest of 128; the same note again gives 2048, exactly 8 frames.
    const int total = length * c.tempo + c.note_duration_modifier;
    c.note_duration_modifier = static_cast<std::uint8_t>(total);
    c.note_duration = static_cast<std::uint8_t>(total >> 8);
}

void Gen2SoundEngine::set_group_tempo(int tempo) {
    // All four channels of the group change together and drop their leftover fractions, which
    // keeps them in step.
    const int first = is_effect(cur_) ? NUM_MUSIC_CHANNELS : 0;
    for (int index = first; index < first + NUM_MUSIC_CHANNELS; ++index) {
        channels[static_cast<std::size_t>(index)].tempo = static_cast<std::uint16_t>(tempo);
        channels[static_cast<std::size_t>(index)].note_duration_modifier = 0;
    }
}

int Gen2SoundEngine::frequency_of(int pitch, int octave) const {
    const int transposition = channel().transposition;
    const int index = pitch + (transposition & 0x0F);
    // A transposition that leaves the table yields frequency 0 instead of reading beyond it.
    if (index >= static_cast<int>(std::size(FREQUENCY_TABLE))) {
        return 0;
    }
    const int octaves = std::min(7, octave + (transposition >> 4));
    // The entries are negative 16-bit numbers, and each octave below 7 halves their distance from
    // zero, which doubles the pitch heard. So 7 is the lowest octave: 0xF82C is -2004 and gives
    // 0x02C there, but -1002 and 0x416 in octave 6.
    return (static_cast<std::int16_t>(FREQUENCY_TABLE[index]) >> (7 - octaves)) & 0x7FF;
}

/// Spreads the way to the target over the note. Dividing byte by byte as the handheld did gives the
/// whole quotient plus one.
void Gen2SoundEngine::set_up_slide() {
    Channel& c = channel();
    const int frames = c.note_duration - slide_hold_;
    // A hold longer than the note leaves a slide of one frame, and one of equal length leaves no
    // step at all. Otherwise a distance of 100 over 30 frames gives an amount of 4 and a fraction
    // of 10.
    const int length = frames < 0 ? 1 : frames;
    c.pitch_slide_up = c.frequency < c.pitch_slide_target;
    const int difference = std::abs(c.frequency - c.pitch_slide_target);
    c.pitch_slide_carry = 0;
    c.pitch_slide_amount = 0;
    c.pitch_slide_amount_fraction = 0;
    if (length != 0) {
        c.pitch_slide_amount = static_cast<std::uint8_t>(difference / length + 1);
        c.pitch_slide_amount_fraction = static_cast<std::uint8_t>(difference % length);
    }
}

} // namespace tavrel
