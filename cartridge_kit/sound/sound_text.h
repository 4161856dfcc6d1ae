#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"

namespace tavrel {

/// A word of a sound's text, with the line it stands in for whoever has to mend it.
struct SoundWord {
    std::string text;
    int line = 0;
};

struct SoundLine {
    int number = 0;
    bool indented = false;
    std::vector<SoundWord> words; ///< never empty
};

/// The lines of a text without remarks (from "//" on) and empty lines.
std::vector<SoundLine> sound_lines(std::string_view text);

/// What is wrong, and where.
class SoundFault {
public:
    SoundFault(int line, std::string what) : line_(line), what_(std::move(what)) {}
    Result result() const {
        return Result::refusal("Line " + std::to_string(line_) + ": " + what_ + ".");
    }

private:
    int line_;
    std::string what_;
};

/// A whole number within a range; throws a SoundFault for anything else.
int number_in(const SoundWord& word, std::string_view text, int low, int high);

/// A loudness: "12" stays, "12-3" falls from 12 by a step every 3/64 s, "2+1" rises.
int envelope_of(const SoundWord& word, std::string_view text);

/// Duty in per cent as the chip counts it: 12, 25, 50, 75.
int duty_of(const SoundWord& word, std::string_view text);

/// The colour of a noise as the chip counts it: "$57".
int colour_of(const SoundWord& word);

/// "c#5" or "b-3": semitones above C of octave 0.
int semitone_of(const SoundWord& word, std::string_view text);

} // namespace tavrel
