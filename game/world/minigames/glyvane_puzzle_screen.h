#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/minigames/glyvane_puzzle.h"

namespace tavrel {

struct Services;

/// Plays the ruins' puzzle. Buttons count at once, not only with the next frame.
class GlyvanePuzzleScreen : public HandheldScreen {
public:
    GlyvanePuzzleScreen(const Services& services, const GameData& data,
                        std::shared_ptr<const Gen2GlyvanePuzzlePage> page, Random& random);

    Signal<bool> closed; ///< whether the picture was completed

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "ruins puzzle"; }

    const Gen2GlyvanePuzzle& board() const { return board_; }

private:
    void step(Button pressed);
    bool play_next_sound(); ///< false if none is left

    const Services& services_;
    const GameData& data_;
    const std::shared_ptr<const Gen2GlyvanePuzzlePage> page_;
    const Color ground_;
    Gen2GlyvanePuzzle board_;
    KeptPicture<GlyvanePuzzleView> picture_;

    int frame_ = 0;
    std::vector<Button> held_;
    bool stepped_by_press_ = false; ///< since the last frame
    std::deque<int> sounds_;        ///< still to come
    bool waits_ = false;            ///< for the one that plays
    SoundWatch watch_;
};

} // namespace tavrel
