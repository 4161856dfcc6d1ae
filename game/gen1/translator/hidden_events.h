#pragma once

#include <optional>
#include <string>

#include "game/gen1/translator/translator.h"

namespace tavrel::Gen1Translator {

/// What the statues of a gym say.
struct GymNames {
    std::string city, leader;
};

/// The names that a map's script loads; nothing for a map that is no gym.
std::optional<GymNames> gym_names(const ScriptTranslator& translator, int bank, int map_script);

/// What a map hides at a cell.
struct HiddenEvent {
    int y = 0, x = 0;
    NodeList script;
    int item = 0, item_flag = 0; ///< of an item that lies there
    Record to_record() const;
};

/// The row is one of the map's list, `index` its place in that list.
///
/// A few routines that many maps share are not translated: their nodes are made from the tables
/// that they read.
HiddenEvent hidden_event(ScriptTranslator& translator, int row, int index, int map,
                         const std::optional<GymNames>& gym);

} // namespace tavrel::Gen1Translator
