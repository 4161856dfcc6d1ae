/*
 * Changes a copy of a save one operation at a time and hands it to the store on request.
 * Operations on a creature go through change(), those on the world through change_world(): both
 * look up the target, run the given work on it in place and mark the copy dirty through done() if
 * the work succeeds. Nothing is rolled back, so the work has to refuse before its first write.
 * Setters that touch what stats depend on end in reckon(). played_ keeps the world as it was
 * handed in, and set_clock() measures from it.
 */
#include "game/launcher/saves/save_editor.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/growth/evolution.h"
#include "game/growth/experience.h"
#include "game/growth/growth_habits.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_validator.h"
#include "game/world/outside/stored_player.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

namespace {

Result no_species(int species) {
    return Result::refusal(format_text("species %d is not in this cartridge cache", species));
}

Result no_item(int item) {
    return Result::refusal(format_text("item %d is not in this cartridge cache", item));
}

// Slots count from 0 in the code and from 1 in sentences, so slot 0 is called move slot 1.
Result no_move_slot(int slot) {
    return Result::refusal(format_text("there is no move slot %d", slot + 1));
}

/// A refusal of the world's own in words.
Result worded(const Result& result, const char* otherwise) {
    // The world may refuse without giving a reason. The caller's sentence then stands in, so that
    // the user is not shown an empty one.
    return result ? result
                  : Result::refusal(result.reason.empty() ? std::string(otherwise) : result.reason);
}

} // namespace

// The data must not be null, as it is dereferenced here at once. A save without a world hands over
// a default state instead.
Gen2SaveEditor::Gen2SaveEditor(const Gen2SaveData& save, std::shared_ptr<const GameData> data)
    : save_(save), played_(save.world), data_(std::move(data)) {
    follow_bc_ball_errand(*data_, save.world ? save.world->world_state : Gen2WorldState());
}

// The usual rules stand in for a save that carries none. They are static because a reference to
// them leaves the function.
const Gen2Rules& Gen2SaveEditor::rules() const {
    static const Gen2Rules USUAL;
    return save_.run_rules ? *save_.run_rules : USUAL;
}

Result Gen2SaveEditor::validate() const {
    return Gen2SaveValidator::validate(save_, *data_);
}

// A written copy is no longer dirty. After a refusal the mark stays as it was, so the changes
// still count as unsaved and commit() can be tried again.
Result Gen2SaveEditor::commit(Gen2SaveStore& store) {
    const Result written = store.save(save_, *data_);
    dirty_ = dirty_ && !written;
    return written;
}

// Ends a successful operation. The copy becomes dirty even if the new value equals the old one, as
// when set_gender() finds the wanted gender already there.
Result Gen2SaveEditor::done() {
    dirty_ = true;
    return Result::success();
}

// Party slots are checked against the party's size here, so a default MonPlace, with slot -1,
// gives null. The pointer aims into the copy itself: after a party member is removed or moved, the
// same place can hold another creature.
const Gen2SaveMon* Gen2SaveEditor::mon(MonPlace place) const {
    if (place.box == MonPlace::PARTY) {
        return place.slot >= 0 && place.slot < std::ssize(save_.party)
                   ? &save_.party[static_cast<std::size_t>(place.slot)]
                   : nullptr;
    }
    return has_box(place.box) ? save_.boxes[static_cast<std::size_t>(place.box)].at(place.slot)
                              : nullptr;
}

bool Gen2SaveEditor::has_box(int box) const {
    // The first generation has its own number of boxes. A box beyond the game's number still
    // counts while somebody lies in it, so that its creatures can be reached and removed. The
    // check against Gen2SaveData::BOX_COUNT has to come before the index into boxes.
    const int of_game =
        data_->generation() == RomRegistry::GEN1 ? Gen1Layout::BOX_COUNT : Gen2SaveData::BOX_COUNT;
    return box >= 0 &&
           (box < of_game || (box < Gen2SaveData::BOX_COUNT &&
                              save_.boxes[static_cast<std::size_t>(box)].occupied_count() > 0));
}

