#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/world_menu.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/films/setup_pages.h"
#include "game/render/text/text_box.h"
#include "game/world/beginnings/intro_steps.h"

namespace tavrel {

/// Asks for a boy or a girl.
class GenderScreen : public HandheldScreen {
public:
    /// Null where the cartridge does not ask.
    static std::unique_ptr<GenderScreen> open(const Services& services, const GameData& data);

    const Gen2WorldMenu& menu() const { return menu_; }
    void set_order(int order); ///< of its palette, while its owner fades

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "gender"; }

    Signal<bool> closed; ///< whether it is a girl

private:
    GenderScreen(const Services& services, const std::string& question,
                 std::unique_ptr<Gen2GenderPage> page);

    std::string question_;
    std::unique_ptr<Gen2GenderPage> page_;
    Gen2WorldMenu menu_;
    int order_;
    SharedPicture picture_; ///< null: to be drawn
};

/// Somebody who is hardly awake has the player set the clock.
class ClockSetScreen : public HandheldScreen {
public:
    /// Null without a usable font.
    static std::unique_ptr<ClockSetScreen> open(const Services& services, const GameData& data);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "clock"; }

    Signal<int, int> finished; ///< hour and minute

private:
    enum class Phase { WOKE_UP, HOUR, HOUR_CONFIRM, MINUTE, MINUTE_CONFIRM, RESPONSE, DONE };

    ClockSetScreen(const Services& services, const GameData& data,
                   std::unique_ptr<Gen2ClockPage> page);

    bool sets_hour() const { return phase_ == Phase::HOUR || phase_ == Phase::HOUR_CONFIRM; }
    bool confirms() const {
        return phase_ == Phase::HOUR_CONFIRM || phase_ == Phase::MINUTE_CONFIRM;
    }
    void dial(Phase phase);
    void confirm();
    void answer(bool yes);
    std::string hour_text() const;
    std::string value() const; ///< on the dial
    std::string remark() const;
    Gen2ClockPage::View view() const;

    std::unique_ptr<Gen2ClockPage> page_;
    std::unique_ptr<SoundPort> sound_;
    Gen2TextBox box_;
    IntroSteps steps_;
    Phase phase_ = Phase::WOKE_UP;
    int hour_ = 10, minute_ = 0;
    YesNo confirm_;

    // As they were drawn last.
    Gen2ClockPage::View shown_;
    Palette colors_;
    std::vector<Layer> layers_;
};

} // namespace tavrel
