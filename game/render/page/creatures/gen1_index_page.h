#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "game/render/battle/battle_tiles.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/creatures/index_view.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The creature index of the first generation.
class Gen1IndexPage {
public:
    /// Null where the cartridge lacks the pieces.
    static std::unique_ptr<Gen1IndexPage> from_data(const GameData& data);

    /// DATA, CRY, AREA and so on: what the edition offers for a species.
    std::span<const std::string_view> choices() const;

    struct Listing {
        std::vector<IndexRow> rows;
        int cursor = -1;
        int seen = 0, caught = 0;
        int choice = -1;                 ///< the cursor stands among the choices
        std::string_view status, cancel; ///< of the printer, in a box over the list
    };
    ScreenFrame listing(const Listing& listing) const;

    /// With more pages to come, the first one shows an arrow.
    ScreenFrame entry(const IndexEntry& entry) const;

private:
    Gen1IndexPage(const GameData& data, std::shared_ptr<const Gen2Font> font, Gen2BattleTiles tiles,
                  Palette colors)
        : data_(data),
          font_(std::move(font)),
          tiles_(std::move(tiles)),
          colors_(std::move(colors)) {}

    void text(CellMap& map, Point cell, std::string_view text) const;
    ScreenFrame screen(const CellMap& map) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    Gen2BattleTiles tiles_;
    Palette colors_;
};

} // namespace tavrel
