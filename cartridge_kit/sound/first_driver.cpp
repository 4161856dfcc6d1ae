#include "cartridge_kit/sound/first_driver.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>
#include <utility>

namespace tavrel {
namespace {

constexpr int SECOND_DRIVERS_COMMANDS = 0xD0; ///< smaller bytes are notes
constexpr int WAVE_VOICE = 2, NOISE_VOICE = 3, VOICES = 4;
constexpr int UNKNOWN = -1;
constexpr int USUAL_TEMPO = 256;

/// The first driver's commands, where they have a meaning here.
enum Command {
    DRUM = 0xB0,
    REST = 0xC0,
    NOTE_TYPE = 0xD0, ///< with the speed, 1 to 15
    OCTAVE = 0xE0,
    VIBRATO = 0xEA,
    SLIDE = 0xEB,
    DUTY = 0xEC,
    TEMPO = 0xED,
    AS_MUSIC = 0xF8,
    DUTY_PATTERN = 0xFC,
    LOOP = 0xFE,
    END = 0xFF,
    SWEEP = 0x10, ///< for effects only, as the next one
    STEP = 0x20,
};

/// A note lasts for its speed times its units.
struct Length {
    int speed = 1, units = 1;
    int ticks() const { return speed * units; }
};

/// The length that comes closest, with the speed that the driver has if that is as good.
Length length_near(int ticks, int speed) {
    constexpr int FASTEST = 15, MOST_UNITS = 16;
    Length best;
    const auto consider = [&](int other) {
        const Length length{other, std::clamp((ticks + other / 2) / other, 1, MOST_UNITS)};
        if (std::abs(length.ticks() - ticks) < std::abs(best.ticks() - ticks)) {
            best = length;
        }
    };
    for (const int usual : {speed, 12, 6}) {
        if (usual > 0) {
            consider(usual);
        }
    }
    for (int other = FASTEST; other > 0; --other) {
        consider(other);
    }
    return best;
}

/// Plays a voice's program as the second driver would and writes down what the first one needs to
/// do the same. Phrases are written out wherever they are called.
class Translation {
public:
    /// All voices of a sound share its tempo, which one of them sets.
    Translation(const ChannelProgram& voice, const Instruments& instruments, int& tempo)
        : instruments_(instruments),
          tempo_(tempo),
          source_(voice.at(0)),
          voice_(voice.channel() % VOICES),
          effect_(voice.channel() >= VOICES),
          target_(voice.channel()) {
        for (const int place : voice.addresses()) {
            if (source_[static_cast<std::size_t>(place) - 1] !=
                static_cast<int>(SoundCommand::CALL)) {
                loops_.insert(word_at(place));
            }
        }
    }

    ChannelProgram run() && {
        play(0);
        if (effect_ && playing_ && sounds_on()) {
            hush();
        }
        target_.put(END);
        return std::move(target_);
    }

private:
    int next() { return source_.at(static_cast<std::size_t>(at_++)); }
    int word_at(int place) const {
        const auto at = static_cast<std::size_t>(place);
        return source_.at(at) | source_.at(at + 1) << 8;
    }
    int next_word() {
        at_ += 2;
        return word_at(at_ - 2);
    }

    /// Whether the last note never fades. The first driver leaves it to the chip when an effect
    /// has ended.
    bool sounds_on() const {
        const int level = last_ >> 4, period = last_ & 7;
        const bool rises = (last_ & 8) != 0;
        return voice_ == WAVE_VOICE ? level != 0 : (period == 0 ? level != 0 : rises);
    }

    void hush() {
        constexpr int SHORTEST = 2; // a quick cry halves it, and no frame at all would be 256
        const int length = prepare(SHORTEST, value_);
        if (fanfare_) {
            target_.put(REST | length);
            return;
        }
        copy(static_cast<Command>(STEP | length), {0, 0});
        if (voice_ != NOISE_VOICE) {
            target_.put(0);
        }
    }

