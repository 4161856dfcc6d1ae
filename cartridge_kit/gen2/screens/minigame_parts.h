#pragma once

#include "cartridge_kit/gen2/screens/screen_art.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"

namespace tavrel {

// The parts of write_minigames() that fill files of their own.
void write_slot_machine(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts);
void write_card_table(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts);

} // namespace tavrel
