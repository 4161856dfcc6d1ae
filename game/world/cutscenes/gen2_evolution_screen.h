#pragma once

#include "game/render/picture/pic_animation.h"
#include "game/world/cutscenes/evolution_screen.h"

namespace tavrel {

/// Sparkles, and the new species moves before it is congratulated.
class Gen2EvolutionScreen : public EvolutionScreen {
public:
    Gen2EvolutionScreen(const Services& services, const GameData& data,
                        std::vector<EvolutionPlan> plans);

private:
    std::string evolving_text() const override;
    void appear() override;
    void change_places(int since) override;
    void settle() override;
    void calm_down() override;
    std::string stopped_text() const override;

    void sparkle();
    void come_alive();
    void animate();
    void congratulate();

    Gen2PicAnimation animation_;
    PixelBuffer strip_; ///< that the animation takes its tiles from
};

} // namespace tavrel