    /// Up to the end of the program or phrase.
    void play(int from) {
        const int back = std::exchange(at_, from);
        while (playing_) {
            if (loops_.contains(at_)) {
                starts_[at_] = target_.size();
                speed_ = UNKNOWN; // it may come from elsewhere
            }
            const int byte = next();
            if (byte == static_cast<int>(SoundCommand::RETURN)) {
                break;
            }
            if (byte >= SECOND_DRIVERS_COMMANDS) {
                command(byte);
            } else if (effect_ && !fanfare_) {
                step(byte + 1);
            } else {
                note(byte >> 4, (byte & 15) + 1);
            }
        }
        at_ = back;
    }

    void command(int byte) {
        constexpr int OCTAVES = 8;
        if (byte < SECOND_DRIVERS_COMMANDS + OCTAVES) {
            target_.put(OCTAVE + byte - SECOND_DRIVERS_COMMANDS);
            return;
        }
        switch (static_cast<SoundCommand>(byte)) {
            case SoundCommand::NOTE_TYPE:
                source_speed_ = next();
                envelope_ = voice_ == NOISE_VOICE ? 0 : next();
                break;
            case SoundCommand::VOLUME:
                envelope_ = next();
                break;
            case SoundCommand::TEMPO:
                tempo_ = next() << 8;
                tempo_ |= next();
                if (!effect_) { // effects have a tempo of their own
                    copy(TEMPO, {tempo_ >> 8, tempo_ & 0xFF});
                }
                break;
            case SoundCommand::DUTY:
                copy(DUTY, {next()});
                break;
            case SoundCommand::SWEEP:
                copy(SWEEP, {next()});
                break;
            case SoundCommand::DUTY_PATTERN: {
                const int pattern = next();
                copy(DUTY_PATTERN, {(pattern >> 2 | pattern << 6) & 0xFF});
                break;
            }
            case SoundCommand::TOGGLE_EFFECT_NOTES:
                fanfare_ = true;
                target_.put(AS_MUSIC);
                break;
            case SoundCommand::SLIDE:
                slide_delay_ = next();
                slide_target_ = next() - 1; // pitches count from 0
                break;
            case SoundCommand::VIBRATO: {
                const int delay = next();
                copy(VIBRATO, {delay, next()});
                break;
            }
            case SoundCommand::MUSIC_DRUMS:
            case SoundCommand::EFFECT_DRUMS:
                drums_on_ = !drums_on_;
                kit_ = drums_on_ ? next() : kit_;
                break;
            case SoundCommand::PANNING:
                next();
                break;
            case SoundCommand::JUMP:
                loop(0);
                playing_ = false;
                break;
            case SoundCommand::LOOP:
                loop(next());
                break;
            case SoundCommand::CALL: {
                const int phrase = next_word();
                play(phrase);
                break;
            }
            default: // how music and effects get on with each other
                break;
        }
    }

    void copy(Command command, std::initializer_list<int> operands) {
        target_.put(command);
        for (const int operand : operands) {
            target_.put(operand);
        }
    }

    void loop(int times) {
        copy(LOOP, {times});
        target_.put_address(starts_.at(next_word()));
    }

    /// Finds a length for the next note and tells the driver what it does not know yet. What a
    /// length cannot hold is left to the notes behind it.
    int prepare(int ticks, int value) {
        constexpr int FRAME = 256;
        owed_ += ticks * (fanfare_ ? tempo_ : FRAME);
        const Length length = length_near((owed_ + FRAME / 2) / FRAME, speed_);
        owed_ -= length.ticks() * FRAME;
        if (length.speed != speed_ || value != value_) {
            target_.put(NOTE_TYPE + length.speed);
            if (effect_ || voice_ != NOISE_VOICE) {
                target_.put(value);
            }
        }
        speed_ = length.speed;
        value_ = value;
        return length.units - 1;
    }

