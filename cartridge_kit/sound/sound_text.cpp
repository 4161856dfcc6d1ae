/*
 * Splits a sound's text into words and reads the values written in them. Each word keeps its line
 * number, so a reader that finds a mistake can throw a SoundFault that tells where. Most readers
 * take the word for the message and a separate view for the value, which may be only a part of the
 * word.
 */
#include "cartridge_kit/sound/sound_text.h"

#include <charconv>

#include "cartridge_kit/script/source_lines.h"
#include "game/core/text.h"

namespace tavrel {

std::vector<SoundLine> sound_lines(std::string_view text) {
    std::vector<SoundLine> lines;
    for (const SourceLine& source : read_lines(text)) {
        SoundLine line{source.number, source.indent > 0, {}};
        for (std::string_view rest = source.text; !rest.empty();) {
            // Without a further space the search gives npos, which min turns into the end of the
            // text.
            const std::size_t end = std::min(rest.find_first_of(" \t"), rest.size());
            line.words.push_back({std::string(rest.substr(0, end)), source.number});
            rest.remove_prefix(std::min(rest.find_first_not_of(" \t", end), rest.size()));
        }
        // Callers read words[0] without a check and rely on this.
        if (!line.words.empty()) {
            lines.push_back(std::move(line));
        }
    }
    return lines;
}

int number_in(const SoundWord& word, std::string_view text, int low, int high) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "12x" is refused, and so is an empty text.
    if (error != std::errc() || end != text.data() + text.size() || number < low || number > high) {
        throw SoundFault(word.line, format_text("\"%s\" needs a number from %d to %d",
                                                word.text.c_str(), low, high));
    }
    return number;
}

int envelope_of(const SoundWord& word, std::string_view text) {
    const std::size_t sign = text.find_first_of("+-");
    const int volume = number_in(word, text.substr(0, sign), 0, 15);
    if (sign == std::string_view::npos) {
        return volume == 0 ? 0x08 : volume << 4; // a voice of all zeros would be switched off
    }
    const int period = number_in(word, text.substr(sign + 1), 1, 7);
    // "12-3" gives 0xC3 and "2+1" gives 0x29.
    return volume << 4 | (text[sign] == '+' ? 8 : 0) | period;
}

int duty_of(const SoundWord& word, std::string_view text) {
    constexpr std::string_view DUTIES[] = {"12", "25", "50", "75"};
    for (int code = 0; code < 4; ++code) {
        if (text == DUTIES[code]) {
            return code;
        }
    }
    throw SoundFault(word.line, "a duty is 12, 25, 50 or 75");
}

int colour_of(const SoundWord& word) {
    const char* const end = word.text.data() + word.text.size();
    unsigned colour = 0;
    // The length limits the colour to one byte, and reaching the end proves both digits: "$5G"
    // stops at the G.
    if (word.text.size() != 3 || word.text[0] != '$' ||
        std::from_chars(word.text.data() + 1, end, colour, 16).ptr != end) {
        throw SoundFault(word.line, "the colour of a noise is written like $57");
    }
    return static_cast<int>(colour);
}

int semitone_of(const SoundWord& word, std::string_view text) {
    constexpr int ABOVE_C[] = {9, 11, 0, 2, 4, 5, 7}; // from a to g
    // Two characters at least, so that one is left to look at once the letter is removed.
    if (text.size() < 2 || text[0] < 'a' || text[0] > 'g') {
        throw SoundFault(word.line, "\"" + word.text + "\" is no pitch such as c#5");
    }
    int semitone = ABOVE_C[text[0] - 'a'];
    text.remove_prefix(1);
    // A minus is a flat here and not a sign: "b-3" is 11 - 1 + 36 = 46, and "c-1" is 11.
    if (text[0] == '#' || text[0] == '-') {
        semitone += text[0] == '#' ? 1 : -1;
        text.remove_prefix(1);
    }
    return semitone + 12 * number_in(word, text, 1, 9);
}

} // namespace tavrel
