/*
 * Translates the text of an effect or cry into one channel program for each voice section.
 * compose_effect splits the text into lines and gives them to the StepWriter of the current voice,
 * which writes commands and steps as bytes and remembers the range of its pitches. When the next
 * voice begins or the text ends, that range is merged into the sound and the finished program is
 * added. Faults are thrown from wherever they are noticed and become the Result of the sound in
 * one place.
 */
#include "cartridge_kit/sound/effect.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "cartridge_kit/sound/sound_text.h"
#include "game/core/handheld.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

// In the order of Kind, since the position found here is cast to it. The squares must stay first:
// settings test for them with kind_ <= SQUARE_2.
constexpr std::string_view VOICES[] = {"[square1]", "[square2]", "[wave]", "[noise]"};
enum Kind { SQUARE_1, SQUARE_2, WAVE, NOISE };

constexpr int FIRST_EFFECT_CHANNEL = 4;
// A step stores its frames less one, so 0xD0 frames become the byte 0xCF, the last below the
// commands.
constexpr int LONGEST_STEP = 0xD0; ///< frames; a greater byte would be a command

std::vector<std::string> parts_of(std::string_view value) {
    return split_text(value, ',');
}

constexpr int GLIDE_FRAMES = 2; ///< of each note that a glide is made of

/// Writes one voice of an effect.
class StepWriter {
public:
    explicit StepWriter(Kind kind) : kind_(kind), program_(FIRST_EFFECT_CHANNEL + kind) {}

    // Called for each line of the voice; loop start and wave carry over from line to line, but the
    // three words of a step must share one.
    void write(const std::vector<SoundWord>& words) {
        for (std::size_t i = 0; i < words.size(); ++i) {
            const SoundWord& word = words[i];
            if (word.text == "(") {
                // One start is held at a time. Before any bracket it is 0, the beginning of the
                // voice.
                loop_ = program_.size();
            } else if (word.text[0] == ')') {
                const int times = number_in(word, std::string_view(word.text).substr(1), 2, 99);
                program_.put(SoundCommand::LOOP, times);
                program_.put_address(loop_);
            } else if (const std::size_t sign = word.text.find('='); sign != std::string::npos) {
                set(word, word.text.substr(0, sign), word.text.substr(sign + 1));
            } else if (i + 2 < words.size()) {
                step(word, words[i + 1], words[i + 2]);
                i += 2;
            } else {
                throw SoundFault(word.line, "a step is frames, loudness and pitch: 4 12-1 c5");
            }
        }
    }

    /// Makes room in the sound for the pitches of this voice.
    void widen(ComposedSound& sound) const {
        // Wave and noise leave their range at 2047 and 0, which changes nothing here. Cries are
        // later raised within these limits.
        sound.lowest = std::min(sound.lowest, lowest_);
        sound.highest = std::max(sound.highest, highest_);
    }

    // Gives the program away, so the writer is used up afterwards.
    ChannelProgram finish() {
        program_.put(SoundCommand::RETURN);
        return std::move(program_);
    }

private:
    void set(const SoundWord& word, const std::string& name, const std::string& value) {
        const std::vector<std::string> parts = parts_of(value);
        if (name == "duty" && kind_ <= SQUARE_2) {
            program_.put(SoundCommand::DUTY, duty_of(word, value));
        } else if (name == "duties" && kind_ <= SQUARE_2 && parts.size() == 4) {
            // The first part ends up in the top two bits: duty codes 0, 1, 2, 3 give 0x1B.
            int pattern = 0;
            for (const std::string& part : parts) {
                pattern = pattern << 2 | duty_of(word, part);
            }
            program_.put(SoundCommand::DUTY_PATTERN, pattern);
        } else if (name == "wave" && kind_ == WAVE) {
            // Writes no command: the number goes into the loudness byte of the steps that follow.
            wave_ = number_in(word, value, 0, Instruments::WAVE_COUNT - 1);
        } else if (name == "sweep" && kind_ == SQUARE_1 && value == "off") {
            program_.put(SoundCommand::SWEEP, 0x08);
        } else if (name == "sweep" && kind_ == SQUARE_1 && parts.size() == 3) {
            // up,2,3 becomes 0x23 and down,2,3 becomes 0x2B.
            program_.put(SoundCommand::SWEEP, number_in(word, parts[1], 1, 7) << 4 |
                                                  (parts[0] == "down" ? 8 : 0) |
                                                  number_in(word, parts[2], 1, 7));
        } else {
            throw SoundFault(word.line, "this voice has no setting \"" + word.text + "\"");
        }
    }

