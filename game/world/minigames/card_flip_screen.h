#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/yes_no.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/minigames/card_flip.h"

namespace tavrel {

struct Services;

/// Plays the card game of the game corner until the player has had enough, or no coins left.
class CardFlipScreen : public HandheldScreen {
public:
    /// `objects` colours the frames and the cursor.
    CardFlipScreen(const Services& services, const GameData& data,
                   std::shared_ptr<const Gen2CardFlipPage> page, Palette objects, int coins,
                   Random& random);

    Signal<int> closed; ///< with the coins that he has now

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "card flip"; }

    const Gen2CardFlip& game() const { return game_; }
    const std::string& text() const { return text_; }

private:
    void answer_question(Button button);
    void tell_events();

    const Services& services_;
    const GameData& data_;
    const std::shared_ptr<const Gen2CardFlipPage> page_;
    const Palette objects_;
    Gen2CardFlip game_;
    YesNo choice_;
    std::string text_;
    SoundWatch watch_;
    int frame_ = 0; ///< counts while the game goes on; the arrow blinks by it
    KeptPicture<CardFlipView> picture_;
};

} // namespace tavrel