// Gender is not stored but follows from species and DVs, so set_species() and set_dvs() can change
// it as well. Games without genders give NONE for every creature.
Gender Gen2SaveEditor::gender_of(const Gen2SaveMon& mon) const {
    return GrowthHabits::of(*data_).have_genders
               ? BattleMon::gender_for(*data_, mon.species, mon.dvs)
               : Gender::NONE;
}

// Runs the work on the creature at the place, in the copy itself. The work returns a Result; a
// refusal is passed on and leaves the dirty mark alone.
template <typename Change>
Result Gen2SaveEditor::change(MonPlace place, Change&& work) {
    // mon() adds the const for outside callers. The save is not const in this function, so the
    // cast may take it away again.
    auto* const found = const_cast<Gen2SaveMon*>(mon(place));
    if (!found) {
        return Result::refusal("no Mirelk is selected");
    }
    const Result changed = work(*found);
    return changed ? done() : changed;
}

// The counterpart of change() for the world. Work that needs more than the world state, such as
// the player's position or the clock, ignores the argument and reaches for save_ itself, relying
// on the check for a world made here.
template <typename Change>
Result Gen2SaveEditor::change_world(Change&& work) {
    if (!save_.world) {
        return Result::refusal("this save has no world state to edit");
    }
    const Result changed = work(save_.world->world_state);
    return changed ? done() : changed;
}

// The player.

Result Gen2SaveEditor::set_player_name(std::string_view name) {
    // Trimming comes first, so a name of nothing but blanks is refused as empty. The limit then
    // applies to the length in the game's own text encoding, while set_label() counts characters.
    const std::string wanted = trimmed(name);
    if (wanted.empty()) {
        return Result::refusal("the player name cannot be empty");
    }
    if (Gen2Text::encoded_length(wanted) > Gen2SaveData::MAX_PLAYER_NAME) {
        return Result::refusal(
            format_text("the player name is at most %d characters", Gen2SaveData::MAX_PLAYER_NAME));
    }
    save_.player_name = wanted;
    return done();
}

// Unlike the player's name, the label may be empty.
Result Gen2SaveEditor::set_label(std::string_view label) {
    const std::string wanted = trimmed(label);
    if (character_count(wanted) > Gen2SaveData::MAX_LABEL) {
        return Result::refusal(
            format_text("the slot name is at most %d characters", Gen2SaveData::MAX_LABEL));
    }
    save_.label = wanted;
    return done();
}

// Creatures.

Gen2SaveEditor::Added Gen2SaveEditor::add(int box, int species, int level) {
    const bool into_party = box == MonPlace::PARTY;
    if (!into_party && !has_box(box)) {
        return {Result::refusal(format_text("there is no box %d", box + 1)), {}};
    }
    if (into_party && std::ssize(save_.party) >= Gen2SaveData::MAX_PARTY) {
        return {Result::refusal("the party is full"), {}};
    }
    // The level is brought into range before the creature is made, because the moves are looked up
    // by level too.
    level = std::clamp(level, 1, Gen2Experience::MAX_LEVEL);
    const auto battler = BattleMon::create(*data_, rules(), species, level,
                                           data_->creatures().moves_at_level(species, level));
    // A species that the data does not know yields no battler, and the copy is still untouched at
    // this point.
    if (!battler) {
        return {no_species(species), {}};
    }
    Gen2SaveMon mon = SaveBattleAdapter::from_battle_mon(*battler);
    mon.nickname = data_->creatures().species(species).name;
    // Name and ID are copied as they are now. A later set_player_name() does not rename the
    // trainer of creatures added before.
    mon.original_trainer = save_.player_name;
    mon.ot_id = save_.player_id;
    // The party's size before the push is the index of the new member: with three in the party it
    // gets slot 3. For a box this value is replaced by the slot that put() returns.
    MonPlace place{box, static_cast<int>(save_.party.size())};
    if (into_party) {
        save_.party.push_back(mon);
    } else {
        mon.stats.reset();
        place.slot = save_.boxes[static_cast<std::size_t>(box)].put(mon);
        // A negative slot means that the box had no room. This has to be known before the species
        // is noted as owned, or a refusal would leave a trace.
        if (place.slot < 0) {
            return {Result::refusal(format_text("box %d is full", box + 1)), {}};
        }
    }
    save_.note_owned(mon);
    return {done(), place};
}

