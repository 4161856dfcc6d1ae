#pragma once

#include <string>
#include <string_view>

#include "cartridge_kit/sound/instruments.h"
#include "cartridge_kit/sound/sound_program.h"
#include "game/core/result.h"

namespace tavrel {

/// A sound made from text. After a failure the message tells the line.
struct ComposedSound : Result {
    std::string title;
    SoundProgram program;

    /// Pitches of an effect's square voices, as the chip counts them: from 0 to 2047.
    int lowest = 2047, highest = 0;
};

enum class SongUse {
    MUSIC,
    FANFARE, ///< played as an effect: the music waits until it has ended
};

/// Music, written like this:
///
///     title  Lamps by the Water
///     tempo  96                       quarter notes a minute
///     bar    3/4                      4/4 unless said
///
///     verse = c4 d8 e8 f4 | g2.       a phrase, to be played by {verse}; more of it may follow
///       | a4 g4 f4 | c2.              on indented lines
///
///     [square1]  duty=50 v12-5 o4     voices: square1, square2, wave, drums
///     @ {verse} ( c8 d8 e8 )2 |       the song goes on from @ for ever; without one it ends
///
/// Notes: c d e f g a b, then # or - for sharp or flat, then a length: 4 is a quarter, 4. a dotted
/// one, 2^8 a half tied to an eighth, 12 a triplet's eighth. Without a length the last one holds,
/// which l8 sets too. r rests. o4 chooses the octave (a is 440 Hz in o4), > and < go one up and
/// down. c4/g5 slides to a g of octave 5, on square1 only.
///
/// v12 is the loudness from 0 to 15; v12-3 falls, sooner for a small number, v2+3 rises. The wave
/// voice knows v100, v50 and v25. Settings: duty=12 (25, 50, 75), wave=3, pan=left (right, both),
/// vibrato=12,4,3 (after so many frames, so wide, so slow) or vibrato=off, kit=1 for drums, whose
/// letters stand in the instruments' text.
///
/// A | checks that the bar is full; the first may be short, and @ begins a new one. All voices must
/// be equally long, or repeat evenly within the longest.
ComposedSound compose_song(std::string_view text, const Instruments& instruments,
                           SongUse use = SongUse::MUSIC);

} // namespace tavrel