    void note(int pitch, int units) {
        const int length = prepare(source_speed_ * units, envelope_);
        last_ = pitch == 0 ? 0 : envelope_;
        if (pitch == 0) {
            target_.put(REST | length);
        } else if (voice_ == NOISE_VOICE) {
            target_.put(DRUM | length);
            target_.put(drum(pitch));
        } else {
            if (slide_target_ != UNKNOWN) {
                copy(SLIDE, {slide_delay_, std::exchange(slide_target_, UNKNOWN)});
            }
            target_.put((pitch - 1) << 4 | length);
        }
    }

    int drum(int number) const {
        for (std::size_t kit = 0; kit < static_cast<std::size_t>(kit_); ++kit) {
            number += static_cast<int>(instruments_.drums[kit].size());
        }
        return number;
    }

    void step(int frames) {
        const int envelope = last_ = next();
        const bool wave = voice_ == WAVE_VOICE;
        const int length = prepare(frames, wave ? envelope & 15 : 0);
        target_.put(STEP | length);
        target_.put(wave ? envelope >> 4 << 5 : envelope);
        target_.put(next());
        if (voice_ != NOISE_VOICE) {
            target_.put(next());
        }
    }

    const Instruments& instruments_;
    int& tempo_;
    const Bytes source_;
    const int voice_;
    const bool effect_;
    std::set<int> loops_;       ///< where the source is jumped to
    std::map<int, int> starts_; ///< the same places of the target
    ChannelProgram target_;
    int at_ = 0;
    bool playing_ = true;

    // What the second driver would hold
    int source_speed_ = 1, envelope_ = 0;
    int slide_delay_ = 0, slide_target_ = UNKNOWN;
    int kit_ = 0;
    bool drums_on_ = false, fanfare_ = false;

    // What the first one does
    int speed_ = UNKNOWN, value_ = UNKNOWN;
    int owed_ = 0; ///< 256ths of a tick
    int last_ = 0; ///< loudness of the last note, as the chip takes it
};

} // namespace

SoundProgram for_first_driver(const SoundProgram& sound, const Instruments& instruments) {
    constexpr int FANFARE_DRUMS = VOICES + NOISE_VOICE;
    SoundProgram translated;
    int tempo = USUAL_TEMPO;
    for (const ChannelProgram& voice : sound.channels) {
        const bool fanfare =
            voice.at(0).front() == static_cast<int>(SoundCommand::TOGGLE_EFFECT_NOTES);
        if (!fanfare || voice.channel() != FANFARE_DRUMS) {
            translated.channels.push_back(Translation(voice, instruments, tempo).run());
        }
    }
    return translated;
}

std::vector<ChannelProgram> first_driver_drums(const Instruments& instruments) {
    constexpr int FEWER_FRAMES = 2, STEP_SIZE = 3;
    const Bytes& kits = instruments.drumkits;
    const auto place_in = [&](std::size_t table, std::size_t entry) {
        const std::size_t at = table + 2 * entry;
        return static_cast<std::size_t>(kits.at(at) | kits.at(at + 1) << 8) -
               Instruments::DRUMKITS_ADDRESS;
    };
    std::vector<ChannelProgram> drums;
    for (std::size_t kit = 0; kit < instruments.drums.size(); ++kit) {
        for (std::size_t drum = 1; drum <= instruments.drums[kit].size(); ++drum) {
            ChannelProgram source(VOICES + NOISE_VOICE);
            for (std::size_t at = place_in(place_in(0, kit), drum); kits.at(at) != END;
                 at += STEP_SIZE) {
                // While a drum's program runs no other is heard. The last step rings on without it.
                const bool last = kits.at(at + STEP_SIZE) == END;
                source.put(last ? 0 : kits[at] + FEWER_FRAMES - 1);
                source.put(kits[at + 1]);
                source.put(kits[at + 2]);
            }
            source.put(SoundCommand::RETURN);
            int tempo = USUAL_TEMPO;
            drums.push_back(Translation(source, instruments, tempo).run());
        }
    }
    return drums;
}

} // namespace tavrel
