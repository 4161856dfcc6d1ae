/*
 * Turns a script's movement data into steps queued for the player or for one object of the current
 * map. Both entry points first check that the target belongs to the loaded map; then the data is
 * decoded, the other objects are frozen and a Walk takes the commands in one go. Cells change at
 * once, while the queued steps carry the passes in which the change is seen. What somebody else
 * must act on goes back as script events with the current map's id. A movement that is refused or
 * cannot be decoded queues nothing and answers with one MovementFailed.
 */
#include <algorithm>
#include <array>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/gen2/script/movement.h"
#include "game/world/overworld/events/script_effects.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/followers.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/view.h"
#include "game/world/script/script_event.h"

namespace tavrel {

namespace {

constexpr int PLAYER = Gen2WorldObject::PLAYER_INDEX;
constexpr int TREE_SHAKE_FRAMES = 24;
constexpr int LONGEST_WAIT = 256; ///< passes, for a length of 0

/// The commands of one movement, all at once: they queue the steps that are then seen pass by pass.
class Walk {
public:
    Walk(Overworld& world, int index)
        : world_(world),
          index_(index),
          object_(index == PLAYER ? nullptr : &world.objects[index]),
          facing_(object_ ? object_->facing : FACING_DOWN) {}

    // Once the commands are through, also after an early end, an object's last cell and facing are
    // written to the overrides under map and index. The player gets no entry there.
    void follow(const std::vector<MovementCommand>& commands) {
        for (const MovementCommand& command : commands) {
            if (!take(command)) {
                break;
            }
        }
        if (object_) {
            const ObjectKey key{world_.map->id(), index_};
            world_.object_overrides.cells[key] = object_->cell;
            world_.object_overrides.facings[key] = facing_;
        }
    }

    std::vector<ScriptEvent> replies;

private:
    /// A command that does not walk. The player knows some of them, objects others.
    struct Order {
        std::string_view name;
        void (Walk::*player)(const MovementCommand&);
        void (Walk::*object)(const MovementCommand&);
    };
    // The size is fixed here and at the definition, so a new command needs both numbers raised.
    static const std::array<Order, 19> ORDERS;

    /// False when the movement ends there.
    bool take(const MovementCommand& command) {
        // Read before the kind is looked at, so even a command that neither turns nor walks must
        // carry a direction that DIRECTIONS can be indexed with.
        const Cell direction = DIRECTIONS[command.direction];
        const StepKind kind = step_kind_of(command.kind);
        if (command.kind == "step_stop") {
            return false;
        }
        if (command.kind == "turn_head" || command.kind == "turn_step") {
            facing_ = command.direction;
            queue({.facing = direction});
        } else if (scripted_step_passes(kind) > 0) {
            step(kind, direction);
        } else {
            // A name that is not in the table falls to pass_on, as does one that this kind of
            // walker does not know.
            const auto order = std::ranges::find(ORDERS, command.kind, &Order::name);
            const auto action = order == ORDERS.end() ? &Walk::pass_on
                                : object_             ? order->object
                                                      : order->player;
            (this->*action)(command);
        }
        // An object that is removed takes no further commands. For the player the same command is
        // merely passed on and the movement continues.
        return !(object_ && command.kind == "remove_object");
    }

    /// Nothing but the edge of the map stops somebody who walks by script.
    void step(StepKind kind, Cell direction) {
        // A jump covers two cells and takes twice the passes: a kind of 8 passes would queue 16.
        const int cells = is_jump(kind) ? 2 : 1, passes = scripted_step_passes(kind) * cells;
        // With a fixed facing the step is queued with NO_DIRECTION and facing_ keeps its old
        // value, so somebody can walk backwards.
        const bool turns = !(object_ ? object_->fixed_facing : world_.step.fixed_facing);
        const Cell facing = turns ? direction : NO_DIRECTION;
        facing_ = turns ? facing_of(direction) : facing_;

        Cell& cell = object_ ? object_->cell : world_.player.cell;
        const Cell from = cell, to = from + direction * cells;
        // Only the landing cell is tested, not the one a jump passes over. Off the map the walker
        // turns but stays, and the commands after this one are still taken.
        if (!cell_in_bounds(world_, to)) {
            queue({.facing = facing});
            reply(events::MovementBlocked{index_, to});
            return;
        }
        // The cell is a reference into the world, so this moves the walker before the step is
        // queued; the next command starts from the new cell.
        cell = to;
        queue({.direction = direction * cells,
               .passes = passes,
               .jumping = is_jump(kind),
               .facing = facing,
               .kind = kind});
        // Followers are told the cell that was left, not the new one, and the same number of
        // passes as the step.
        advance_followers(world_, index_, from, passes);
    }

    // Objects keep their own queue and have the change remembered for them; the player's steps go
    // through the player's queue instead.
    void queue(const QueuedStep& next) {
        if (object_) {
            object_->queue_step(next);
            remember_step_change(world_, *object_);
        } else {
            queue_player_step(world_, next);
        }
    }

    template <typename What>
    void reply(What what) {
        replies.push_back({std::move(what), world_.map->id()});
    }

    // Orders

    void nothing(const MovementCommand&) {}

    /// For the screen, if it knows the command.
    void pass_on(const MovementCommand& command) {
        Record record{{"opcode", command.opcode}, {"kind", command.kind}, {"value", command.value}};
        reply(events::MovementCommand{index_, std::move(record)});
    }

