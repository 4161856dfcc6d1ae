#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/sound/instruments.h"
#include "cartridge_kit/sound/sound_program.h"
#include "cartridge_kit/sound/sound_text.h"

namespace tavrel {

/// What all voices of a song have in common. Lengths count in ticks, 192 to a whole note.
struct VoiceSettings {
    static constexpr int WHOLE = 192, QUARTER = 48;

    int tempo = 192; ///< of the driver: 256ths of a frame a tick
    int bar = WHOLE;
    bool fanfare = false;
    std::map<std::string, std::vector<SoundWord>> phrases;
};

struct VoiceLength {
    int intro = 0;
    int loop = 0; ///< 0: the voice ends
};

/// Turns the words of one voice into its channel's program. Throws a SoundFault.
///
/// Repeats and phrases sound as if they were written out; they become the driver's own loops and
/// calls wherever those do the same.
class VoiceWriter {
public:
    VoiceWriter(int voice, const VoiceSettings& settings, const Instruments& instruments);

    /// The first voice of a song also sets what concerns the whole of it.
    VoiceLength write(const std::vector<SoundWord>& words, bool first);
    const ChannelProgram& program() const { return program_; }

private:
    enum Kind { SQUARE_1, SQUARE_2, WAVE, DRUMS };
    static constexpr int UNKNOWN = -1;

    /// What the driver's channel holds, and what the next notes are to have.
    struct State {
        int speed = UNKNOWN, octave = UNKNOWN, envelope = UNKNOWN;
        int duty = UNKNOWN, vibrato = UNKNOWN, panning = UNKNOWN, kit = UNKNOWN;

        int volume = UNKNOWN;
        int wave = 0;
        int wanted_octave = 4;
        int wanted_kit = 0;
        int length = VoiceSettings::QUARTER;
        auto operator<=>(const State&) const = default;
    };
    struct Phrase {
        ChannelProgram program;
        State end;
        int ticks = 0;
        int bar_ticks = 0;
        bool looped = false;
        std::vector<int> calls; ///< places of the addresses that call it
    };
    using Words = std::vector<SoundWord>;
    using Word = Words::const_iterator;

    void write_words(Word from, Word to);
    void repeat(Word from, Word to, int times);
    void play_phrase(const SoundWord& word);
    Phrase write_phrase(const Words& words);
    void mark_loop(const SoundWord& word);
    void check_bar(const SoundWord& word);
    void set(const SoundWord& word, std::string_view name, std::string_view value);
    void set_vibrato(const SoundWord& word, std::string_view value);

    void read_notes(const SoundWord& word);
    void read_volume(const SoundWord& word, std::string_view& rest);
    void read_pitch(const SoundWord& word, std::string_view& rest);
    int read_length(const SoundWord& word, std::string_view& rest);

    void note(const SoundWord& word, int nibble, int ticks);
    void prepare(const SoundWord& word, int ticks, bool sounds);
    void set_octave(const SoundWord& word, int octave);
    int octave_code(const SoundWord& word, int octave) const;
    int envelope() const;
    void return_to(const State& state);

    Kind kind_;
    const VoiceSettings& settings_;
    const Instruments& instruments_;
    ChannelProgram program_;
    State state_;
    int ticks_ = 0;
    int bar_ticks_ = 0;
    int bars_ = 0;           ///< checked so far; the first may be short
    bool looped_ = false;    ///< the driver counts one loop at a time
    bool in_phrase_ = false; ///< and knows one way back
    int depth_ = 0;
    int loop_place_ = UNKNOWN;
    int loop_ticks_ = 0;
    State loop_state_;
    std::map<std::pair<std::string, State>, Phrase> phrases_;
};

} // namespace tavrel
