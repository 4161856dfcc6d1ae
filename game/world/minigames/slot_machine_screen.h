#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/yes_no.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/minigames/gen1_slot_machine.h"
#include "game/world/minigames/gen2_slot_machine.h"

namespace tavrel {

class GameData;
struct Services;

/// Plays a slot machine until the player leaves it or has no coins left. A press while the reels
/// turn counts at once, not only with the next frame. Each generation draws its own machine.
class SlotMachineScreen : public HandheldScreen {
public:
    /// Null where the cartridge has none.
    static std::unique_ptr<SlotMachineScreen> open(const Services& services, const GameData& data,
                                                   int coins, bool lucky, Random& random);

    Signal<int> closed; ///< with the coins that he has now

    /// The music that was heard before plays on.
    virtual bool music_outlasts() const { return false; }

    void advance_frame() override;
    bool handle_button(Button button) override;
    std::string_view name() const override { return "slot machine"; }

    const std::string& text() const { return text_; }
    virtual SlotMachine& machine() = 0;

protected:
    SlotMachineScreen(const Services& services, const GameData& data);

    virtual void play(int sound) = 0;
    virtual void answer_begun() {} ///< to the question whether to play again
    void tell_events();

    const Services& services_;
    const GameData& data_;
    std::string text_;
    bool tells_win_ = false;
    int frame_ = 0;
    int bet_row_ = 0; ///< stays where it was
    YesNo choice_;

private:
    void step();
    void press_on_bets(Button button);

    SoundWatch watch_;
    bool stepped_by_press_ = false; ///< since the last frame
};

class Gen2SlotMachineScreen : public SlotMachineScreen {
public:
    Gen2SlotMachineScreen(const Services& services, const GameData& data,
                          std::shared_ptr<const Gen2SlotMachinePage> page, int coins, bool lucky,
                          Random& random);

    void show(ScreenHost& host) override;
    SlotMachine& machine() override { return machine_; }

private:
    void play(int sound) override;
    void answer_begun() override;

    const std::shared_ptr<const Gen2SlotMachinePage> page_;
    Gen2SlotMachine machine_;
    KeptPicture<SlotMachineView> picture_;
};

class Gen1SlotMachineScreen : public SlotMachineScreen {
public:
    Gen1SlotMachineScreen(const Services& services, const GameData& data,
                          std::unique_ptr<Gen1SlotMachine> rules);
    ~Gen1SlotMachineScreen() override; ///< music goes on, whatever it was paused for

    void advance_frame() override;
    void show(ScreenHost& host) override;
    bool music_outlasts() const override { return true; }
    SlotMachine& machine() override { return *machine_; }

private:
    void play(int sound) override;

    const std::unique_ptr<Gen1SlotMachine> machine_;
    const PixelBuffer regions_; ///< the palette of each cell
    std::vector<Palette> palettes_;
    Color ground_; ///< its case's, which does not flash with the picture
    KeptPicture<PixelBuffer> picture_;
};

} // namespace tavrel
