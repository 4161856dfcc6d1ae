#pragma once

#include <optional>

#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/world/gear/town_map_screen.h"

namespace tavrel {

/// The second generation's map of one of the two regions. The player walks in place where he is.
/// Nests are shown in both regions; SELECT shows the player among them.
class Gen2TownMap : public TownMapScreen {
public:
    Gen2TownMap(const Services& services, const Overworld& world, Kind kind,
                std::unique_ptr<Gen2TownMapPage> page)
        : TownMapScreen(services, world, kind, std::move(page)), sound_(services.sound) {}

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;

private:
    enum Region { QUESSALY, DURNHOLT };

    void list_places() override;
    void list_flypoints(const FlyRequest& fly) override;
    void find_nests() override;
    int landmark_of(int place) const override;
    int destination_of(int place) const override;
    void press_on_nests(Button button) override;
    Picture draw_map() const override;
    std::vector<Layer> draw_objects() const override;

    const char* region_name() const { return region_ == DURNHOLT ? "durnholt" : "quessaly"; }
    PixelBuffer player_icon() const;

    SoundPort& sound_;
    std::optional<SoundWatch> closing_; ///< the gear is put away, until its click has ended
    Region region_ = QUESSALY;
    bool select_held_ = false;
};

} // namespace tavrel
