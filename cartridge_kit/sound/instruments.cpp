/*
 * Turns the text of waves and drum kits into two byte blocks and a map from drum letters to
 * numbers. Lines are taken in order: a wave goes to the place its number gives, a kit line opens a
 * kit, and a one-letter line adds a drum to the kit opened last, so a kit must come before its
 * drums. Addresses are worked out after the last line, because they depend on the number of kits
 * and the length of each drum. A fault in a line ends the reading and becomes the result.
 */
#include "cartridge_kit/sound/instruments.h"

#include <algorithm>

#include "cartridge_kit/sound/sound_text.h"

namespace tavrel {
namespace {

/// What the last byte of the block holds in every cartridge.
constexpr int LAST_BYTE = 0xCB;

/// A wave is written as eight groups of four samples.
constexpr std::size_t GROUPS = 8;

int hex_digit(const SoundWord& word, char digit) {
    if (digit >= '0' && digit <= '9') {
        return digit - '0';
    }
    if (digit >= 'A' && digit <= 'F') {
        return digit - 'A' + 10;
    }
    throw SoundFault(word.line, "\"" + word.text + "\" is not hexadecimal");
}

// Needs at least ten words in the line, which compose checks; with fewer, the count back from the
// end would wrap around.
void read_wave(Instruments& out, const SoundLine& line) {
    const SoundWord& number = line.words.at(1);
    const int wave = number_in(number, number.text, 0, Instruments::WAVE_COUNT - 1);
    std::vector<int> samples;
    // Words before the last eight are the wave's name.
    for (std::size_t i = line.words.size() - GROUPS; i < line.words.size(); ++i) {
        for (const char digit : line.words[i].text) {
            samples.push_back(hex_digit(line.words[i], digit));
        }
    }
    // Only the total counts, so groups of uneven length pass too.
    if (samples.size() != 2 * Instruments::WAVE_SIZE) {
        throw SoundFault(line.number, "a wave has 32 samples");
    }
    for (std::size_t i = 0; i < samples.size(); i += 2) {
        // Two samples share a byte, the earlier one in the high half: C and D give 0xCD.
        out.waves[static_cast<std::size_t>(wave * Instruments::WAVE_SIZE) + i / 2] =
            static_cast<std::uint8_t>(samples[i] << 4 | samples[i + 1]);
    }
}

// Three bytes a step, then an end mark: "2 14-1 $66 3 9-2 $77" becomes 00 E1 66 01 92 77 FF.
Bytes read_drum(const SoundLine& line) {
    Bytes steps;
    const auto& words = line.words;
    // The first number ends the drum's name.
    const auto first = std::find_if(words.begin() + 1, words.end(), [](const SoundWord& word) {
        return word.text[0] >= '0' && word.text[0] <= '9';
    });
    for (auto word = first; word != words.end(); word += 3) {
        // Keeps word[1], word[2] and the stride of three within the line.
        if (words.end() - word < 3) {
            throw SoundFault(line.number, "a step is frames, loudness and colour: 3 12-1 $57");
        }
        // Stored less 2, frames run from 0 to 15, so no step can begin with the 0xFF that ends the
        // drum.
        steps.push_back(static_cast<std::uint8_t>(number_in(word[0], word[0].text, 2, 17) - 2));
        steps.push_back(static_cast<std::uint8_t>(envelope_of(word[1], word[1].text)));
        steps.push_back(static_cast<std::uint8_t>(colour_of(word[2])));
    }
    steps.push_back(0xFF);
    return steps;
}

void append_word(Bytes& bytes, std::size_t word) {
    bytes.push_back(static_cast<std::uint8_t>(word));
    bytes.push_back(static_cast<std::uint8_t>(word >> 8));
}

/// Kits first, then their tables, then the drums. Kits that nobody wrote are the first one.
Bytes lay_out(const std::vector<std::vector<Bytes>>& kits) {
    constexpr std::size_t TABLE = 2 * (Instruments::DRUM_COUNT + 1);
    const std::size_t tables = Instruments::DRUMKITS_ADDRESS + 2 * Instruments::KIT_COUNT;
    Bytes block;
    for (std::size_t kit = 0; kit < Instruments::KIT_COUNT; ++kit) {
        append_word(block, tables + (kit < kits.size() ? kit : 0) * TABLE);
    }
    // With two kits the drums begin at 0x4E5E + 2 * 26 = 0x4E92.
    std::size_t next = tables + kits.size() * TABLE;
    Bytes drums;
    for (const std::vector<Bytes>& kit : kits) {
        append_word(block, next); // no drum has number 0
        for (std::size_t drum = 0; drum < Instruments::DRUM_COUNT; ++drum) {
            // Numbers beyond the kit's last drum get the address where the next kit's drums begin,
            // or the end of all drums.
            append_word(block, next);
            if (drum < kit.size()) {
                next += kit[drum].size();
                drums.insert(drums.end(), kit[drum].begin(), kit[drum].end());
            }
        }
    }
    block.insert(block.end(), drums.begin(), drums.end());
    return block;
}

} // namespace

Instruments Instruments::compose(std::string_view text) {
    Instruments out;
    out.waves.resize(WAVE_COUNT * WAVE_SIZE);
    std::vector<std::vector<Bytes>> kits;
    try {
        for (const SoundLine& line : sound_lines(text)) {
            const std::string& word = line.words[0].text;
            if (word == "wave" && line.words.size() >= 2 + GROUPS) {
                read_wave(out, line);
            } else if (word == "kit" && kits.size() < KIT_COUNT) {
                kits.emplace_back();
                out.drums.emplace_back();
            } else if (word.size() == 1 && !kits.empty() && kits.back().size() < DRUM_COUNT) {
                kits.back().push_back(read_drum(line));
                // Taken after the push, so numbers count from 1.
                out.drums.back()[word[0]] = static_cast<int>(kits.back().size());
            } else {
                throw SoundFault(line.number, "\"" + word + "\" is no wave, kit or drum");
            }
        }
        out.drumkits = lay_out(kits);
        // One byte must stay free for LAST_BYTE, hence >= and not >.
        if (kits.empty() || out.drumkits.size() >= DRUMKITS_SIZE) {
            throw SoundFault(0, "the drums must fill at least one kit and at most 371 bytes");
        }
        out.drumkits.resize(DRUMKITS_SIZE, 0xFF);
        out.drumkits.back() = LAST_BYTE;
    } catch (const SoundFault& fault) {
        // Replaces the Result part only; waves and letters read before the fault stay in out.
        static_cast<Result&>(out) = fault.result();
    }
    return out;
}

} // namespace tavrel
