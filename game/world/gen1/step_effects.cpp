/*
 * Carries out the steps that need no answer, one per call, by visiting the step with an object
 * that holds references to the world, the script memory, the remaining steps and the list of
 * events. Changes go straight into the world or the memory, and what the outside has to show is
 * appended as events. A step may also put new steps in front of the remaining ones, which is how
 * an immediate step can still cause a wait. is_immediate decides beforehand whether a step belongs
 * here. The helpers that join lists and build waits stand at the end.
 */
#include "game/world/gen1/step_effects.h"

#include <algorithm>
#include <utility>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/cable_club.h"
#include "game/world/gen1/map_script.h"
#include "game/world/gen1/movement.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/ground/blocks.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

// Its methods are const because they change only what the references point to; the object itself
// lives for a single visit.
class Effects {
public:
    Effects(Gen1World& gen1, Steps& rest, std::vector<ScriptEvent>& events)
        : gen1_(gen1), world_(gen1.world), memory_(gen1.memory), rest_(rest), events_(events) {}

    // Those that wait never come here, except for a sound that nobody hears.
    void operator()(const step::Text&) const {}
    void operator()(const step::Button&) const {}
    void operator()(const step::Choice&) const {}
    void operator()(const step::Ask&) const {}
    void operator()(const step::GoOn&) const {}
    void operator()(const step::Wait& wait) const {
        // The wait itself is dropped, but its presentation is still reported.
        if (wait.show) {
            tell(*wait.show);
        }
    }
    void operator()(const step::Event& step) const { tell(step.event); }

    // Belongings

    void operator()(const step::Money& step) const {
        state().apply_changes({.money = {{WorldValues::YOUR_MONEY, step.amount}}});
    }
    void operator()(const step::Coins& step) const {
        state().apply_changes({.coins = step.amount});
    }
    void operator()(const step::Item& step) const {
        state().apply_changes({.items = {{step.item, step.quantity}}});
    }
    void operator()(const step::MoneyBox& step) const {
        // The event carries the amounts of this moment, so a step that changes the money has to
        // stand before this one to be seen in the window.
        memory_.money_window = true;
        tell(events::MoneyWindowOpened{step.kind, state().money(), state().coins()});
    }

    // What scripts remember

    void operator()(const step::Flag& step) const {
        step.engine ? state().set_engine_flag(step.flag, step.set)
                    : state().set_event_flag(step.flag, step.set);
    }
    void operator()(const step::MapScript& step) const {
        // The function reports whether anything changed; a negative byte writes nothing and counts
        // as no change.
        state().change([&step](WorldValues& values) {
            return step.byte >= 0 && values.gen1_map_scripts.set(step.byte, step.value);
        });
        // Patrols are told by the states of the current map alone, so a script byte of another map
        // must not reach them.
        if (step.byte == script_byte_of(gen1_, world_.map->number)) {
            memory_.patrol.reach(step.value);
        }
    }
    void operator()(const step::MapLoad& step) const {
        // Only the lowest three bits of the number count, and bits that are already pending stay:
        // bit 5 adds 32.
        world_.first.map_load_pending |= 1 << (step.bit & 7);
    }
    void operator()(const step::Volatile& step) const {
        set_volatile(gen1_, step.name, step.value);
    }
    void operator()(const step::NamedByte& step) const {
        state().change([&step](WorldValues& values) {
            // The values are single bytes, so the number is held between 0 and 255: 300 becomes
            // 255 and -1 becomes 0.
            return values.gen1_bytes.set(step.name, std::clamp(step.value, 0, 0xFF));
        });
    }
    void operator()(const step::Scratch& step) const {
        memory_.scratch.set(step.address, step.value);
    }
    void operator()(const step::SavedCoordIndex& step) const {
        memory_.saved_coord_index = step.value;
    }
    void operator()(const step::Names& step) const { memory_.names = step; }
    void operator()(const step::TalkedTo& step) const { memory_.last_object = step.object; }
    void operator()(const step::TextTable& step) const { memory_.text_table = step.table; }
    void operator()(const step::Fossil& step) const {
        // Starts from what is there already, because item and creature arrive in separate steps
        // and setting one must not lose the other.
        Gen1Fossil fossil = world_.first.fossil.value_or(Gen1Fossil());
        (step.item ? fossil.item : fossil.mon) = step.value;
        world_.first.fossil = fossil;
    }
    void operator()(const step::Starter& step) const {
        state().change([&step](WorldValues& values) {
            Natural& starter =
                step.player ? values.gen1_starters.player : values.gen1_starters.rival;
            // exchange hands back the old number, so this is true only if the starter really
            // became another one.
            return std::exchange(starter, Natural(step.index)) != step.index;
        });
        // The player's starter is also kept as a species, for which the cartridge's own number has
        // to be translated. The rival's is kept only as that number.
        if (step.player) {
            state().apply_changes(
                {.starter_species = gen1_.data().creatures().gen1_dex_of_index(step.index)});
        }
    }
    void operator()(const step::TradeDone& step) const {
        state().apply_changes({.npc_trades = {{step.trade, true}}});
    }

