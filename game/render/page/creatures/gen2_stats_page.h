#pragma once

#include "game/render/page/creatures/stats_page.h"

namespace tavrel {

/// The second generation's stats: how a creature feels, what it owns and knows, where it is from.
class Gen2StatsPage : public Gen2StatsScreenPage {
public:
    Gen2StatsPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud,
                  Gen2BattleTiles tiles);

    Picture picture(const View& view) const override;

private:
    static constexpr Looks LOOKS = {
        .creature = {0, 0},
        .divider = Gen2BattleTiles::STATS_DIVIDER,
        .points_label = 62,
    };

    void draw_words(PixelBuffer& page, const View& view) const override;
    void draw_header(PixelBuffer& page, const View& view) const;
    void draw_condition(PixelBuffer& page, const StatsPageMon& mon) const;
    void draw_belongings(PixelBuffer& page, const StatsPageMon& mon) const;
    void draw_origin(PixelBuffer& page, const StatsPageMon& mon) const;
    void draw_egg(PixelBuffer& page, const StatsPageMon& mon) const;

    Point item_cell_;
};

} // namespace tavrel
