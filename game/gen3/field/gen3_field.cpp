#include "game/gen3/field/gen3_field.h"

#include <algorithm>
#include <utility>

#include "game/gen3/field/effects/flight.h"
#include "game/gen3/field/events/berry_trees.h"
#include "game/gen3/field/places.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

/// Puts a show where the objects look for it.
template <typename Runner>
Runner* install(std::unique_ptr<Gen3FieldRunner>& place, std::unique_ptr<Runner> runner) {
    Runner* const installed = runner.get();
    place = std::move(runner);
    return installed;
}

constexpr int DARK = 0, BRIGHT = 0x7FFF;
constexpr int FADED = 16;

/// Rocks that can be broken.
constexpr int TOLQUAY_ROCK = 86, HAWE_ROCK = 96;

} // namespace

std::unique_ptr<Gen3Field> Gen3Field::open(const GameData& game, const Start& start) {
    std::shared_ptr<Gen3FieldCamera> camera =
        Gen3FieldCamera::open(game.gen3_field(), start.map, start.cell);
    if (!camera || !camera->map().contains(start.cell)) {
        return nullptr;
    }
    auto objects = std::make_unique<Gen3ObjectEvents>(std::move(camera),
                                                      std::make_shared<Gen3EventData>(game.id()));
    auto player =
        Gen3Avatar::open(*objects, start.cell + Gen3MapGrid::CORNER, start.facing, start.gender);
    if (!player) {
        return nullptr;
    }
    std::unique_ptr<Gen3Field> field(new Gen3Field(game, std::move(objects), std::move(player)));

    // Only for somebody who arrives does a map run its scripts.
    field->tell(field->host_.enter({start.map, -1, start.cell}));
    if (Gen3Places::is_underwater(field->map().type)) {
        field->player().change_to(Gen3PlayerState::UNDERWATER);
    } else {
        field->swim_where_it_is_deep();
    }
    field->set_up_map();
    field->weather_->appear();
    return field;
}

Gen3Field::Gen3Field(const GameData& game, std::unique_ptr<Gen3ObjectEvents> objects,
                     std::unique_ptr<Gen3Avatar> player)
    : game_(game),
      host_(std::move(objects), std::move(player)),
      saved_weather_(host_.objects().stage().events) {}

Gen3Requests Gen3Field::advance_frame(std::span<const Button> held,
                                      std::span<const Button> pressed) {
    picture_.reset();
    Gen3Palette& palette = *objects().stage().palette;
    palette.transfer();

    const int slot = objects().stage().slot_of(followed());
    const Point before = objects().object(slot).pixel_position;
    tell(host_.step(held, pressed, [this] { return look_out(); }));
    follow(objects().object(slot).pixel_position - before);
    tell(sight_->step());
    step_obstacle();
    step_warp();
    objects().allow_seen_berry_growth();
    if (host_.is_waiting() && !is_show_on()) {
        host_.resume();
    }
    tell(weather_->step());
    palette.update_fade();
    vram_->step();
    objects().sprites().settle();
    return std::exchange(told_, {});
}

const Picture& Gen3Field::picture() {
    if (!picture_) {
        const std::vector<Gen3SpritePart> sprites = objects().sprites().oam();
        const Gen3FieldCamera& camera = objects().camera();
        picture_ = vram_->draw_screen(*camera.grid, {.origin = camera.screen_origin(),
                                                     .sprites = sprites,
                                                     .blend = weather_->blend_word(),
                                                     .overlay = banner_->overlay()});
    }
    return *picture_;
}

// The camera.

Gen3Object& Gen3Field::followed() {
    return followed_ >= 0 && objects().object(followed_).active ? objects().object(followed_)
                                                                : player().object();
}

