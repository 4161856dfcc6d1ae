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

/// What a map hides at a cell: "y", "x" and, if anything happens there, "script". Items that lie
/// there also have "hidden_item" and "hidden_item_flag". The row is one of the map's list, `index`
/// its place in that list.
///
/// A few routines that many maps share are not translated: their nodes are made from the tables
/// that they read.
Record hidden_event(ScriptTranslator& translator, int row, int index, int map,
                    const std::optional<GymNames>& gym);

/// A text that all maps share, by its name; empty when it cannot be read.
std::string shared_text(const RomFile& rom, const Gen1Layout::LayoutProfile& layout, int bank,
                        std::string_view name);

} // namespace tavrel::Gen1Translator
