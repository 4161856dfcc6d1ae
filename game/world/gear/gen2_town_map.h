#pragma once

#include "game/world/gear/town_map_screen.h"

namespace tavrel {

/// The second generation's map of one of the two regions. The player walks in place where he is.
/// Nests are shown in both regions; SELECT shows the player among them.
class Gen2TownMap : public TownMapScreen {
public:
    Gen2TownMap(const Services& services, const Overworld& world, Kind kind,
                std::unique_ptr<Gen2TownMapPage> page)
        : TownMapScreen(services, world, kind, std::move(page)) {}

    void advance_frame() override;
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

    Region region_ = QUESSALY;
    bool select_held_ = false;
};

} // namespace tavrel