    // Maps

    void operator()(const step::LastMap& step) const { world_.first.last_map = step.map; }
    void operator()(const step::BlackoutMap& step) const {
        const auto houses = gen1_.data().gen1_places().gen1_special_warp_list("rest_houses");
        // A given map is always taken. Without one, the last map becomes the place to return to,
        // unless the player stands in one of the rest houses; then the earlier place stays.
        if (step.map || std::ranges::find(houses, world_.map->number) == houses.end()) {
            world_.first.last_blackout_map = step.map.value_or(world_.first.last_map);
        }
    }
    void operator()(const step::WarpTo& step) const {
        const Gen2WorldMap* target = usable_map(gen1_.data(), {0, step.map});
        // An unusable map or a warp that it does not have leaves the player where he is, and no
        // event is sent.
        if (!target || step.warp < 0 || step.warp >= std::ssize(target->events.warps)) {
            return;
        }
        // Both are copied before the change, since afterwards the world knows only the new map and
        // cell. The event sent at the end is therefore marked with the map of arrival.
        const MapId from = world_.map->id();
        const Cell left = world_.player.cell;
        Steps rest = std::move(rest_); // the change of map forgets the list
        apply_map(world_, *target, target->events.warps[static_cast<std::size_t>(step.warp)].cell,
                  {.custom_facing = true, .entry = MAP_ENTRY_DOOR, .to_warp = step.warp});
        rest_ = std::move(rest);
        tell(events::Warped{from, left, world_.map->id(), world_.player.cell});
    }
    void operator()(const step::DropLastWarp&) const { ++world_.first.warps_dropped; }
    void operator()(const step::EraseRows& step) const {
        erase_screen_rows(world_, step.first, step.rows, step.tile);
    }
    void operator()(const step::Block& step) const {
        // Recorded before the block is changed, so the door is remembered even if change_block
        // reports no change.
        if (step.card_key) {
            state().set(&WorldValues::card_key_door, step.block);
        }
        if (!change_block(world_, step.block, step.number)) {
            return;
        }
        const Cell cell = step.block * Gen2WorldMap::BLOCK_CELLS;
        tell(events::MapBlockChanged{cell.x, cell.y, step.number});
        // The wait goes in front of the remaining steps, so the script pauses for the drawing
        // before it does anything else. A block out of sight costs no time.
        if (step.redraw && in_view(step.block)) {
            put_first(rest_, {wait_for_redraw()});
        }
    }

    // The safari game

    void operator()(const step::SafariBalls& step) const {
        state().set(&WorldValues::safari_balls, Natural(step.count));
    }
    void operator()(const step::SafariSteps& step) const {
        state().set(&WorldValues::safari_steps, Natural(step.steps));
    }
    void operator()(const step::SafariVisit&) const {
        // Requests are counted above the low byte of the same value that holds the steps: two of
        // them on a value of 0 make 512. SafariSteps sets the whole value and so wipes them out.
        constexpr int VISIT = 1 << 8;
        state().set(&WorldValues::safari_steps, Natural(state().values().safari_steps + VISIT));
    }

    // This is the script memory's own number, apart from the safari_balls in the world values that
    // SafariBalls sets.
    void operator()(const step::SafariAdmission& step) const { memory_.safari_balls = step.balls; }

    // People

