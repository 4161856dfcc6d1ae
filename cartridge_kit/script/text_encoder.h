#pragma once

#include <string_view>

#include "game/core/bytes.h"
#include "game/core/result.h"

namespace tavrel {

struct EncodedText : Result {
    Bytes bytes;
};

/// Writes a display text as the small program by which a cartridge prints it: the way back from
/// Gen2TextStream::decode().
///
/// Beside letters, line breaks and marks it takes the placeholders that a decoded text holds, such
/// as "<PLAYER>" and "<RAM_D073>", and some words of its own: "<DAY>", "<PAUSE>", "<SFX_ITEM>",
/// "<SFX_LEVEL>", "<SFX_FANFARE>", "<SFX_CAUGHT>", and "<PROMPT>" at the end for a text that waits
/// for a button.
/// Fails with a message for the writer on anything that the font or the generation lacks. Texts of
/// the third generation are no programs: gen3/texts/wide_letters.h tells what they take.
EncodedText encode_text(std::string_view text, int generation = 2);

/// A plain string, as names are stored, with its end code.
EncodedText encode_string(std::string_view text, int generation = 2);

/// How many cells a line fills on the screen. Names count with their greatest length, and what is
/// filled in from memory as one: nobody here knows how long it gets.
int text_width(std::string_view line);

} // namespace tavrel