void Gen3Field::follow(Point way) {
    Gen3FieldCamera& camera = objects().camera();
    while (way != Point()) {
        // One pixel at a time: a cell begins with its first, wherever the way began.
        const Point part{std::clamp(way.x, -1, 1), std::clamp(way.y, -1, 1)};
        way = way - part;
        const Cell step = camera.update(part);
        if (camera.stopped()) {
            return Gen3ObjectEvents::move_to_map_coords(player().object(),
                                                        camera.pos + Gen3MapGrid::CORNER);
        }
        if (step == Cell()) {
            continue;
        }
        const Point before = followed().pixel_position;
        host_.follow_camera();
        way = way + (followed().pixel_position - before); // where a script there has put it
        if (camera.crossed()) {
            way = way + pixels_of(camera.shift());
            vram_->change_secondary(camera.data().tileset(camera.map(), true));
            player().gates().load(true);
            weather_->enter_map();
        }
    }
}

// What comes up.

void Gen3Field::tell(Gen3Requests requests) {
    for (Gen3Request& request : requests) {
        if (request.kind == Gen3Request::Kind::SCRIPT_ENABLE) {
            meet_trainer(); // nobody else tells it here
            continue;
        }
        answer(request);
        told_.push_back(std::move(request));
    }
}

/// What the field itself has to do about something that it tells.
void Gen3Field::answer(const Gen3Request& request) {
    switch (request.kind) {
        case Gen3Request::Kind::MESSAGE:
            return host_.finish_message();
        case Gen3Request::Kind::SCRIPT_ERROR:
            if (!sight_ || !sight_->somebody_comes()) { // else everybody has to stand still
                host_.recover();
            }
            return;
        case Gen3Request::Kind::CAMERA_FOLLOW:
            followed_ = request.object;
            return;
        case Gen3Request::Kind::WEATHER:
            return weather_->set(static_cast<int>(request.weather));
        case Gen3Request::Kind::WARP:
            return leave(request.name);
        default:
            return;
    }
}

/// Something that a script may wait for.
bool Gen3Field::is_show_on() {
    return player().body().prevent_step || obstacle_ >= 0 || warp_ != Warp::NONE ||
           objects().runners.any_active();
}

// Trainers.

/// They notice who stands before them, also when they have just turned round. Two may come, one
/// after the other.
bool Gen3Field::look_out() {
    if (player().tile_state() == Gen3Player::Tile::TRANSITION) {
        return false;
    }
    const bool second = std::exchange(met_, false) && sight_->prepare_second();
    if (!second && !sight_->check()) {
        return false;
    }
    trainer_ = second ? 1 : 0;
    events().controls_locked = true;
    if (!second) { // or somebody steps into the way, or looks elsewhere
        objects().freeze_except_player();
        player().freeze_for_script(); // who has run here would look as if in mid-run
        player().stand_still();
    }
    tell(sight_->start_approach());
    return true;
}

/// One stands before the player. Its script asks for a battle, so the player counts as the winner.
void Gen3Field::meet_trainer() {
    const auto& trainers = sight_->approaching();
    const Gen3TrainerSight::Trainer trainer =
        trainer_ < trainers.size() ? trainers[trainer_] : Gen3TrainerSight::Trainer();
    if (!game_.gen3_field().instruction(trainer.script)) {
        return host_.resume();
    }
    met_ = true;
    if (trainer.flag >= 0) {
        events().flag_set(trainer.flag);
    }
    host_.start(trainer.script, trainer.slot);
}

// Warps.

void Gen3Field::leave(std::string_view mode) {
    Gen3Palette& palette = *objects().stage().palette;
    warp_ = Warp::LEAVING;
    bright_ = mode == "warpwhitefade";
    palette.reset_fade();
    weather_->fade_screen(bright_ ? Gen3ScreenFade::TO_WHITE : Gen3ScreenFade::TO_BLACK);
}