    void operator()(const step::Walk& step) const {
        // A walk of the player shows that the scene leads somewhere, so the walks recorded so far
        // no longer speak for a patrol.
        memory_.patrol.begin_anew();
        walk_player(gen1_, step.legs, events_);
        // Asked only after the walk was begun: if no movement came of the legs, he must not be
        // left spinning.
        if (step.spins && player_movement_running(world_)) {
            world_.first.walk.spinning = true;
            world_.first.walk.spin_facing = world_.player.facing;
        }
    }
    void operator()(const step::PlayerFacing& step) const {
        if (!player_movement_running(world_)) { // else his walk decides where he looks
            world_.player.facing = step.facing & 3;
        }
    }
    // Writes one coordinate directly, without a walk or an event; the other one stays.
    void operator()(const step::PlayerCoord& step) const {
        (step.row ? world_.player.cell.y : world_.player.cell.x) = step.value;
    }
    void operator()(const step::Riding& step) const {
        // Getting off goes through walk_on_foot alone. The other modes set mode and sprite
        // together here, and whatever is not the bike gets the surfing sprite.
        if (step.mode == MovementMode::WALK) {
            walk_on_foot(world_);
            return;
        }
        world_.player.mode = step.mode;
        world_.player.sprite =
            step.mode == MovementMode::BIKE ? bike_sprite(world_) : world_.field.surf_sprite;
    }
    void operator()(const step::Toggle& step) const {
        toggle_object(gen1_, step.index, step.hidden);
    }
    void operator()(const step::Emote& step) const {
        constexpr int COMPANION = 14;
        // Without a companion the number 14 falls through to the branches below and means the map
        // object of that number.
        if (step.object == COMPANION && world_.companion) {
            world_.companion->act("emote", step.kind, companion_view(world_));
        } else if (step.object == Gen2WorldObject::PLAYER_INDEX) {
            world_.player_object->set_emote(step.kind, true, Gen1Layout::EMOTE_FRAMES);
        } else if (Gen2WorldObject* object = object_at(gen1_, step.object)) {
            object->set_emote(step.kind, true, Gen1Layout::EMOTE_FRAMES);
        }
    }
    void operator()(const step::ObjectMove& step) const { send(step.index, step.moves); }
    void operator()(const step::ObjectPath& step) const {
        // The path is worked out only now, so it starts from where the player and the object stand
        // when the step's turn comes.
        send(step.index, path_to_player(gen1_, step));
    }
    void operator()(const step::ObjectStay& step) const {
        // Whoever is told to stay, turn or walk becomes the last object; placing one or keeping
        // its position does not do this.
        memory_.last_object = step.index;
        stand_object(gen1_, step.index);
    }
    void operator()(const step::ObjectFacing& step) const {
        memory_.last_object = step.index;
        turn_object(gen1_, step.index, step.facing, events_);
    }
    void operator()(const step::ObjectPosition& step) const {
        if (const Gen2WorldObject* object = object_at(gen1_, step.index)) {
            // Changes one coordinate of a copy and hands the whole cell to place_object, so a move
            // along both axes takes two steps.
            Cell cell = object->cell;
            (step.row ? cell.y : cell.x) = step.value;
            place_object(gen1_, step.index, cell);
        }
    }
    void operator()(const step::KeepPosition& step) const {
        if (const Gen2WorldObject* object = object_at(gen1_, step.index)) {
            // There is one place for this: keeping a second object's position replaces the first.
            // If the object is missing, the earlier entry stays.
            memory_.kept_position = {step.index, object->cell};
        }
    }
    void operator()(const step::RestorePosition& step) const {
        // Restores only the object that was kept last. The entry is not cleared, so it can be
        // restored again.
        if (memory_.kept_position.index == step.index) {
            place_object(gen1_, step.index, memory_.kept_position.cell);
        }
    }
    void operator()(const step::LedWalk& step) const {
        memory_.patrol.begin_anew();
        begin_led_walk(gen1_, step.table, step.object);
    }
    void operator()(const step::Companion& step) const {
        if (world_.companion) {
            world_.companion->act(step.what, step.value, companion_view(world_));
        }
    }
    void operator()(const step::CompanionMovement& step) const {
        if (world_.companion) {
            world_.companion->start_movement(step.bytes, step.refresh);
        }
    }

    // The cable club

