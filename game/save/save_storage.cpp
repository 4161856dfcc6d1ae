/*
 * Carries out the moves between party and boxes as small pieces of work that all run inside
 * transfer(). Each piece checks its indexes, edits the copy it is given and reports where the
 * creature was or went. transfer() does the rest in a fixed order: it validates the copy, runs the
 * work, adds the played world, lets the store write or note it, and hands the copy back. A piece
 * can therefore return a refusal at any point, even after an edit.
 */
#include "game/save/save_storage.h"

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_store.h"
#include "game/save/save_validator.h"

namespace tavrel {

namespace {

using Gen2SaveStorage::Context;
using Gen2SaveStorage::Transfer;

Transfer refusal(const char* reason) {
    return {Result::failure(reason)};
}

/// Does the work on a copy of the save, and keeps it if all goes well.
template <typename Work>
Transfer transfer(const Context& context, Work work) {
    Gen2SaveData copy = context.save;
    // Validated before the work starts, so that the indexes below meet a settled game. A game that
    // was already unsound is refused with a reason of its own.
    if (const Result valid = Gen2SaveValidator::settle_and_validate(copy, context.data); !valid) {
        return {Result{false, refusals::INVALID_SAVE, {}, valid.message}};
    }
    Transfer done = work(copy);
    if (!done) {
        return done;
    }
    if (context.world) {
        // The world goes into the copy before the store sees it, so party, boxes and world in the
        // file belong to the same moment.
        take_world(copy, *context.world);
    }
    if (context.store) {
        const bool waits = context.world && !context.at_once;
        // There are three ways to store. Without a world, or with at_once, save() writes. With a
        // world, update() writes only under the Brennock rules and otherwise just validates. If
        // the store already owes a write from before, update_later() adds this change to the debt,
        // so it is not written ahead of the rest.
        const bool with_script = waits && context.store->owes();
        const Result stored = with_script ? context.store->update_later(copy, context.data)
                              : waits     ? context.store->update(copy, context.data)
                                          : context.store->save(copy, context.data);
        if (!stored) {
            return {Result{false, refusals::SAVE_FAILED, {}, stored.message}};
        }
        // Set after save(), set after update() only under the Brennock rules, and not set after
        // update_later(). Without a store it stays false.
        done.persisted =
            !with_script && (!waits || (copy.run_rules && copy.run_rules->is_brennock()));
    }
    // copy_from leaves the reset count and save_file_exists of the played game as they are.
    context.save.copy_from(copy);
    return done;
}

bool has_member(const Gen2SaveData& save, int party_index) {
    return party_index >= 0 && party_index < static_cast<int>(save.party.size());
}

/// Why nothing can be in this slot; empty if something may.
const char* problem_of_slot(int box, int slot) {
    // Boxes run from 0 to 13 and slots from 0 to 19. Whether a creature stands in the slot is left
    // to take().
    if (box < 0 || box >= Gen2SaveData::BOX_COUNT) {
        return "invalid_box_index";
    }
    return slot < 0 || slot >= Gen2SaveBox::CAPACITY ? "invalid_box_slot" : "";
}

/// A creature that comes out of a box has grown as far as its experience says.
void join_party(Gen2SaveMon& mon, const GameData& data) {
    calc_stats(mon, data);
    boxed(mon, data);
}

bool is_list(int list) {
    return list >= Gen2SaveStorage::LOADED_PARTY && list <= Gen2SaveData::BOX_COUNT;
}

std::vector<Gen2SaveMon>& mons_of(Gen2SaveData& save, int list) {
    // List 1 is boxes[0] and list 14 is boxes[13]; is_list must have passed first, as nothing is
    // checked here.
    return list == Gen2SaveStorage::LOADED_PARTY ? save.party : save.boxes[list - 1].mons;
}

} // namespace

Transfer Gen2SaveStorage::deposit_party_to_box(const Context& context, int party_index, int box,
                                               int slot) {
    return transfer(context, [&](Gen2SaveData& save) -> Transfer {
        if (!has_member(save, party_index)) {
            return refusal("invalid_party_index");
        }
        if (save.party.size() <= 1) {
            return refusal(refusals::LAST_PARTY_MEMBER);
        }
        if (box >= Gen2SaveData::BOX_COUNT) {
            return refusal("invalid_box_index");
        }
        // Any negative number means the current box, which is why only the upper bound was checked
        // above.
        const int place = box < 0 ? int{save.current_box} : box;
        if (save.boxes[place].is_full()) {
            return refusal(box < 0 ? refusals::STORAGE_FULL : refusals::BOX_FULL);
        }
        Gen2SaveMon mon = std::move(save.party[party_index]);
        save.party.erase(save.party.begin() + party_index);
        deposited(mon, context.data);
        return {{}, false, party_index, place, save.boxes[place].put(std::move(mon), slot)};
    });
}

Transfer Gen2SaveStorage::withdraw_box_to_party(const Context& context, int box, int slot) {
    return transfer(context, [&](Gen2SaveData& save) -> Transfer {
        if (const char* problem = problem_of_slot(box, slot); *problem) {
            return refusal(problem);
        }
        if (save.party.size() >= Gen2SaveData::MAX_PARTY) {
            return refusal(refusals::PARTY_FULL);
        }
        auto mon = save.boxes[box].take(slot);
        if (!mon) {
            return refusal("empty_box_slot");
        }
        const int growth_rate = context.data.creatures().species(mon->species).growth_rate;
        // The level must be set before join_party, which works out the stats.
        mon->level = Gen2Experience::level_for_exp(growth_rate, mon->exp);
        join_party(*mon, context.data);
        save.party.push_back(std::move(*mon));
        return {{}, false, static_cast<int>(save.party.size()) - 1, box, slot};
    });
}

Transfer Gen2SaveStorage::release_party_member(const Context& context, int party_index) {
    return transfer(context, [&](Gen2SaveData& save) -> Transfer {
        if (!has_member(save, party_index)) {
            return refusal("invalid_party_index");
        }
        if (save.party.size() <= 1) {
            return refusal(refusals::LAST_PARTY_MEMBER);
        }
        save.party.erase(save.party.begin() + party_index);
        return {{}, false, party_index};
    });
}

Transfer Gen2SaveStorage::release_box_slot(const Context& context, int box, int slot) {
    return transfer(context, [&](Gen2SaveData& save) -> Transfer {
        if (const char* problem = problem_of_slot(box, slot); *problem) {
            return refusal(problem);
        }
        if (!save.boxes[box].take(slot)) {
            return refusal("empty_box_slot");
        }
        return {{}, false, -1, box, slot};
    });
}

Transfer Gen2SaveStorage::move_mon(const Context& context, int from_list, int from_index,
                                   int to_list, int to_index) {
    return transfer(context, [&](Gen2SaveData& save) -> Transfer {
        if (!is_list(from_list) || !is_list(to_list)) {
            return refusal("invalid_loaded_list");
        }
        auto& from = mons_of(save, from_list);
        auto& to = mons_of(save, to_list);
        if (from_index < 0 || from_index >= static_cast<int>(from.size())) {
            // With an empty source list, index 0 gives "invalid_source_slot" and any other index
            // "invalid_loaded_list".
            return refusal(from.empty() && from_index != 0 ? "invalid_loaded_list"
                                                           : "invalid_source_slot");
        }
        const bool to_party = to_list == LOADED_PARTY;
        // Within one list the number of creatures stays the same, so neither a full list nor a
        // single party member stands in the way.
        if (from_list != to_list) {
            const int capacity = to_party ? Gen2SaveData::MAX_PARTY : Gen2SaveBox::CAPACITY;
            if (static_cast<int>(to.size()) >= capacity) {
                return refusal("no_room_in_destination");
            }
            if (from_list == LOADED_PARTY && from.size() <= 1) {
                return refusal(refusals::LAST_PARTY_MEMBER);
            }
        }
        Gen2SaveMon mon = std::move(from[from_index]);
        from.erase(from.begin() + from_index);
        int place = to_index;
        if (from_list == to_list) {
            // Moving from 1 to before 4 removes index 1 first, so the creature that stood at 4 is
            // now at 3. Moving from 4 to 1 needs no change.
            place -= to_index > from_index; // the creatures behind it have moved up
        } else {
            to_party ? join_party(mon, context.data) : deposited(mon, context.data);
        }
        // An index past the end appends, and a negative one puts the creature first.
        to.insert(to.begin() + std::clamp(place, 0, static_cast<int>(to.size())), std::move(mon));
        return {};
    });
}

} // namespace tavrel