Result Gen2SaveEditor::remove(MonPlace place) {
    if (place.box == MonPlace::PARTY) {
        if (!mon(place)) {
            return Result::refusal(format_text("there is no party member %d", place.slot + 1));
        }
        // The members behind the removed one move up by a slot, so a MonPlace kept for one of them
        // then points to its neighbour. mon() has checked the range, which erase() does not do.
        save_.party.erase(save_.party.begin() + place.slot);
        return done();
    }
    if (!has_box(place.box)) {
        return Result::refusal(format_text("there is no box %d", place.box + 1));
    }
    if (!save_.boxes[static_cast<std::size_t>(place.box)].take(place.slot)) {
        return Result::refusal("that box slot is empty");
    }
    return done();
}

// Takes one member out and puts it in at the new position, while those between shift by one. With
// A B C D, moving 0 to 2 gives B C A D, and moving 2 to 0 gives C A B D. Equal positions change
// nothing.
Result Gen2SaveEditor::move_party_member(int from, int to) {
    if (!mon({.slot = from}) || !mon({.slot = to})) {
        return Result::refusal("that party position does not exist");
    }
    const auto party = save_.party.begin();
    from < to ? std::rotate(party + from, party + from + 1, party + to + 1)
              : std::rotate(party + to, party + from, party + from + 1);
    return done();
}

/// Boxed creatures keep no stats. Health is never given, only taken.
void Gen2SaveEditor::reckon(Gen2SaveMon& mon, MonPlace place) const {
    if (place.box == MonPlace::PARTY) {
        calc_stats(mon, *data_);
    } else {
        mon.stats.reset();
    }
    // This follows the stats, so that the limit is the new one. With a new maximum of 35, a
    // creature at 40 drops to 35, while one at 20 stays at 20.
    mon.hp = std::min(mon.hp, max_hp(mon, *data_));
}

// Experience is set to the total that belongs to the level, so progress towards the next one is
// lost. It depends on the species' growth rate, which is why set_species() writes the species
// first.
void Gen2SaveEditor::level_again(Gen2SaveMon& mon, int level) const {
    mon.level = std::clamp(level, 1, Gen2Experience::MAX_LEVEL);
    mon.exp = Gen2Experience::total_exp_at(data_->creatures().species(mon.species).growth_rate,
                                           mon.level, rules());
}