    void step(const SoundWord& frames, const SoundWord& loudness, const SoundWord& pitch) {
        const int count = number_in(frames, frames.text, 1, LONGEST_STEP);
        // Noise has one byte of colour where the other voices have two of frequency, and no glide.
        if (kind_ == NOISE) {
            put(count, envelope_of(loudness, loudness.text));
            program_.put(colour_of(pitch));
            return;
        }
        const std::size_t slash = pitch.text.find('/');
        const double from = hertz(pitch, std::string_view(pitch.text).substr(0, slash));
        if (slash == std::string::npos) {
            put(count, kind_ == WAVE ? wave_level(loudness) : envelope_of(loudness, loudness.text));
            put_frequency(from);
            return;
        }
        const double to = hertz(pitch, std::string_view(pitch.text).substr(slash + 1));
        // Each note multiplies the pitch by the same ratio, so the glide sounds even. 20 frames of
        // 880hz/660hz make ten notes; the last, at frame 18, has about 679 Hz, just short of the
        // goal. An odd count ends in a note of one frame.
        for (int frame = 0; frame < count; frame += GLIDE_FRAMES) {
            put(std::min(GLIDE_FRAMES, count - frame),
                kind_ == WAVE ? wave_level(loudness)
                              : level_after(frame, envelope_of(loudness, loudness.text)));
            put_frequency(from * std::pow(to / from, static_cast<double>(frame) / count));
        }
    }

    void put(int frames, int envelope) {
        program_.put(frames - 1);
        program_.put(envelope);
    }

    int wave_level(const SoundWord& word) const {
        const int percent = number_in(word, word.text, 0, 100);
        // The chip's codes run 1 for full, 2 for half, 3 for a quarter and 0 for silence. 50
        // percent with wave 3 gives 0x23.
        return (percent > 75 ? 1 : percent > 37 ? 2 : percent > 0 ? 3 : 0) << 4 | wave_;
    }

    /// A steady loudness as the envelope would have reached it by then: every note of a glide
    /// starts its envelope anew.
    static int level_after(int frame, int envelope) {
        // The chip moves the volume by one every period 64ths of a second. Envelope 0x93 starts at
        // 9 and falls with period 3, so by frame 18 it has lost 6 and the note gets 0x30, volume 3
        // with no movement.
        constexpr double ENVELOPE_STEPS_A_FRAME = 64 / FRAMES_PER_SECOND;
        const int period = envelope & 7;
        const int moved =
            period == 0 ? 0 : static_cast<int>(frame * ENVELOPE_STEPS_A_FRAME / period);
        const int volume = (envelope >> 4) + ((envelope & 8) != 0 ? moved : -moved);
        // Silence is 0x08 and not 0, because the chip switches a voice's converter off when the
        // upper five bits are all clear.
        return volume <= 0 ? 0x08 : std::min(volume, 15) << 4;
    }

    static double hertz(const SoundWord& word, std::string_view text) {
        if (text.ends_with("hz")) {
            return number_in(word, text.substr(0, text.size() - 2), 33, 8000);
        }
        // Semitone 57 is the A of 440 Hz; 60, three higher, gives about 523 Hz.
        return 440.0 * std::exp2((semitone_of(word, text) - 57) / 12.0);
    }

    // The chip counts up from this number to 2048, so higher notes have greater numbers: 440 Hz is
    // 1750 on a square and 1899 on the wave, which runs at half the clock. Notes too low for the
    // 11 bits, on a square those below 64 Hz, are held at 0.
    void put_frequency(double hertz) {
        const double clock = kind_ == WAVE ? 65536.0 : 131072.0;
        const int frequency =
            std::clamp(2048 - static_cast<int>(std::lround(clock / hertz)), 0, 2047);
        // Only the squares decide how far a cry can be bent.
        if (kind_ != WAVE) {
            lowest_ = std::min(lowest_, frequency);
            highest_ = std::max(highest_, frequency);
        }
        program_.put(frequency & 0xFF);
        program_.put(frequency >> 8);
    }

    Kind kind_;
    ChannelProgram program_;
    int wave_ = 0;
    int lowest_ = 2047, highest_ = 0;
    int loop_ = 0;
};

} // namespace

// After a fault the sound may hold the voices finished before it, so the Result has to be tested
// first.
ComposedSound compose_effect(std::string_view text) {
    ComposedSound sound;
    try {
        std::optional<StepWriter> writer;
        // Does nothing before the first voice, so every voice header can call it.
        const auto finish = [&] {
            if (writer) {
                writer->widen(sound);
                sound.program.channels.push_back(writer->finish());
            }
        };
        for (SoundLine& line : sound_lines(text)) {
            const std::string first = line.words[0].text;
            const auto voice = std::find(std::begin(VOICES), std::end(VOICES), first);
            if (voice != std::end(VOICES)) {
                finish();
                writer.emplace(static_cast<Kind>(voice - VOICES));
                // What remains of the header line is written like any other, so settings may
                // follow the voice directly.
                line.words.erase(line.words.begin());
            } else if (first == "title" && !writer) {
                for (std::size_t i = 1; i < line.words.size(); ++i) {
                    sound.title += (i > 1 ? " " : "") + line.words[i].text;
                }
                continue;
            }
            if (!writer) {
                throw SoundFault(line.number, "an effect begins with a voice such as [noise]");
            }
            writer->write(line.words);
        }
        // No header follows the last voice to close it.
        finish();
        if (sound.program.channels.empty()) {
            throw SoundFault(0, "an effect needs a voice");
        }
    } catch (const SoundFault& fault) {
        static_cast<Result&>(sound) = fault.result();
    }
    return sound;
}

} // namespace tavrel
