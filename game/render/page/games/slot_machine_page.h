#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

class GameData;

/// The slot machine at a moment. Objects lie at the handheld's object places: 8 pixels to the right
/// of the picture and 16 below it.
struct SlotMachineView {
    /// Four symbols from the bottom up.
    struct Reel {
        int x = 0;
        std::array<int, 4> symbols{}, y{};
        bool operator==(const Reel&) const = default;
    };
    /// Who helps the third reel, at a moment of his movement.
    struct Figure {
        Point at;
        int frames = 0;        ///< for which he has moved so
        bool has_laid = false; ///< the egg layer has thrown an egg
        bool operator==(const Figure&) const = default;
    };

    int bet = 0, coins = 0, payout = 0;
    std::array<Reel, 3> reels{};
    std::optional<Figure> roller, layer;
    std::optional<Point> egg;
    int shake = 0; ///< pixels by which everything but the objects is moved up
    bool objects_inverted = false;

    std::string text;
    std::optional<int> won; ///< the symbol that the text tells of
    bool win_box = false;
    bool arrow = false;
    int bet_row = -1, yes_no = -1; ///< of the menu's cursor, if one is open

    bool operator==(const SlotMachineView&) const = default;
};

/// Draws the second generation's slot machine.
class Gen2SlotMachinePage {
public:
    /// Null for an edition without one.
    static std::shared_ptr<const Gen2SlotMachinePage> from_data(const GameData& data,
                                                                int frame_style);

    Picture picture(const SlotMachineView& view) const;

    /// Its case's, which goes on around the picture however that shakes.
    Color ground() const { return ground_; }

private:
    explicit Gen2SlotMachinePage(std::shared_ptr<const Gen2MenuPage> menus)
        : menus_(std::move(menus)) {}

    CellMap cells(const SlotMachineView& view) const;
    void draw_boxes(const SlotMachineView& view, PixelBuffer& page) const;
    void draw_objects(const SlotMachineView& view, const PixelBuffer& page, Picture& into) const;

    std::shared_ptr<const Gen2MenuPage> menus_;
    Bytes tilemap_;
    CodeTiles background_;
    TileStrip symbols_, helpers_; ///< for objects
    std::vector<Palette> palettes_;
    Color ground_;
};

} // namespace tavrel
