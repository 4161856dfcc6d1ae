#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "game/data/records/gen2_save_mon.h"
#include "game/world/menus/talks/link_trade.h"

namespace tavrel {

enum class BattleOutcome;

/// Pages of the cable club that only show something. Each ends with the screen unless it says what
/// follows. Each generation has its own.
class LinkScene : public MenuPart {
public:
    LinkScene(MenuScreen& menu, std::unique_ptr<Gen2LinkPage> page)
        : MenuPart(menu), page_(std::move(page)) {}

    virtual void trade(LinkTrade::ShowTrade show) = 0; ///< see LinkTrade
    virtual void announce_battle() = 0;                ///< who fights whom

    /// How it ended, and in the second generation the record of such battles.
    virtual void announce_result(const std::vector<Gen2SaveMon>& own,
                                 const std::vector<Gen2SaveMon>& enemies,
                                 BattleOutcome outcome) = 0;

    void show_record(); ///< until A or B is pressed

    bool press(Button button) override;
    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    const Gen2LinkPage& page() const { return *page_; }
    void show(const PixelBuffer& page);

    /// Who fights whom: both parties as they came, or what has become of them.
    void show_versus();
    void show_versus(const std::vector<Gen2SaveMon>& own, const std::vector<Gen2SaveMon>& enemies,
                     std::string_view result = {});

private:
    std::unique_ptr<Gen2LinkPage> page_;
    SharedPicture picture_;
};

LinkScene& open_link_scene(MenuScreen& menu, std::unique_ptr<Gen2LinkPage> page);

} // namespace tavrel
