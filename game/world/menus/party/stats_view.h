#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/core/sound/sound_port.h"
#include "game/render/page/creatures/stats_page.h"
#include "game/render/picture/pic_animation.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

class Gen2Rules;
struct Gen2SaveMon;

/// A creature as its stats pages tell of it.
StatsPageMon stats_of(const GameData& data, const Gen2Rules& rules, const Gen2SaveMon& mon);

/// The stats pages of a party or a box, whose creatures greet the player. Up and down show the
/// others. The music is low meanwhile.
class StatsView : public MenuPart {
public:
    /// What a held direction does.
    enum class Held { PRESSES_ONCE, GOES_ON };

    /// `mons` must not change meanwhile; `member` follows the player's choice.
    StatsView(MenuScreen& menu, const std::vector<Gen2SaveMon>& mons, int& member,
              Held held = Held::PRESSES_ONCE);
    ~StatsView() override;

    bool press(Button button) override;
    void advance_frame() override;
    bool repeats(Button /*direction*/) const override { return held_ == Held::GOES_ON; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void show(int member);
    void move(const Gen2SaveMon& mon);
    void move_egg(int cycles);
    void cry();
    void turn_to(int page);

    SoundPort& sound_; ///< may be needed when the menu is gone already
    const std::vector<Gen2SaveMon>& mons_;
    int& member_;
    const Held held_;
    int page_ = 1, own_pages_, last_page_;
    const bool only_goes_on_;            ///< with A and B; otherwise to all sides
    std::vector<StatsPlacement> of_mod_; ///< on one of its pages
    StatsPageMon mon_;
    std::optional<SoundWatch> greeting_; ///< no button counts while it is heard
    Gen2PicAnimation animation_;
    PixelBuffer strip_;                          ///< the tiles that the animation takes
    std::unique_ptr<Gen2StatsScreenPage> pages_; ///< null without its tiles
};

} // namespace tavrel
