#pragma once

#include <memory>
#include <optional>
#include <span>

#include "game/core/picture.h"
#include "game/data/game_data.h"
#include "game/gen3/field/effects/cut_grass.h"
#include "game/gen3/field/effects/field_move_banner.h"
#include "game/gen3/field/effects/secret_power.h"
#include "game/gen3/field/player/avatar.h"
#include "game/gen3/field/scripts/script_host.h"
#include "game/gen3/field/trainers/trainer_sight.h"
#include "game/gen3/field/video/field_vram.h"
#include "game/gen3/field/weather/field_weather.h"

namespace tavrel {

/// The third generation's field, played without a screen:
///
///     const auto field = Gen3Field::open(game, {.map = {0, 3}, .cell = {10, 5}});
///     const Gen3Requests told = field->advance_frame(held, pressed);
///     show(field->picture());
///
/// Sounds, music, texts and menus are none of its business: it tells of them and goes on as if each
/// had been shown at once.
class Gen3Field {
public:
    struct Start {
        MapId map;
        Cell cell;
        Gen3Direction facing = SOUTH;
        int gender = 0; ///< 0 or 1
    };

    /// Null if there is no such cell. Who begins on water swims. The game has to outlive the field.
    static std::unique_ptr<Gen3Field> open(const GameData& game, const Start& start);

    /// One frame, with the buttons that are held and those that have just been pressed.
    Gen3Requests advance_frame(std::span<const Button> held, std::span<const Button> pressed);

    /// The screen as the last frame left it, 240 x 160. It is drawn when somebody asks.
    const Picture& picture();

    // Of the current map: warps replace all but the events.

    const Gen3Map& map() { return objects().camera().map(); }
    Gen3ObjectEvents& objects() { return host_.objects(); }
    Gen3Avatar& player() { return host_.player(); }
    Cell player_cell() { return player().object().current - Gen3MapGrid::CORNER; }
    Gen3EventData& events() { return objects().events(); }
    Gen3FieldWeather& weather() { return *weather_; }

    bool is_free(); ///< neither a step nor a scene holds the player

    // What menus and the clock would ask for. False where there is nothing to do it with, while the
    // player is busy, and where the last step has set something off, which comes first.

    bool surf(const Gen3Helper& helper);
    bool climb_waterfall(const Gen3Helper& helper);

    /// Grass around the player or the tree ahead; the creature's ability may cut a wider square.
    bool cut(const Gen3Helper& helper, int ability = 0);
    bool break_rock(const Gen3Helper& helper);

    /// Boulders can be pushed until the player leaves the map.
    bool use_strength(const Gen3Helper& helper);
    bool open_secret_base(const Gen3Helper& helper);

    /// A bird carries the player to another map, from under the open sky.
    bool fly(const Gen3Helper& helper, const Gen3WarpTarget& target);

    /// Gets on or off a bike.
    bool ride(Gen3PlayerState bike);

    /// Berry trees grow on, but for those that nobody has seen since they were planted.
    void pass_minutes(int minutes);

    /// Some weathers change from day to day, when their map is entered the next time.
    void pass_days(int days) { saved_weather_.pass_days(days); }

private:
    Gen3Field(const GameData& game, std::unique_ptr<Gen3ObjectEvents> objects,
              std::unique_ptr<Gen3Avatar> player);

    Gen3Object& followed();
    void follow(Point way);
    void tell(Gen3Requests requests);
    void answer(const Gen3Request& request);

    void leave(std::string_view mode);
    void set_up_map();
    void lighten();
    void step_warp();
    void step_out_of_door();
    void swim_where_it_is_deep();

    bool is_show_on();

    bool look_out();
    void meet_trainer();

    bool may_act();

    bool is_water_taken();
    int slot_ahead();
    void step_obstacle();

    /// How the player gets to another map: the old one goes dark, or a bird flies off, then the new
    /// one comes out of the dark.
    enum class Warp { NONE, LEAVING, FLYING, ARRIVING };

    const GameData& game_;
    Gen3ScriptHost host_;
    Gen3SavedWeather saved_weather_;
    std::shared_ptr<Gen3FieldWeather> weather_;
    std::optional<Gen3FieldVram> vram_;
    std::optional<Picture> picture_;

    // Among the objects' runners.
    Gen3CutGrass* cut_grass_ = nullptr;
    Gen3SecretPower* secret_power_ = nullptr;
    Gen3FieldMoveBanner* banner_ = nullptr;

    std::optional<Gen3TrainerSight> sight_;
    std::size_t trainer_ = 0; ///< among those who approach
    bool met_ = false;        ///< one has come, and there may be another

    Gen3Requests told_; ///< in this frame
    int followed_ = -1; ///< the slot of what the camera follows; -1 for the player
    int obstacle_ = -1; ///< the slot of a tree or a rock that is about to give way

    Warp warp_ = Warp::NONE;
    bool bright_ = false; ///< the screen is white between two maps
    Gen3WarpTarget flight_;
};

} // namespace tavrel
