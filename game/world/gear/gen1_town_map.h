#pragma once

#include "game/world/gear/town_map_screen.h"

namespace tavrel {

/// The first generation's map. A cursor blinks over the place whose name is read; a bird stands
/// there for a flight, between two arrows.
class Gen1TownMap : public TownMapScreen {
public:
    Gen1TownMap(const Services& services, const Overworld& world, Kind kind,
                std::unique_ptr<Gen2TownMapPage> page)
        : TownMapScreen(services, world, kind, std::move(page)) {}

    void advance_frame() override;

private:
    void list_places() override;
    void list_flypoints(const FlyRequest& fly) override;
    void find_nests() override;
    bool leaves_with_a() const override { return true; }
    void move_cursor(bool up) override;
    Picture draw_map() const override;
    std::vector<Layer> draw_objects() const override;

    int pressed_at_ = 0;
    Button arrow_pressed_ = Button::NONE; ///< it is hidden for a moment
    bool name_row_cleared_ = false;       ///< after the first press
};

} // namespace tavrel
