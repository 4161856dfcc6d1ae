/*
 * Composes a song in two passes. The first sorts the lines into settings, phrases and a list of
 * words for each voice; the second has a VoiceWriter turn each voice into a channel program.
 * Settings and phrases are therefore complete before a voice is written. The lengths the writers
 * report are then compared, and the finished size is checked against the limit. A SoundFault from
 * either pass ends up in the result.
 */
#include "cartridge_kit/sound/song.h"

#include <algorithm>
#include <cmath>

#include "cartridge_kit/sound/sound_text.h"
#include "cartridge_kit/sound/voice_writer.h"
#include "game/core/handheld.h"
#include "game/core/text.h"

namespace tavrel {
namespace {

// The place in this list is the channel number, 0 to 3.
constexpr std::string_view VOICES[] = {"[square1]", "[square2]", "[wave]", "[drums]"};

constexpr int LARGEST_SOUND = 0x4000;

// The line is that of the voice's heading, kept for the message when its length does not fit.
struct Voice {
    int channel = 0;
    int line = 0;
    std::vector<SoundWord> words;
};

struct Song {
    std::string title;
    VoiceSettings settings;
    std::vector<Voice> voices;
};

/// The driver counts 256ths of a frame for each twelfth of a sixteenth note.
int driver_tempo(int quarters_a_minute) {
    // A faster song gets a smaller number: twice the quarters halve it. The caller's range of 30
    // to 300 keeps the divisor above zero.
    constexpr double FRAMES_A_MINUTE = 60 * FRAMES_PER_SECOND;
    return static_cast<int>(
        std::lround(FRAMES_A_MINUTE * 256 / (quarters_a_minute * VoiceSettings::QUARTER)));
}

void read_bar(Song& song, const SoundWord& word) {
    const std::size_t slash = word.text.find('/');
    if (slash == std::string::npos) {
        throw SoundFault(word.line, "a bar is written like 3/4");
    }
    const int count = number_in(word, std::string_view(word.text).substr(0, slash), 1, 16);
    const int part = number_in(word, std::string_view(word.text).substr(slash + 1), 1, 16);
    // Multiplied first, so that the whole-number division rounds only once, at the end.
    song.settings.bar = count * VoiceSettings::WHOLE / part;
}

Song read_song(std::string_view text) {
    Song song;
    std::vector<SoundWord>* open = nullptr; // what an indented line goes on with
    const auto add = [&open](const SoundLine& line, std::size_t from) {
        open->insert(open->end(), line.words.begin() + static_cast<std::ptrdiff_t>(from),
                     line.words.end());
    };
    for (const SoundLine& line : sound_lines(text)) {
        const SoundWord& first = line.words[0];
        const auto voice = std::find(std::begin(VOICES), std::end(VOICES), first.text);
        if (voice != std::end(VOICES)) {
            song.voices.push_back({static_cast<int>(voice - VOICES), line.number, {}});
            // Taken anew for each voice, because push_back may move the voices and leave an older
            // pointer dangling.
            open = &song.voices.back().words;
            add(line, 1);
        } else if (!song.voices.empty() || (line.indented && open != nullptr)) {
            // Once a voice has begun, each line without a voice heading belongs to it, so title,
            // tempo, bar and phrases must stand before the first voice.
            add(line, 0);
        } else if (line.words.size() < 2) {
            // From here on words[1] may be read without a check.
            throw SoundFault(line.number, "\"" + first.text + "\" says nothing");
        } else if (first.text == "title") {
            for (std::size_t i = 1; i < line.words.size(); ++i) {
                song.title += (i > 1 ? " " : "") + line.words[i].text;
            }
        } else if (first.text == "tempo") {
            song.settings.tempo =
                driver_tempo(number_in(line.words[1], line.words[1].text, 30, 300));
        } else if (first.text == "bar") {
            read_bar(song, line.words[1]);
        } else if (line.words[1].text == "=") {
            // The words title, tempo and bar are tested earlier, so no phrase can bear one of
            // these names.
            open = &song.settings.phrases[first.text];
            add(line, 2);
        } else {
            throw SoundFault(line.number, "\"" + first.text + "\" is unknown here");
        }
    }
    return song;
}

/// Voices drift apart unless each fits evenly into the longest. An echo may come in late.
void check_lengths(const std::vector<VoiceLength>& lengths, const std::vector<Voice>& voices,
                   int bar) {
    // There must be at least one length, which compose_song ensures by refusing a song without
    // voices.
    const VoiceLength longest = *std::max_element(
        lengths.begin(), lengths.end(), [](const VoiceLength& a, const VoiceLength& b) {
            // The loop counts before the intro, so a voice that repeats outranks one that ends,
            // however long that one is.
            return std::pair(a.loop, a.intro) < std::pair(b.loop, b.intro);
        });
    for (std::size_t i = 0; i < lengths.size(); ++i) {
        const auto [intro, loop] = lengths[i];
        // If the longest loop is 8 bars, loops of 4 or 2 pass and 3 fails. A voice that ends
        // cannot go with one that repeats, and testing loop > 0 first avoids a division by zero.
        const bool even = longest.loop == 0 ? loop == 0 : loop > 0 && longest.loop % loop == 0;
        if (!even || std::abs(intro - longest.intro) >= bar) {
            const double quarter = VoiceSettings::QUARTER;
            throw SoundFault(voices[i].line,
                             format_text("this voice lasts %g + %g quarters, the longest %g + %g",
                                         intro / quarter, loop / quarter, longest.intro / quarter,
                                         longest.loop / quarter));
        }
    }
}

} // namespace

ComposedSound compose_song(std::string_view text, const Instruments& instruments, SongUse use) {
    ComposedSound sound;
    try {
        Song song = read_song(text);
        if (song.voices.empty()) {
            throw SoundFault(0, "a song needs a voice");
        }
        sound.title = song.title;
        // Must be set before the writers are made, as they are given these settings.
        song.settings.fanfare = use == SongUse::FANFARE;
        // The driver runs its channels in this order, and the first tells all of them the tempo.
        std::sort(song.voices.begin(), song.voices.end(),
                  [](const Voice& a, const Voice& b) { return a.channel < b.channel; });
        std::vector<VoiceLength> lengths;
        for (const Voice& voice : song.voices) {
            VoiceWriter writer(voice.channel, song.settings, instruments);
            // The list is empty in the first round only, which marks the leading voice.
            lengths.push_back(writer.write(voice.words, lengths.empty()));
            sound.program.channels.push_back(writer.program());
        }
        // Lengths were gathered in the sorted order, so both lists match by index and a fault
        // names the right line.
        check_lengths(lengths, song.voices, song.settings.bar);
        if (sound.program.size() > LARGEST_SOUND) {
            throw SoundFault(0, "the song is too long for a bank");
        }
    } catch (const SoundFault& fault) {
        // Title and channels finished before the fault stay in sound, so the result has to be
        // looked at first.
        static_cast<Result&>(sound) = fault.result();
    }
    return sound;
}

} // namespace tavrel