/// What belongs to one map.
void Gen3Field::set_up_map() {
    followed_ = obstacle_ = -1;
    met_ = false;
    sight_.emplace(objects(), player());
    Gen3FieldRunners& runners = objects().runners;
    cut_grass_ = install(runners.cut_grass, std::make_unique<Gen3CutGrass>(objects()));
    secret_power_ = install(runners.secret_power, std::make_unique<Gen3SecretPower>(objects()));
    banner_ = install(runners.banner, std::make_unique<Gen3FieldMoveBanner>(game_, objects()));
    install(runners.bird, std::make_unique<Gen3Flight>(objects(), player()));
    player().gates().load(true);

    const Gen3FieldData& data = objects().camera().data();
    vram_.emplace(data.tileset(map(), false), data.tileset(map(), true), objects().stage().palette);
    weather_ = Gen3FieldWeather::open(objects(), saved_weather_);
}

/// Colours that were just loaded must not be seen before it gets light.
void Gen3Field::lighten() {
    Gen3Palette& palette = *objects().stage().palette;
    palette.reset_fade();
    palette.blend(0, Gen3Palette::COLORS, FADED, bright_ ? BRIGHT : DARK);
    weather_->fade_screen(bright_ ? Gen3ScreenFade::FROM_WHITE : Gen3ScreenFade::FROM_BLACK);
    events().controls_locked = true;
    warp_ = Warp::ARRIVING;
}

void Gen3Field::step_warp() {
    const bool flies = Gen3FieldRunners::active(objects().runners.bird);
    const bool fades = objects().stage().palette->fade_active() || weather_->fades_in();
    if (flies || (warp_ != Warp::FLYING && fades)) {
        return;
    }
    switch (std::exchange(warp_, Warp::NONE)) {
        case Warp::NONE:
            return;
        case Warp::LEAVING:
            tell(host_.complete_warp());
            set_up_map();
            return lighten();
        case Warp::FLYING:
            tell(host_.enter(flight_));
            swim_where_it_is_deep();
            set_up_map();
            bright_ = false;
            lighten();
            Gen3FieldRunners::start(objects().runners.bird,
                                    {.effect = Gen3Effect::FLY_IN, .player = player().slot()},
                                    told_);
            return;
        case Warp::ARRIVING:
            step_out_of_door();
            return host_.resume();
    }
}

/// Who has come through a door does not stay in it, if there is room.
void Gen3Field::step_out_of_door() {
    const Gen3PlayerBody& body = player().body();
    if (body.behavior_here() == Gen3Behavior::WARP_DOOR &&
        objects().collision_at(body.object(), body.ahead(SOUTH), SOUTH) == Gen3Collision::NONE) {
        objects().hold_next(body.object(), gen3_action(body.group, Gen3Action::WALK, SOUTH));
    }
}

/// Who has not come over the shore is not on the water yet, and would never get off it. Where water
/// lies higher one can walk ashore, and a swimmer would swim on over land.
void Gen3Field::swim_where_it_is_deep() {
    constexpr int SEA_LEVEL = 1;
    const Gen3PlayerBody& body = player().body();
    if (objects().camera().data().surfable(body.behavior_here()) &&
        body.grid().elevation_at(body.object().current) == SEA_LEVEL) {
        player().change_to(Gen3PlayerState::SURFING);
    }
}

// What menus and the clock would ask for.

bool Gen3Field::is_free() {
    player().update_tile_state(); // a step may just have ended
    return !events().controls_locked && player().accepts_field_buttons() && !player().whirls();
}

/// The ground and the trainers answer the last step first.
bool Gen3Field::may_act() {
    return is_free() && !host_.comes_first([this] { return look_out(); });
}

/// Whether somebody swims where the player would get onto the water.
bool Gen3Field::is_water_taken() {
    const Cell water = player().body().ahead(player().object().facing);
    return objects().at_position(water, objects().camera().grid->elevation_at(water)) >= 0;
}

