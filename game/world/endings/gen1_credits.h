#pragma once

#include "game/data/screens/cinema_data.h"
#include "game/data/text/lettering.h"
#include "game/world/endings/credits.h"

namespace tavrel {

/// The first generation's: between two black bands names fade in, and after some of them the shape
/// of a creature comes by.
class Gen1Credits : public Credits {
public:
    Gen1Credits(const GameData& data);

    Cue advance_frame(std::span<const Button> held) override;
    bool may_finish(std::span<const Button> held) const override;
    bool music_outlasts() const override { return true; }
    bool holds_for_sound() const override;

private:
    enum class Phase { OPEN, LEAD, FADE, WAIT, BEFORE_SLIDE, SLIDE, BEFORE_END, DONE };
    void go_to(Phase phase, int frames);
    void open_bands();
    void next_screen();
    void start_wait();
    void start_slide();
    void slide();
    void write_the_end();

    const CinemaData& cinema_;
    const Lettering lettering_;
    const bool ostrin_;
    CreditsScript script_;
    std::vector<int> mons_; ///< in the order in which they come by
    std::size_t next_mon_ = 0;
    Phase phase_ = Phase::OPEN;
    int left_;        ///< frames of the phase
    int command_ = 0; ///< that ended the screen
};

} // namespace tavrel
