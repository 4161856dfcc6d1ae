/*
 * Looks for the words in the cartridge's texts first and falls back to `ours` if that text is
 * empty.
 */
#include "game/world/menus/wording.h"

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

std::string Wording::in(const GameData& data) const {
    const std::string& words = data.texts().text(run, name);
    return words.empty() ? data.words().in(ours) : words;
}

} // namespace tavrel