bool Gen3Field::surf(const Gen3Helper& helper) {
    if (!may_act() || !player().faces_fishable_water() || is_water_taken()) {
        return false;
    }
    tell(player().surf(helper));
    return true;
}

bool Gen3Field::climb_waterfall(const Gen3Helper& helper) {
    const Gen3PlayerBody& body = player().body();
    if (!may_act() || body.travel.by != Gen3PlayerState::SURFING || body.object().facing != NORTH ||
        body.behavior_ahead(NORTH) != Gen3Behavior::WATERFALL) {
        return false;
    }
    player().climb_waterfall(helper);
    return true;
}

/// Of whom the player faces on the same level: others may stand on a bridge above; -1 for nobody.
int Gen3Field::slot_ahead() {
    const Gen3Object& object = player().object();
    return objects().at_position(player().body().ahead(object.facing), object.previous_elevation);
}

bool Gen3Field::cut(const Gen3Helper& helper, int ability) {
    if (!may_act()) {
        return false;
    }
    const int effect = cut_grass_->set_up(player().object(), ability);
    if (effect == Gen3Effect::CUT_TREE) {
        obstacle_ = slot_ahead();
    }
    return effect >= 0 && player().use_move(effect, helper);
}

bool Gen3Field::break_rock(const Gen3Helper& helper) {
    const int slot = may_act() ? slot_ahead() : -1;
    const int rock = is_tolquay(objects().group()) ? TOLQUAY_ROCK : HAWE_ROCK;
    if (slot < 0 || objects().object(slot).graphics_id != rock) {
        return false;
    }
    obstacle_ = slot;
    return player().use_move(Gen3Effect::BREAK_ROCK, helper);
}

bool Gen3Field::use_strength(const Gen3Helper& helper) {
    if (!may_act()) {
        return false;
    }
    events().flag_set(events().strength_flag());
    return player().use_move(Gen3Effect::STRENGTH, helper);
}

/// When the player has done its part the tree falls, or the rock, and is gone.
void Gen3Field::step_obstacle() {
    if (obstacle_ < 0 || objects().field_effect_active(Gen3Effect::CUT_TREE) ||
        objects().field_effect_active(Gen3Effect::BREAK_ROCK)) {
        return;
    }
    Gen3Object& obstacle = objects().object(obstacle_);
    events().controls_locked = true;
    if (Gen3ObjectEvents::held_status(obstacle) == Gen3Held::FINISHED) {
        objects().remove(obstacle.local_id, obstacle.map);
        obstacle_ = -1;
        host_.resume();
    } else {
        objects().hold(obstacle, gen3_action(objects().group(), Gen3Action::GIVE_WAY));
    }
}

bool Gen3Field::open_secret_base(const Gen3Helper& helper) {
    const int script = may_act() ? secret_power_->set_up(player().object()) : -1;
    if (script < 0) {
        return false;
    }
    host_.start(script);
    return player().use_move(secret_power_->awaited(), helper);
}

bool Gen3Field::fly(const Gen3Helper& helper, const Gen3WarpTarget& target) {
    if (!may_act() || !Gen3Places::is_outdoors(map().type) ||
        player().body().travel.by == Gen3PlayerState::UNDERWATER ||
        !game_.gen3_field().map(target.map)) {
        return false;
    }
    flight_ = target;
    warp_ = Warp::FLYING;
    events().controls_locked = true;
    return Gen3FieldRunners::start(objects().runners.bird,
                                   {.effect = Gen3Effect::FLY_OUT,
                                    .player = player().slot(),
                                    .helper = helper,
                                    .outdoors = true},
                                   told_);
}

bool Gen3Field::ride(Gen3PlayerState bike) {
    if (!may_act() || !(player().may_get_off_bike() || player().may_get_on_bike())) {
        return false;
    }
    tell(player().get_on_off(bike));
    return true;
}

void Gen3Field::pass_minutes(int minutes) {
    events().berries->advance_minutes(minutes);
}

} // namespace tavrel