    void operator()(const step::LinkState& step) const {
        state().link_session.gen1_link_state = step.value;
    }
    void operator()(const step::LinkConnected& step) const {
        state().link_session.gen1_link_connected = step.set;
    }
    void operator()(const step::Cup& step) const {
        state().link_session.gen1_corvallo_cup = step.cup;
    }
    // The menu's steps are made only when this step is reached, and run before those that were
    // left.
    void operator()(const step::CupMenu&) const { put_first(rest_, cup_menu_steps(gen1_)); }
    void operator()(const step::SpecialWarp& step) const {
        enter_link_room(gen1_, step.name, events_);
    }
    void operator()(const step::BackToLinkRoom&) const {
        // Taken out during the change of map and put back afterwards, as in WarpTo, so that the
        // script goes on in the room.
        Steps rest = std::move(rest_);
        return_to_link_room(gen1_, events_);
        rest_ = std::move(rest);
    }

private:
    Gen2WorldState& state() const { return gen1_.state(); }

    void tell(ScriptEvent::What event) const {
        // The event bears the map that is current at the moment of telling, so calls before and
        // after a change of map differ.
        events_.push_back({std::move(event), world_.map->id()});
    }

    void send(int index, const std::vector<int>& moves) const {
        // Set before the walk is recorded, because the record contains this part of the memory,
        // and set even if there is no such object.
        memory_.last_object = index;
        if (const Gen2WorldObject* object = object_at(gen1_, index)) {
            // The patrol compares starting cells, so the cell is read before the walk can change
            // it.
            const Cell from = object->cell;
            walk_object(gen1_, index, moves, events_);
            // A walk that did not get under way is no evidence of a patrol and is not recorded.
            if (object->is_stepping()) {
                memory_.patrol.begin_walk(index, from, state().values(), memory_);
            }
        }
    }

    /// As the cartridge reckons it, in one row of numbers over the whole map.
    bool in_view(Cell block) const {
        constexpr int ROWS = 4, LAST_ROW = 6, BEFORE = 2;
        const int stride = world_.map->width_blocks + 2 * Gen1Layout::MAP_BORDER_BLOCKS;
        // Shifted so that the block two to the left of the player's and two above it becomes 0, 0.
        const Cell from = block - block_of(world_.player.cell) + Cell{BEFORE, BEFORE};
        const int place = from.y * stride + from.x;
        // With a stride of 16 the limit is 70: column 5 of row 4 gives 69 and is in view, column 6
        // is not. As rows run into each other, column -1 of row 2 gives 31 and counts too.
        return place >= 0 && place < ROWS * stride + LAST_ROW;
    }

    Gen1World& gen1_;
    Overworld& world_;
    ScriptMemory& memory_;
    Steps& rest_;
    std::vector<ScriptEvent>& events_;
};

} // namespace

bool is_immediate(const Gen1World& gen1, const Step& step) {
    if (const auto* wait = step.as<step::Wait>()) {
        // A wait for sound holds nobody up if the world has no way to wait for it. Waits for time
        // or movement are never immediate.
        return wait->wait.what == pending::Wait::For::SOUND && !gen1.world.wait.sound;
    }
    return !step.as<step::Text>() && !step.as<step::Button>() && !step.as<step::Choice>() &&
           !step.as<step::Ask>() && !step.as<step::GoOn>();
}

// The list must hold only what stands behind the step, and the step must not be one of its
// elements: putting steps in front would shift it while it is in use.
void carry_out(Gen1World& gen1, const Step& step, Steps& rest, std::vector<ScriptEvent>& events) {
    step.visit(Effects(gen1, rest, events));
}

void add(Steps& steps, Steps more) {
    steps.insert(steps.end(), std::make_move_iterator(more.begin()),
                 std::make_move_iterator(more.end()));
}

void put_first(Steps& steps, Steps more) {
    // The new steps keep their own order: a, b put in front of c gives a, b, c.
    steps.insert(steps.begin(), std::make_move_iterator(more.begin()),
                 std::make_move_iterator(more.end()));
}

step::Wait wait_frames(int frames, std::optional<events::Presentation> show) {
    return {{.frames = frames}, std::move(show)};
}

step::Wait wait_for_movement() {
    return {{.what = pending::Wait::For::MOVEMENT}, {}};
}

step::Wait wait_for_redraw() {
    return wait_frames(Gen1Layout::REDRAW_MAP_VIEW_FRAMES);
}

} // namespace tavrel
