#pragma once

#include <memory>

#include "game/render/page/stats_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

class Gen2Rules;
struct Gen2SaveMon;

/// A creature as its stats pages tell of it.
StatsPageMon stats_of(const GameData& data, const Gen2Rules& rules, const Gen2SaveMon& mon);

/// The stats pages of the party. Up and down show its other members.
class StatsView : public MenuPart {
public:
    /// `member` follows the player's choice.
    StatsView(MenuScreen& menu, int& member);

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void show(int member);

    int& member_;
    int page_ = 1;
    StatsPageMon mon_;
    std::unique_ptr<Gen2StatsScreenPage> pages_; ///< null without its tiles
};

} // namespace tavrel
