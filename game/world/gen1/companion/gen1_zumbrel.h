#pragma once

#include <functional>

#include "game/world/gen1/companion/companion_body.h"
#include "game/world/gen1/companion/companion_feelings.h"
#include "game/world/gen1/companion/companion_movement.h"
#include "game/world/gen1/companion/companion_trail.h"
#include "game/world/overworld/people/gen1_companion.h"

namespace tavrel {

/// The starter that follows the player in the third first-generation edition.
///
/// It walks his way one step behind, runs when it falls back, looks around while he stands, and
/// plays when he stands two cells away. He cannot walk through it at once, unless he holds B.
class Gen1Zumbrel : public Gen1Companion {
public:
    void on_player_step(Cell direction, bool hop, bool rides) override;
    void on_player_step_landed() override { step_hidden_ = false; }
    void on_surf_ended() override;
    void set_collision_counter(int passes) override { collision_passes_ = passes; }
    bool stands_in_front(Cell player, Cell direction) const override;
    bool blocks_step(bool b_held) override;

    void on_warp(bool from_outside, bool to_last_map, int destination, int map_left,
                 int player_facing) override;
    void on_connection(Cell shift) override;
    void schedule_after_map_load(const CompanionView& view) override;
    void reset_step_counter() override { steps_ = 0; }
    void set_hidden(bool hidden) override;
    void set_spawn(CompanionSpawn spawn) override { spawn_ = spawn; }

    bool movement_running() const override { return movement_.running(); }
    void advance_movement(const CompanionView& view) override;
    bool advance(const CompanionView& view, Random& random) override;
    int take_movement_overrun() override { return std::exchange(overrun_, 0); }
    bool tick_emote() override;
    void set_grass_reader(GrassReader grows) override { grows_at_ = std::move(grows); }

    void act(std::string_view what, int value, const CompanionView& view) override;
    void start_movement(const Bytes& script, bool refresh) override;
    int facing_toward(Cell player) const override;
    void face_player() override { looks_up_ = true; }

    void set_party(bool alive, bool surfing, bool ailing, bool asleep) override;
    void modify_happiness(int kind, bool of_starter) override;
    void set_mood(std::string_view kind) override { feelings_.set_mood(kind); }
    void raise_mood_after_battle() override;
    void count_step(bool coin) override;

    Cell cell() const override { return body_.cell; }
    Point pixel() const override { return body_.pixel; }
    int facing() const override { return body_.look.facing; }
    int frame() const override { return body_.look.frame; }
    bool following() const override { return following_; }
    bool visible() const override { return !body_.look.hidden; }
    bool is_next_to(Cell cell) const override;
    Cell grass_cell() const override;
    bool in_grass() const override { return body_.in_grass; }
    int emote() const override { return emote_; }
    int height() const override { return movement_.height(); }
    bool shadow() const override { return movement_.shadow(); }

    Gen1ZumbrelRecord stored() const override;
    void restore(const Gen1ZumbrelRecord& stored) override;

private:
    enum class Doing { APPEAR, FOLLOW, WALK, HOP, RUN, HOP_ABOUT, MARCH, SHUFFLE, SPIN };

    bool plays() const { return doing_ >= Doing::HOP_ABOUT; }
    bool out_of_sight() const { return hidden_ || step_hidden_ || !alive_; }
    int computed_facing(const CompanionView& view) const;
    void hide() { body_.look.hidden = true; }
    void draw(const CompanionView& view);

    void pass(const CompanionView& view, Random& random);
    void appear(const CompanionView& view);
    void look_up(const CompanionView& view);
    void stand(const CompanionView& view);
    void follow(const CompanionView& view, Random& random);
    void idle(const CompanionView& view, Random& random);
    void walk(const CompanionView& view);
    void begin_play(const CompanionView& view, int hop_facing, int roll);
    void play(const CompanionView& view);

    // What passes with it
    bool alive_ = false;
    bool hidden_ = false, step_hidden_ = false; ///< the latter until the player's next step
    bool following_ = true, drawing_ = true;
    bool crossing_ = false; ///< to a neighbouring map
    int spawn_ = 0;         ///< CompanionSpawn, or what a saved game held

    CompanionBody body_;
    CompanionTrail trail_;
    Doing doing_ = Doing::APPEAR;
    bool looks_up_ = false; ///< to the player, in the next pass
    int passes_ = 0;        ///< left of what it does; at rest they count round a byte
    Cell step_;
    Point bounce_; ///< of a hop on the spot, from its cell
    int collision_passes_ = 0;

    CompanionMovement movement_;
    int overrun_ = 0;
    int emote_ = -1, emote_frames_ = 0;

    CompanionFeelings feelings_;
    int steps_ = 0; ///< of the player, counting down round a byte
    GrassReader grows_at_;
};

} // namespace tavrel
