#pragma once

#include "game/world/cutscenes/evolution_screen.h"

namespace tavrel {

/// The whole screen wears the creature's colours, and black ones while it evolves.
class Gen1EvolutionScreen : public EvolutionScreen {
public:
    Gen1EvolutionScreen(const Services& services, const GameData& data,
                        std::vector<EvolutionPlan> plans);

private:
    std::string evolving_text() const override;
    void appear() override;
    void darken() override;
    void change_places(int since) override;
    void settle() override;
    void calm_down() override;
    std::string stopped_text() const override;

    void load();
    void stand();
    void cry_anew();
    void congratulate();
    void play_jingle();

    void wear_colors_of(int species); ///< on the white of the silhouettes, so that none flashes

    /// A text of the cartridge about this creature.
    std::string text(std::string_view name, std::string_view creature) const;
};

} // namespace tavrel
