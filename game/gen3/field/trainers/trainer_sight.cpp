/*
 * Finds the trainers who see the player and runs their approaches. check() goes through the
 * objects in order, and look() asks for each whether its battle is still open and whether
 * distance() and is_way_clear() let it see the player. Whoever does is put into approaching_ and
 * called_ at the same index, and into tasks_, which step() runs once a frame. start_approach()
 * sets off the one at next_, and prepare_second() moves next_ on when two have been found.
 */
#include "game/gen3/field/trainers/trainer_sight.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/core/numbers.h"
#include "game/gen3/field/places.h"

namespace tavrel {

namespace {

constexpr int LOOKS_AHEAD = 1, BURIED = 3; ///< types of trainers; others look for nobody

/// How a trainer's script begins: what kind of battle it is, and against whom.
struct Battle {
    int mode = 0, trainer = 0;
};

std::optional<Battle> battle_of(const Gen3FieldData& data, int script) {
    std::array<int, 4> head{};
    std::size_t count = 0;
    const Gen3Instruction* row = data.instruction(script);
    // The four bytes may be spread over several instructions, so they are gathered along next. A
    // script that ends earlier has no battle.
    for (; row && count < head.size(); row = data.instruction(row->next)) {
        for (std::size_t i = 0; i < row->bytes.size() && count < head.size(); ++i) {
            head[count++] = row->bytes[i];
        }
    }
    // The trainer's number has its low byte first: 44 and 1 give 44 + 256 = 300.
    return count == head.size() ? std::optional(Battle{head[1], head[2] | head[3] << 8})
                                : std::nullopt;
}

constexpr bool is_pair(int mode, Gen3Group group) {
    return mode == 4 || (group == Gen3Group::THESSOL && (mode == 6 || mode == 7));
}

} // namespace

bool Gen3TrainerSight::check(bool two_usable, const Beaten& beaten) {
    // Drops those who were called but never begun; approaches under way and reveals go on.
    std::erase_if(tasks_, [](const Approach& task) { return task->is_waiting(); });
    approaching_.clear();
    called_.clear();
    next_ = 0;
    for (Gen3Object& object : objects_.stage().objects) {
        if (!object.active ||
            (object.trainer_type != LOOKS_AHEAD && object.trainer_type != BURIED)) {
            continue;
        }
        const Sees sees = look(object, two_usable, beaten);
        // In THESSOL the search goes on after one single trainer if the player has two usable. The
        // next one found makes the size 2 and ends it, while a pair ends it at once.
        const bool room_for_another = objects_.group() == Gen3Group::THESSOL && two_usable &&
                                      sees == Sees::PLAYER && approaching_.size() == 1;
        if (sees != Sees::NOTHING && !room_for_another) {
            break;
        }
    }
    return !approaching_.empty();
}

Gen3TrainerSight::Sees Gen3TrainerSight::look(Gen3Object& trainer, bool two_usable,
                                              const Beaten& beaten) {
    const int slot = objects_.stage().slot_of(trainer);
    const int layout = objects_.camera().map().layout_id;
    const bool thessol = objects_.group() == Gen3Group::THESSOL;
    const bool on_dizazer_floor = thessol && Gen3Places::is_dizazer_floor(layout);
    const Gen3ObjectTemplate* const from = objects_.template_by_id(trainer.local_id, trainer.map);
    int script = from ? from->script : 0;
    int flag = -1;
    bool pair = false;
    // On these floors no flag tells who is beaten, so the caller's function does. Without one,
    // nobody there sees the player.
    if (on_dizazer_floor || (thessol && Gen3Places::is_virido_floor(layout))) {
        if (!beaten || beaten(slot)) {
            return Sees::NOTHING;
        }
        script = on_dizazer_floor ? -1 : script;
    } else {
        const std::optional<Battle> battle = battle_of(objects_.camera().data(), script);
        flag = battle ? BEATEN_FLAGS + battle->trainer : -1;
        if (!battle || objects_.events().flag_get(flag)) {
            return Sees::NOTHING;
        }
        // In FP a pair is not treated as one, so it comes up even if two_usable is false.
        pair = objects_.group() != Gen3Group::FP && is_pair(battle->mode, objects_.group());
    }
    const int cells = distance(trainer);
    if (cells == 0 || (pair && !two_usable)) {
        return Sees::NOTHING;
    }
    approaching_.push_back({slot, script, cells, flag});
    // called_ and tasks_ share the object: what start_approach() begins through the one, step()
    // carries on through the other.
    called_.push_back(std::make_shared<Gen3TrainerApproach>(objects_, player_, slot, cells));
    tasks_.push_back(called_.back());
    return pair && thessol ? Sees::PLAYER_AS_A_PAIR : Sees::PLAYER;
}

int Gen3TrainerSight::distance(Gen3Object& trainer) const {
    if (trainer.trainer_type == LOOKS_AHEAD) {
        return distance(trainer, trainer.facing);
    }
    // The player can lie in only one of the four straight directions, so their order does not
    // change the result.
    for (const Gen3Direction direction : {SOUTH, NORTH, WEST, EAST}) {
        if (const int cells = distance(trainer, direction); cells > 0) {
            return cells;
        }
    }
    return 0;
}

/// 0 if the trainer does not see the player that way.
int Gen3TrainerSight::distance(Gen3Object& trainer, Gen3Direction direction) const {
    const Cell way = player_.object().current - trainer.current;
    const Cell step = step_of(direction);
    // The way projected onto the direction. Looking along (0, 1), a player at (0, 3) gives 3; one
    // at (1, 3) also gives 3, but (0, 3) is not its way, so it is not seen.
    const int cells = way.x * step.x + way.y * step.y;
    if (!is_straight(direction) || way != step * cells || cells <= 0 ||
        cells > trainer.trainer_range) {
        return 0;
    }
    // From far above the camera has to see the trainer, which takes another object.
    const bool calls_down =
        objects_.group() == Gen3Group::HAWE && direction == SOUTH && trainer.trainer_range > 3;
    const bool room = std::ranges::any_of(objects_.stage().objects,
                                          [](const Gen3Object& object) { return !object.active; });
    return (room || !calls_down) && is_way_clear(trainer, direction, cells) ? cells : 0;
}

/// In Falvik and Pellisk trainers see through people and walls, but not further than they walk.
bool Gen3TrainerSight::is_way_clear(Gen3Object& trainer, Gen3Direction direction, int cells) const {
    constexpr int OUTSIDE_RANGE = 1;
    const bool fp = objects_.group() == Gen3Group::FP;
    Cell cell = trainer.current;
    // For 3 cells this tests the trainer's own cell and the two between, and leaves cell at the
    // player's. THESSOL skips the trainer's own.
    for (int i = 0; i < cells; ++i, cell = next_cell(cell, direction)) {
        if (i == 0 && objects_.group() == Gen3Group::THESSOL) {
            continue;
        }
        const int in_the_way = objects_.collision_flags_at(trainer, cell, direction);
        if ((in_the_way & (fp ? OUTSIDE_RANGE : ~OUTSIDE_RANGE)) != 0) {
            return false;
        }
    }
    // There stands the player, and nothing else may be in the way.
    const Cell range = std::exchange(trainer.movement_range, Cell());
    const Gen3Collision collision = objects_.collision_at(trainer, cell, direction);
    trainer.movement_range = range;
    return collision == Gen3Collision::OBJECT_EVENT;
}

Gen3Requests Gen3TrainerSight::start_approach() {
    Gen3Requests requests;
    // Does nothing if nobody was called or if this one has already begun.
    if (next_ < called_.size() && called_[next_]->is_waiting()) {
        called_[next_]->begin(requests);
    }
    return requests;
}

bool Gen3TrainerSight::somebody_comes() const {
    return std::ranges::any_of(
        tasks_, [](const Approach& task) { return !task->is_reveal() && !task->is_waiting(); });
}

bool Gen3TrainerSight::prepare_second() {
    // With two trainers the first call moves on to the second. The next call finds next_ at 1,
    // sets it back to 0 and returns false.
    if (approaching_.size() != 2 || next_ != 0) {
        next_ = 0;
        return false;
    }
    next_ = 1;
    objects_.unfreeze_all();
    objects_.freeze_except_player(approaching_[1].slot);
    return true;
}

Gen3Requests Gen3TrainerSight::step() {
    Gen3Requests requests;
    // New reveals go behind the older ones but before the first approach, so they are stepped
    // earlier. The iterator holds because tasks_ does not change until the insertion.
    const auto first_other =
        std::ranges::find_if(tasks_, [](const Approach& task) { return !task->is_reveal(); });
    std::vector<Approach> reveals;
    // The list is emptied as it is taken, so each entry starts only one reveal.
    for (const int slot : std::exchange(objects_.stage().buried_reveals, {})) {
        reveals.push_back(Gen3TrainerApproach::reveal(objects_, player_, slot));
    }
    tasks_.insert(first_other, reveals.begin(), reveals.end());
    for (const Approach& task : tasks_) {
        task->step(requests);
    }
    // Removed only after the loop, which must not lose elements while it runs. called_ keeps its
    // finished approaches until the next check().
    std::erase_if(tasks_, [](const Approach& task) { return task->is_over(); });
    return requests;
}

} // namespace tavrel
