#pragma once

#include <string_view>

#include "cartridge_kit/script/text_encoder.h"

namespace tavrel {

/// A text in the letters of the third generation, with its end. It may hold line breaks, names that
/// the game fills in, such as "<PLAYER>", and the marks "<SCROLL>" and "<PAGE>", which wait for a
/// button.
EncodedText encode_wide_text(std::string_view text);

} // namespace tavrel
