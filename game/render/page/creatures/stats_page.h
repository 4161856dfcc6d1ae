#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/handheld.h"
#include "game/core/picture.h"
#include "game/data/records/stat_values.h"
#include "game/render/battle/battle_hud.h"

namespace tavrel {

class GameData;

/// What the stats pages tell of one creature.
struct StatsPageMon {
    bool egg = false;
    int species = 0;      ///< of an egg the one inside; 0: no picture
    int glyvane_form = 0; ///< letter form from 1; 0 for all other species
    bool shiny = false;

    int dex_number = 0;
    std::string species_name, nickname;
    int level = 0;
    std::string gender; ///< "♂", "♀" or nothing

    int hp = 0, max_hp = 0;
    std::string status = "OK"; ///< or "PSN", "FNT" and so on
    int vellrus = 0;           ///< days left in the low four bits, the strain above them
    std::vector<std::string> types;
    int exp = 0, exp_to_next = 0, next_level = 0;
    int exp_pixels = 0; ///< lit, of 64

    struct Move {
        std::string name;
        int pp = 0, max_pp = 0;
    };
    std::string item_name = "---";
    std::vector<Move> moves;

    int ot_id = 0;
    std::string ot_name;
    int caught_data = 0; ///< the byte that a save keeps: gender of who caught it, and the place
    StatValues stats;

    int egg_steps = 0; ///< cycles until it hatches
};

/// What a mod's page puts below the creature: a text in a cell, or a line down a column.
struct StatsPlacement {
    std::string text;
    Point cell;
    std::optional<int> divider;
};

/// A creature's stats pages: three in the second generation, two in the first, then those of mods.
/// All pictures of 160 x 144 pixels. Each generation has a class of its own.
class Gen2StatsScreenPage {
public:
    static constexpr int OWN_PAGES = 3;
    static int own_pages(const GameData& data);

    /// Null if the font or a tile sheet is missing.
    static std::unique_ptr<Gen2StatsScreenPage> from_data(const GameData& data);
    virtual ~Gen2StatsScreenPage() = default;

    struct View {
        const StatsPageMon& mon;
        int page = 1;
        int pages = OWN_PAGES;
        std::span<const StatsPlacement> placements = {}; ///< of a mod's page
        const PixelBuffer* animation = nullptr; ///< the creature's box while it moves, 56 x 56
    };
    virtual Picture picture(const View& view) const = 0;

    /// The same in shades.
    PixelBuffer draw(const View& view) const;

    // Parts that other pages show too, drawn with this page's letters and tiles.

    void draw_level(PixelBuffer& into, Point cell, int level) const;

    /// Four names, and for each move its points in the cell that `points` gives for the first.
    void draw_move_list(PixelBuffer& into, std::span<const StatsPageMon::Move> moves, Point names,
                        Point points) const;

    /// What an egg's page says.
    static std::string_view egg_message(int steps);

protected:
    static constexpr Size SCREEN{20, 18}; ///< cells
    static constexpr int BODY = 8;        ///< the first row below the creature

    /// Where a generation has what both show.
    struct Looks {
        Point creature;   ///< the corner of its box
        int divider;      ///< tile of a line down the page
        int points_label; ///< tile of which two stand before a move's points
    };
    Gen2StatsScreenPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud,
                        Gen2BattleTiles tiles, const Looks& looks)
        : data_(data), hud_(std::move(hud)), tiles_(std::move(tiles)), looks_(looks) {}

    /// All but the creature.
    virtual void draw_words(PixelBuffer& page, const View& view) const = 0;

    /// Names with their values below, `spacing` cells to the right.
    void draw_stats(PixelBuffer& into, Point cell, const StatValues& stats, int spacing) const;
    void draw_placements(PixelBuffer& page, std::span<const StatsPlacement> placements) const;
    Palette creature_palette(const StatsPageMon& mon) const;

    void text(PixelBuffer& into, Point cell, std::string_view text) const;
    void code(PixelBuffer& into, Point cell, int code) const;
    void tile(PixelBuffer& into, Point cell, int tile) const;

    const GameData& data_;
    std::shared_ptr<const Gen2BattleHud> hud_;
    Gen2BattleTiles tiles_;

private:
    void draw_creature(PixelBuffer& page, const View& view) const;

    const Looks& looks_;
};

} // namespace tavrel
