#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/data/records/gen2_save_mon.h"
#include "game/render/world/battle_transition.h"
#include "game/world/menus/talks/link_trade.h"

namespace tavrel {

enum class BattleOutcome;

/// Pages of the cable club that only show something. Each ends with the screen unless it says what
/// follows.
class LinkScene : public MenuPart {
public:
    LinkScene(MenuScreen& menu, std::unique_ptr<Gen2LinkPage> page)
        : MenuPart(menu), page_(std::move(page)) {}

    void trade(LinkTrade::ShowTrade show); ///< see LinkTrade
    void announce_battle();                ///< who fights whom

    /// How it ended, and in the second generation the record of such battles.
    void announce_result(const std::vector<Gen2SaveMon>& enemies, BattleOutcome outcome);

    void show_record(); ///< until A or B is pressed

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    /// Waits for the partner. In the second generation the screen ends if nobody is there.
    void connect(std::function<void()> connected);
    void show(const PixelBuffer& page);
    void show_versus(const std::vector<Gen2SaveMon>& enemies, std::string_view result = {});

    std::unique_ptr<Gen2LinkPage> page_;
    SharedPicture picture_;
    std::optional<Gen2BattleTransition> transition_;
};

} // namespace tavrel