Result Gen2SaveEditor::set_species(MonPlace place, int species) {
    return change(place, [&](Gen2SaveMon& mon) {
        // A record with number 0 stands for a species that the data does not have. The same test
        // serves for items and moves below.
        if (data_->creatures().species(species).number == 0) {
            return no_species(species);
        }
        // The nickname is worked out while mon.species is still the old one, as both species are
        // needed for it. Moves, DVs and the held item are left as they are.
        mon.nickname =
            Gen2Evolution::nickname_after_evolution(*data_, mon.nickname, mon.species, species);
        mon.species = species;
        level_again(mon, mon.level);
        reckon(mon, place);
        save_.note_owned(mon);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_level(MonPlace place, int level) {
    return change(place, [&](Gen2SaveMon& mon) {
        // The level is refused out of range here, whereas add() clamps it. The moves are not
        // replaced by those of the new level.
        if (level < 1 || level > Gen2Experience::MAX_LEVEL) {
            return Result::refusal(format_text("level is 1 to %d", Gen2Experience::MAX_LEVEL));
        }
        level_again(mon, level);
        reckon(mon, place);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_move(MonPlace place, int slot, int move) {
    return change(place, [&](Gen2SaveMon& mon) {
        if (slot < 0 || slot >= Gen2SaveMon::MAX_MOVES) {
            return no_move_slot(slot);
        }
        // Moves lie without gaps from slot 0 on. Clearing slot 1 of A B C D leaves A - C D, and
        // the swaps carry the hole to the end: A C - D, then A C D -.
        if (move == NO_MOVE) {
            ::tavrel::set_move(mon, *data_, slot, NO_MOVE);
            for (int next = slot; next + 1 < Gen2SaveMon::MAX_MOVES; ++next) {
                mon.swap_move_slots(next, next + 1);
            }
            return Result::success();
        }
        if (data_->moves().move(move).number == 0) {
            return Result::refusal(format_text("move %d is not in this cartridge cache", move));
        }
        // A move may only follow a filled slot, or there would be a gap. With one move known, slot
        // 2 is refused with "fill move slot 2 first", which is index 1 in the code.
        if (slot > 0 && mon.moves[static_cast<std::size_t>(slot - 1)] == NO_MOVE) {
            return Result::refusal(format_text("fill move slot %d first", slot));
        }
        ::tavrel::set_move(mon, *data_, slot, move);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_pp(MonPlace place, int slot, int pp) {
    return change(place, [&](Gen2SaveMon& mon) {
        if (slot < 0 || slot >= Gen2SaveMon::MAX_MOVES) {
            return no_move_slot(slot);
        }
        if (mon.moves[static_cast<std::size_t>(slot)] == NO_MOVE) {
            return Result::refusal("that move slot is empty");
        }
        // The limit is that of the move now in this slot, so a move has to be set before its PP.
        mon.pp[static_cast<std::size_t>(slot)] = std::clamp(pp, 0, max_pp(mon, *data_, slot));
        return Result::success();
    });
}

Result Gen2SaveEditor::set_hp(MonPlace place, int hp) {
    return change(place, [&](Gen2SaveMon& mon) {
        mon.hp = std::clamp(hp, 0, max_hp(mon, *data_));
        return Result::success();
    });
}

Result Gen2SaveEditor::set_status(MonPlace place, int status) {
    return change(place, [&](Gen2SaveMon& mon) {
        // A status is a combination and not an amount, so there is no nearest value to bring it
        // to, and one that the validator rejects is refused.
        if (!Gen2SaveValidator::is_valid_status(status)) {
            return Result::refusal("that status combination cannot exist");
        }
        mon.status = status;
        return Result::success();
    });
}

Result Gen2SaveEditor::set_dvs(MonPlace place, int attack, int defense, int speed, int special) {
    return change(place, [&](Gen2SaveMon& mon) {
        mon.dvs = Gen2Stats::pack_dvs(attack, defense, speed, special);
        // Stats depend on DVs, so a party member gets new ones, and health is cut if the maximum
        // has dropped.
        reckon(mon, place);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_gender(MonPlace place, Gender gender) {
    return change(place, [&](Gen2SaveMon& mon) {
        if (gender_of(mon) == gender) {
            return Result::success();
        }
        const int attack = Gen2Stats::attack_dv(mon.dvs);
        // Searches outwards from the present attack DV and leaves the other three alone. From 9 it
        // tries 8, 10, 7, 11 and so on, so the first hit is the nearest one, and the lower one
        // wins a tie.
        for (int distance = 1; distance <= Gen2Stats::MAX_DV; ++distance) {
            for (const int wanted : {attack - distance, attack + distance}) {
                Gen2SaveMon other = mon;
                other.dvs = Gen2Stats::pack_dvs(wanted, Gen2Stats::defense_dv(mon.dvs),
                                                Gen2Stats::speed_dv(mon.dvs),
                                                Gen2Stats::special_dv(mon.dvs));
                // The range is tested first, so that gender_of() is not asked about a DV that does
                // not exist. Near the ends of the range one side drops out and the other goes on.
                if (wanted >= 0 && wanted <= Gen2Stats::MAX_DV && gender_of(other) == gender) {
                    mon.dvs = other.dvs;
                    reckon(mon, place);
                    return Result::success();
                }
            }
        }
        // Comes here when no attack DV gives the wanted gender, as with a species that has just
        // one.
        return Result::refusal("this species cannot be " +
                               std::string(BattleMon::gender_name(gender)));
    });
}

Result Gen2SaveEditor::set_stat_exp(MonPlace place, std::string_view stat, int value) {
    using Exp = Gen2SaveMon::StatExp;
    // Maps each name to the field that it stands for, so that one loop serves all five. Names must
    // match exactly.
    static constexpr std::pair<std::string_view, int Exp::*> STATS[] = {{"hp", &Exp::hp},
                                                                        {"attack", &Exp::attack},
                                                                        {"defense", &Exp::defense},
                                                                        {"speed", &Exp::speed},
                                                                        {"special", &Exp::special}};
    return change(place, [&](Gen2SaveMon& mon) {
        for (const auto& [name, field] : STATS) {
            if (name == stat) {
                mon.stat_exp.*field = std::clamp(value, 0, Gen2Stats::MAX_STAT_EXP);
                reckon(mon, place);
                return Result::success();
            }
        }
        return Result::refusal("there is no " + std::string(stat) + " stat experience");
    });
}

Result Gen2SaveEditor::set_held_item(MonPlace place, int item) {
    return change(place, [&](Gen2SaveMon& mon) {
        // Item 0 means that nothing is held, so it is not looked up.
        if (item != 0 && data_->items().item(item).number == 0) {
            return no_item(item);
        }
        // A letter belongs to the item that carries it and goes when the item changes. Setting the
        // same item again keeps it.
        if (mon.item != item) {
            mon.mail.reset();
        }
        mon.item = item;
        return Result::success();
    });
}

Result Gen2SaveEditor::set_nickname(MonPlace place, std::string_view nickname) {
    return change(place, [&](Gen2SaveMon& mon) {
        mon.nickname = trimmed(nickname);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_happiness(MonPlace place, int happiness) {
    return change(place, [&](Gen2SaveMon& mon) {
        mon.happiness = std::clamp(happiness, 0, MAX_HAPPINESS);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_is_egg(MonPlace place, bool egg) {
    return change(place, [&](Gen2SaveMon& mon) {
        mon.is_egg = egg;
        return Result::success();
    });
}

// The world.

Result Gen2SaveEditor::set_item_quantity(int item, int quantity) {
    return change_world([&](Gen2WorldState& world) -> Result {
        const int held = world.item_quantity(item);
        // An unknown item can still be set to 0, so that one already in the save can be taken out.
        if (quantity > 0 && data_->items().item(item).number == 0) {
            return no_item(item);
        }
        // The quantity is the wanted total, but the pack is asked about the increase alone: from 3
        // to 10 it checks for 7 more. Lowering needs no room and skips the check.
        if (quantity > held) {
            const auto received =
                Gen2WorldPack::receive_check(*data_, world.values().items, item, quantity - held);
            if (!received) {
                return worded(received, "that item quantity was refused");
            }
        }
        ChangeSet changes;
        changes.items.set(item, quantity);
        return worded(world.apply_changes(changes), quantity == 0
                                                        ? "that item was not removed"
                                                        : "that item quantity was refused");
    });
}

Result Gen2SaveEditor::set_money(int account, int balance) {
    return change_world([&](Gen2WorldState& world) {
        ChangeSet changes;
        // The balance is clamped, but the account is passed on as it is, and the world decides
        // whether to accept the change.
        changes.money.set(account, std::clamp(balance, 0, MAX_MONEY));
        return worded(world.apply_changes(changes), "that balance was refused");
    });
}

Result Gen2SaveEditor::set_coins(int balance) {
    return change_world([&](Gen2WorldState& world) {
        ChangeSet changes;
        changes.coins = std::clamp(balance, 0, MAX_COINS);
        return worded(world.apply_changes(changes), "that balance was refused");
    });
}

Result Gen2SaveEditor::set_event_flag(int flag, bool on) {
    return change_world([&](Gen2WorldState& world) {
        // A wrong number is refused instead of clamped, since -1 brought to 0 would change another
        // flag.
        if (flag < 0) {
            return Result::refusal("an event flag number is not negative");
        }
        world.set_event_flag(flag, on);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_engine_flag(int flag, bool on) {
    return change_world([&](Gen2WorldState& world) {
        if (flag < 0) {
            return Result::refusal("an engine flag number is not negative");
        }
        world.set_engine_flag(flag, on);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_seen_species(int species, bool seen) {
    return change_world([&](Gen2WorldState& world) {
        if (data_->creatures().species(species).number == 0) {
            return no_species(species);
        }
        // Whatever was caught has also been seen, so taking back the seen mark clears the caught
        // mark first.
        if (!seen) {
            set_species_caught(world, species, false);
        }
        set_species_seen(world, species, seen);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_caught_species(int species) {
    return change_world([&](Gen2WorldState& world) {
        if (data_->creatures().species(species).number == 0) {
            return no_species(species);
        }
        set_species_caught(world, species);
        return Result::success();
    });
}

Result Gen2SaveEditor::register_owned() {
    // The work writes through save_ and not through its argument. It still goes through
    // change_world(), to be refused without a world and to mark the copy dirty.
    return change_world([&](Gen2WorldState&) {
        save_.note_all_owned();
        return Result::success();
    });
}

Result Gen2SaveEditor::set_player_position(MapId map, Cell cell) {
    return change_world([&](Gen2WorldState&) {
        const Gen2WorldMap* const there = data_->maps().world_map(map.group, map.number);
        if (!there) {
            return Result::refusal(
                format_text("map %d/%d is not in this cartridge cache", map.group, map.number));
        }
        // Cells count from 0, so a map that is 20 wide takes x from 0 to 19.
        if (cell.x < 0 || cell.y < 0 || cell.x >= there->collision_width ||
            cell.y >= there->collision_height) {
            return Result::refusal(
                format_text("that cell is outside map %d/%d", map.group, map.number));
        }
        move_stored_player(*data_, *save_.world, map, cell);
        return Result::success();
    });
}

Result Gen2SaveEditor::set_clock(int day, int hour, int minute, std::int64_t now) {
    return change_world([&](Gen2WorldState&) {
        using Clock = Gen2WorldClock;
        constexpr std::int64_t DAY_SECONDS = 24 * 3600;
        // Steps forward from one day to another on a circle: from 5 to 2 in a week of 7 is (2 - 5
        // + 7) % 7 = 4. It needs from to be below round, or the result could be negative.
        const auto days_to = [](int day, int from, int round) {
            return (day - from + round) % round;
        };
        Gen2WorldSnapshot& world = *save_.world;
        // Reckons from the world as it was handed in and not from the edited copy, so setting the
        // clock twice does not add up the skipped days. played_ holds a world whenever save_ does,
        // as both came from the same save.
        const WorldTime shown = Clock::catch_up(*played_, now).time;
        day = std::clamp(day, 0, Clock::DAYS_PER_WEEK - 1);
        // The game has yet to live through the days since it was saved, and through those that are
        // skipped here: only then does what lasts a day come to its end. So they stay before it.
        const int days = days_to(shown.cur_day, played_->world_cur_day, Clock::CUR_DAY_WRAP) +
                         days_to(day, shown.day, Clock::DAYS_PER_WEEK);
        // Sets the weekday back by the days still to be lived through. If 3 days have passed since
        // the save, it is now day 2 and day 5 is wanted, days is 3 + 3 = 6 and the stored day is
        // (5 - 6 + 7) % 7 = 6. Six days on from there is day 5 again.
        world.world_day = days_to(day, days % Clock::DAYS_PER_WEEK, Clock::DAYS_PER_WEEK);
        world.world_hour = std::clamp(hour, 0, Clock::HOURS_PER_DAY - 1);
        world.world_minute = std::clamp(minute, 0, Clock::MINUTES_PER_HOUR - 1);
        // The stamp lies the same number of whole days before now, so catching up to now arrives
        // at the wanted day, hour and minute.
        world.world_clock_stamp = static_cast<double>(now - days * DAY_SECONDS);
        return Result::success();
    });
}

} // namespace tavrel
