#pragma once

#include "game/data/screens/cinema_data.h"
#include "game/data/text/lettering.h"
#include "game/world/endings/credits.h"

namespace tavrel {

/// The second generation's: names on a map of cells that comes into sight by thirds, below a
/// creature that moves. Everything happens in a round of 13 frames.
class Gen2Credits : public Credits {
public:
    Gen2Credits(const GameData& data, bool skippable);

    Cue advance_frame(std::span<const Button> held) override;
    bool may_finish(std::span<const Button> held) const override;
    bool finished() const { return finished_; }

private:
    void show_third();
    void next_banner();
    Cue read();
    void write(int string, int line);

    const CinemaData& cinema_;
    const Lettering lettering_;
    const bool quenloe_, skippable_;
    CreditsScript script_;
    CellMap next_{CellMap::BLANK}; ///< what comes into sight
    int frame_ = 0;                ///< of the round
    int rounds_ = 0;               ///< to wait
    int third_ = 0;
    bool showing_ = false, finished_ = false;
    int banner_frame_ = CreditsView::NO_BANNER;
};

} // namespace tavrel
