#include "game/gen3/field/weather/clouds.h"

namespace tavrel {

namespace {

/// On the map. They lie far to the south of most, but places wrap: one is always in sight.
constexpr Cell CELLS[] = {{0, 66}, {5, 73}, {10, 78}};

} // namespace

class Gen3Clouds::Cloud : public Gen3WeatherSprite {
public:
    void step() override {
        moves_ = !moves_;
        position.x = signed16(position.x - (moves_ ? 1 : 0));
    }

private:
    bool moves_ = false; ///< in every other frame
};

void Gen3Clouds::put_up() {
    stage_.colors.load_picture_palette(stage_.sheet("cloud_palette"));
    for (const Cell cell : CELLS) {
        auto cloud = std::make_unique<Cloud>();
        cloud->position = stage_.objects.camera().sprite_position(cell + Gen3MapGrid::CORNER);
        cloud->follows_map = true;
        cloud->sheet = stage_.sheet("cloud");
        cloud->size = {64, 64};
        cloud->priority = 3;
        cloud->subpriority = 255;
        cloud->anim.use(gen3_still_program());
        cloud->blend = cloud->picture_palette = true;
        stage_.sprites.add(std::move(cloud), false);
    }
}

void Gen3Clouds::take_down() {
    stage_.sprites.remove_all<Cloud>();
}

} // namespace tavrel
