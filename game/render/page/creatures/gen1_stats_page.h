#pragma once

#include "game/render/page/creatures/stats_page.h"

namespace tavrel {

/// The first generation's stats: how a creature feels and who owns it, then what it knows.
class Gen1StatsPage : public Gen2StatsScreenPage {
public:
    static constexpr int OWN_PAGES = 2;

    Gen1StatsPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud,
                  Gen2BattleTiles tiles);

    Picture picture(const View& view) const override;

private:
    static constexpr Looks LOOKS = {
        .creature = {1, 0},
        .divider = Gen2BattleTiles::GEN1_LINE_VERTICAL,
        .points_label = 114,
    };

    void draw_words(PixelBuffer& page, const View& view) const override;
    void draw_condition(PixelBuffer& page, const StatsPageMon& mon) const;
    void draw_moves(PixelBuffer& page, const StatsPageMon& mon) const;
};

} // namespace tavrel
