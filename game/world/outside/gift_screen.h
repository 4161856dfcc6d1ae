#pragma once

#include <memory>
#include <optional>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/services/gift_page.h"
#include "game/render/text/text_box.h"
#include "game/world/outside/gift_exchange.h"

namespace tavrel {

class Gen2SaveStore;
struct Services;

/// A gift from the player of another save of the same cartridge, outside of play. What comes lies
/// in the save when the screen closes; its owner writes it.
class Gen2MysteryGiftScreen : public HandheldScreen {
public:
    /// Null where the edition has no such gifts. The save must live longer.
    static std::unique_ptr<Gen2MysteryGiftScreen> open(const Services& services,
                                                       const GameData& data, Gen2SaveStore& store,
                                                       Gen2SaveData& save);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    bool claim_soft_reset() override { return true; } // no game runs
    std::string_view name() const override { return "gift"; }

    Signal<> closed;

private:
    Gen2MysteryGiftScreen(const Services& services, const GameData& data, Gen2SaveData& save,
                          std::unique_ptr<Gen2GiftPage> page);

    void tell(const GiftExchange::Outcome& outcome);
    void tell_of_nobody();

    const Services& services_;
    const GameData& data_;
    Gen2SaveData& save_;
    std::unique_ptr<Gen2GiftPage> page_;
    std::optional<GiftExchange::Parcel> parcel_; ///< none: nobody is there
    int frames_left_ = 0;                        ///< until the exchange
    bool told_ = false, prompts_again_ = false;
    Gen2TextBox box_;
    SharedPicture prompt_, message_; ///< null: to be drawn
};

} // namespace tavrel