    void sleep(const MovementCommand& command) {
        // A length of 0 waits the full 256 passes, not none.
        queue({.passes = command.length > 0 ? command.length : LONGEST_WAIT});
    }
    void fall(const MovementCommand&) {
        // The hidden part and the fall are one queued step, with their passes added together.
        queue({.passes = SKYFALL_HIDDEN_PASSES + SKYFALL_FALL_PASSES, .kind = StepKind::SKYFALL});
    }
    /// Digs himself in or out, or whirls away.
    void spin(const MovementCommand& command) {
        constexpr int WHIRL = 16;
        const bool digs = command.width == 2;
        // The width of the command tells whether it carries a length. Width 2 with value 5 takes 5
        // passes, width 2 with value 0 takes 256, and another width takes 16 whatever the value.
        const int passes = !digs ? WHIRL : command.value > 0 ? command.value : LONGEST_WAIT;
        queue({.passes = passes, .kind = StepKind::STEP_DIG});
    }
    void shake(const MovementCommand& command) {
        reply(events::ScreenShake{command.value, "player_movement"});
    }

    void set_sliding(const MovementCommand& command) {
        (object_ ? object_->sliding : world_.step.slides) = command.kind == "set_sliding";
    }
    // Takes effect at once rather than through the queue, because step() reads the flag while the
    // following commands are taken.
    void set_fixed_facing(const MovementCommand& command) {
        (object_ ? object_->fixed_facing : world_.step.fixed_facing) = command.kind == "fix_facing";
    }

    void show(const MovementCommand& command) {
        // Queued like a step, so the change keeps its place among the steps before and after it.
        queue({.change = command.kind == "show_object" ? StepChange::SHOW : StepChange::HIDE});
    }
    void remove(const MovementCommand&) {
        // The removal waits in the queue, but the reply is made now, and take() ends the movement
        // after it.
        queue({.change = StepChange::REMOVE});
        reply(events::ObjectDeleted{index_});
    }
    void show_emote(const MovementCommand& command) {
        queue({.change =
                   command.kind == "show_emote" ? StepChange::SHOW_EMOTE : StepChange::HIDE_EMOTE});
    }
    void shake_tree(const MovementCommand&) {
        // object_ is not null here: ORDERS names this method in the object column alone, and the
        // player's column has pass_on. The same holds for smash().
        object_->queue_tree_shake(TREE_SHAKE_FRAMES);
        reply(events::TreeShake{index_, object_->cell, TREE_SHAKE_FRAMES});
    }
    void smash(const MovementCommand&) { reply(events::RockSmashEffect{index_, object_->cell}); }

    Overworld& world_;
    int index_;
    // Points into world.objects, so that list must not be moved or resized while the Walk lives.
    Gen2WorldObject* object_; ///< null for the player
    int facing_;              ///< after the last command
};

// The second column is for the player, the third for objects. Commands that share a handler are
// told apart in it by their kind, so a name changed here must be changed there too.
const std::array<Walk::Order, 19> Walk::ORDERS = {{
    {"step_sleep", &Walk::sleep, &Walk::sleep},
    {"set_sliding", &Walk::set_sliding, &Walk::set_sliding},
    {"remove_sliding", &Walk::set_sliding, &Walk::set_sliding},
    {"fix_facing", &Walk::set_fixed_facing, &Walk::set_fixed_facing},
    {"remove_fixed_facing", &Walk::set_fixed_facing, &Walk::set_fixed_facing},
    {"skyfall", &Walk::fall, &Walk::pass_on},
    {"step_shake", &Walk::shake, &Walk::pass_on},
    {"step_wait_end", &Walk::nothing, &Walk::pass_on},
    {"step_dig", &Walk::spin, &Walk::spin},
    {"return_dig", &Walk::spin, &Walk::spin},
    {"teleport_from", &Walk::spin, &Walk::spin},
    {"teleport_to", &Walk::spin, &Walk::spin},
    {"show_object", &Walk::show, &Walk::show},
    {"hide_object", &Walk::show, &Walk::show},
    {"remove_object", &Walk::pass_on, &Walk::remove},
    {"show_emote", &Walk::pass_on, &Walk::show_emote},
    {"hide_emote", &Walk::pass_on, &Walk::show_emote},
    {"tree_shake", &Walk::pass_on, &Walk::shake_tree},
    {"rock_smash", &Walk::pass_on, &Walk::smash},
}};

template <typename Movement>
std::vector<ScriptEvent> walk(Overworld& world, int index, const Movement& movement) {
    // Bytes that come with the event are taken first; otherwise the data is read from the maps by
    // bank and address.
    const DecodedMovement decoded = Gen2WorldMovement::decode(
        movement.movement ? ByteView(*movement.movement)
                          : world.data.maps().world_movement(movement.bank, movement.address));
    // Tested before anything is frozen, so a movement that cannot be decoded leaves the objects as
    // they were.
    if (!decoded.ok) {
        return {{events::MovementFailed{index, decoded.reason}, world.map->id()}};
    }
    freeze_all_other_objects(world, index);
    Walk steps(world, index);
    steps.follow(decoded.commands);
    return std::move(steps.replies);
}

} // namespace

std::vector<ScriptEvent> move_by_script(Overworld& world, MapId map,
                                        const events::PlayerMovement& movement) {
    return map == world.map->id()
               ? walk(world, PLAYER, movement)
               : std::vector<ScriptEvent>{
                     {events::MovementFailed{PLAYER, "invalid_map"}, world.map->id()}};
}

// Negative indices are refused before names_loaded_object is asked, since that also answers for
// the player, while walk() is to use the index on world.objects here.
std::vector<ScriptEvent> move_by_script(Overworld& world, MapId map,
                                        const events::ObjectMovement& movement) {
    const int index = movement.object_index;
    return index >= 0 && names_loaded_object(world, map, index)
               ? walk(world, index, movement)
               : std::vector<ScriptEvent>{
                     {events::MovementFailed{index, "invalid_object"}, world.map->id()}};
}

} // namespace tavrel
