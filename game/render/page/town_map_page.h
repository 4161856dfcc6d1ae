#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// Cards of the gear that the player owns beside the clock.
struct GearCards {
    bool map = false, phone = false, radio = false;
};

/// The map of a region with its frame and header, and the cards of the player's gear.
///
///     CellMap map = page.map(Kind::FLY, region, header);
///     const Picture picture = page.picture(map, female, Kind::FLY);
///
/// Headers come in the cartridge's codes. Cursors, icons and whatever else moves are laid over the
/// picture by the screens.
class Gen2TownMapPage {
public:
    enum class Kind { TOWN_MAP, GEAR_CARD, NEST, FLY };

    using Cards = GearCards;

    /// Null without a font or without the map's tiles.
    static std::unique_ptr<Gen2TownMapPage> from_data(const GameData& data, int frame_style);

    CellMap map(Kind kind, ByteView region, ByteView header, Cards owned = {}) const;

    struct Gen1Options {
        bool row_cleared = false; ///< the header has the first row for itself
        int arrow_hidden = -1;    ///< when flying: 0 up, 1 down
        bool area_unknown = false;
    };
    CellMap gen1_map(Kind kind, ByteView region, ByteView header, Gen1Options options) const;

    // Cards of the gear; their tiles may be missing.

    bool has_cards() const;
    CellMap clock(Cards owned, int weekday, int hour, int minute, std::string_view prompt) const;
    CellMap radio(Cards owned, std::string_view station,
                  std::span<const std::string> programme) const;

    struct PhoneRow {
        std::string name;
        std::string trainer_class; ///< a trainer's, in the line below
    };
    struct Phone {
        std::vector<PhoneRow> rows; ///< of which four are shown
        int cursor = -1;
        bool has_service = true;
        std::string text;
    };
    static constexpr int PHONE_ROWS = 4;
    CellMap phone(Cards owned, const Phone& phone) const;

    // Laid over the phone card.

    void add_submenu(CellMap& map, std::span<const std::string> options, int cursor) const;
    void add_yes_no(CellMap& map, int cursor) const;

    Picture picture(const CellMap& map, bool female = false, Kind kind = Kind::TOWN_MAP) const;

    /// The same in shades.
    PixelBuffer compose(const CellMap& map, Kind kind = Kind::TOWN_MAP) const;

    /// What lies around the gear's cards: the colour of their ground.
    Picture ground(Size size, bool female) const;

private:
    enum Card { RADIO, PHONE, CLOCK, CARDS };

    Gen2TownMapPage(const GameData& data, std::shared_ptr<const Gen2Font> font, int frame_style);

    // Whether all tiles are there that the map cannot do without.
    bool load_gen1();
    bool load_gen2();

    TileStrip sheet(std::string_view name) const;
    CellMap card(Card card, Cards owned, std::string_view text) const;
    void put(CellMap& map, Point cell, std::string_view text) const {
        map.put(cell, font_->encode(text));
    }

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    CodeTiles tiles_, fly_tiles_;
    std::array<Bytes, CARDS> cards_;
};

} // namespace tavrel
