/*
 * Follows the cartridge's scripts command by command and works out which conditions hold wherever
 * a command can be reached. The ways in from maps and phone give the first locations their origins
 * and conditions; walk() takes waiting locations, decodes them once and passes what is known on to
 * their successors. merge() keeps just what holds on all the ways from one origin and queues a
 * location again when its state changed. build() does this a second time if the first walk shows
 * that some facts imply others. Afterwards the finished states answer what must hold at a command,
 * and on which map or cell its script began.
 */
#include "game/world/catalogue/script_flow.h"

#include <algorithm>
#include <array>

#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/import/layout/shared_content.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/state/battle_tower.h"

namespace tavrel {

namespace {

using Kind = Condition::Kind;

constexpr int LAST_TEMPORARY_FLAG = 7; ///< cleared whenever a map is loaded
constexpr int VAR_BADGES = 7;
constexpr int SPECIAL_BATTLE_TOWER_ACTION = 134;
constexpr int SPECIAL_PHONE_CALLS = 32;

// Jumps and calls whose address lies in the bank of the script itself; the far ones bring their
// own bank and are handled apart in decode.
constexpr std::string_view JUMPS[] = {"scall",   "sjump",       "iftrue",    "iffalse",
                                      "ifequal", "ifnotequal",  "ifgreater", "ifless",
                                      "sdefer",  "stopandsjump"};

bool is_temporary(int event_flag) {
    return event_flag >= 0 && event_flag <= LAST_TEMPORARY_FLAG;
}

// What is learned on the way that jumps and on the one that goes on behind it; an empty condition
// says nothing.
struct Answers {
    Condition jump, next;
};

/// What a test followed by a jump says of the two ways on; nothing if it says nothing.
std::optional<Answers> answers_of(const ScriptCommand& test, const ScriptCommand& jump) {
    const bool if_true = jump.name == "iftrue", if_false = jump.name == "iffalse";
    if (const Condition asked = asked_by(test)) {
        // A temporary flag tells nothing lasting about the story. The test is then read as a plain
        // command and both ways of its jump stay open.
        if ((!if_true && !if_false) || (asked.kind() == Kind::EVENT && is_temporary(test.flag))) {
            return std::nullopt;
        }
        return if_true ? Answers{asked, !asked} : Answers{!asked, asked};
    }
    if (test.name == "special") {
        // Just the way on which the special answered yes learns something; the other gets an empty
        // condition.
        const Condition yes(Kind::SPECIAL, test.value);
        const bool ball_available = test.value == SPECIAL_BATTLE_TOWER_ACTION &&
                                    jump.name == "ifequal" &&
                                    jump.value == Gen2BattleTower::BC_BALL_AVAILABLE;
        return if_true || ball_available ? std::optional(Answers{yes, {}})
               : if_false                ? std::optional(Answers{{}, yes})
                                         : std::nullopt;
    }
    if (test.name == "readvar" && test.value == VAR_BADGES) {
        // BADGES with a number means at least that many. After "ifgreater 7" the jump knows 8
        // badges and the other way fewer than 8; after "ifless 8" it is the reverse. "ifequal 8"
        // tells the jump of at least 8, but the other way nothing, as there may be more or fewer.
        const Condition more(Kind::BADGES, jump.value + 1), as_many(Kind::BADGES, jump.value);
        return jump.name == "ifgreater" ? std::optional(Answers{more, !more})
               : jump.name == "ifless"  ? std::optional(Answers{!as_many, as_many})
               : jump.name == "ifequal" ? std::optional(Answers{as_many, {}})
                                        : std::nullopt;
    }
    return std::nullopt;
}

} // namespace

// The condition that a yes would confirm; empty, and so false, for a command that is not one of
// these tests.
Condition asked_by(const ScriptCommand& command) {
    return command.name == "checkevent"  ? Condition(Kind::EVENT, command.flag)
           : command.name == "checkflag" ? Condition(Kind::ENGINE, command.flag)
           : command.name == "checkitem" ? Condition(Kind::ITEM, command.value)
                                         : Condition();
}

Gen2WorldScriptFlow Gen2WorldScriptFlow::build(const GameData& data, MapId start) {
    Gen2WorldScriptFlow flow(data, start, {});
    Implications implied = flow.implications();
    if (!implied.empty()) {
        // The whole walk is done anew, because merging into a known origin can take conditions
        // away but not add them; the implied ones have to be there from the start.
        flow = Gen2WorldScriptFlow(data, start, std::move(implied));
    }
    return flow;
}

// The implications must be in place before the first entry, as merge already uses them.
Gen2WorldScriptFlow::Gen2WorldScriptFlow(const GameData& data, MapId start, Implications implied)
    : data_(&data),
      start_(start),
      quenloe_(data.is_quenloe_profile()),
      implied_(std::move(implied)) {
    enter_all();
    walk();
}

// Ways in

void Gen2WorldScriptFlow::enter_all() {
    for (const Gen2WorldMap& map : data_->maps().world_maps()) {
        enter_map(map);
    }
    enter_phone();
}

void Gen2WorldScriptFlow::enter_map(const Gen2WorldMap& map) {
    const int bank = map.events.bank;
    for (const ObjectEvent& object : map.events.objects) {
        const Origin here{{map.id(), object.cell}};
        const int flag = hiding_flag(object);
        // An object with a hiding flag is there while the flag is clear, so its script begins with
        // the negated event. Without such a flag nothing is known.
        const Conditions shown =
            flag < 0 ? Conditions() : Conditions{!Condition(Kind::EVENT, flag)};
        if (object.object_type == SharedContent::OBJECTTYPE_SCRIPT) {
            enter(bank, object.script, shown, here);
        } else if (object.object_type == SharedContent::OBJECTTYPE_TRAINER && object.trainer) {
            enter(bank, object.trainer->after_script, shown, here);
            if (object.trainer->event_flag >= 0) {
                // This flag comes from the trainer's record and not from a script command, so it
                // is kept for implications to count beside the commands' facts.
                trainers_.push_back(
                    {Condition(Kind::EVENT, object.trainer->event_flag), shown, here.place});
            }
        }
    }
    for (const BackgroundEvent& event : map.events.bg_events) {
        const Origin here{{map.id(), event.cell}};
        if (event.type <= BackgroundEvent::LEFT) {
            enter(bank, event.script, {}, here);
        } else if (event.type == BackgroundEvent::IF_SET ||
                   event.type == BackgroundEvent::IF_NOT_SET) {
            // Here the address leads to a row of four bytes, the flag and then the script's
            // address, both with the low byte first. The bytes 34 01 00 50 give flag 0x0134 and
            // address 0x5000. A shorter row is passed over.
            const ByteView row = data_->maps().world_script(bank, event.script);
            if (row.size() >= 4) {
                const Condition set(Kind::EVENT, row[0] | row[1] << 8);
                enter(bank, row[2] | row[3] << 8,
                      {event.type == BackgroundEvent::IF_SET ? set : !set}, here);
            }
        }
    }
    for (const CoordEvent& event : map.events.coord_events) {
        enter(bank, event.script, {Condition::scene(map.id(), event.scene)},
              {{map.id(), event.cell}});
    }
    // Scene scripts and callbacks may have a bank of their own; without one, that of the map's
    // events serves.
    const int own_bank = map.scripts.bank > 0 ? map.scripts.bank : bank;
    for (const MapScripts::Scene& scene : map.scripts.scenes) {
        enter(own_bank, scene.script, {Condition::scene(map.id(), scene.id)},
              {StoryPlace{map.id()}});
    }
    for (const MapScripts::Callback& callback : map.scripts.callbacks) {
        // The mark as a callback matters in implications, where those of the start map are treated
        // apart.
        enter(own_bank, callback.script, {}, {StoryPlace{map.id()}, true});
    }
}

// A call is not tied to a place, so its scripts begin with an empty origin and no conditions.
void Gen2WorldScriptFlow::enter_phone() {
    const FacilityData& facilities = data_->facilities();
    const auto enter_call = [this](const std::optional<BankedAddress>& script) {
        if (script) {
            enter(script->bank, script->address, {}, {});
        }
    };
    for (int i = 0; i < facilities.phone_contact_count(); ++i) {
        enter_call(facilities.phone_contact(i)->caller_script);
        enter_call(facilities.phone_contact(i)->callee_script);
    }
    for (int i = 0; i < SPECIAL_PHONE_CALLS; ++i) {
        const SpecialPhoneCall* call = facilities.special_phone_call(i);
        if (!call) {
            // The list of special calls ends at the first one missing.
            break;
        }
        enter_call(call->script);
    }
}

// An address entered before keeps its location and gets the new origin merged in. One that has no
// bytes to read is dropped.
void Gen2WorldScriptFlow::enter(int bank, int address, Conditions conditions,
                                const Origin& origin) {
    if (bank < 0 || address <= 0) {
        return;
    }
    Location* location = known(bank, address);
    if (!location) {
        location = place(bank, address, data_->maps().world_script(bank, address), 0);
    }
    if (location) {
        merge(*location, {{number_of(origin), std::move(conditions)}});
    }
}

// Equal origins share a number, so that merge can find what is already known from there.
int Gen2WorldScriptFlow::number_of(const Origin& origin) {
    const auto [found, added] =
        origin_numbers_.try_emplace(origin, static_cast<int>(origins_.size()));
    if (added) {
        origins_.push_back(origin);
    }
    return found->second;
}

// The walk

void Gen2WorldScriptFlow::walk() {
    // The last location queued is taken first. The walk ends when nothing waits or after
    // MAX_STEPS, whichever comes first.
    for (int step = 0; step < MAX_STEPS && !waiting_.empty(); ++step) {
        Location& location = *waiting_.back();
        waiting_.pop_back();
        // Cleared before the successors are served, so that a loop leading back here can queue the
        // location again.
        location.waits = false;
        if (!location.command) {
            decode(location);
        }
        for (const Successor& next : location.next) {
            // Gathered in full before merging, because a command can lead to itself and merge
            // would then change the state that is being read.
            Incoming incoming;
            for (const auto& [origin, known] : location.state) {
                // An origin that knows the opposite cannot take this way: one that knows event 50
                // is set does not follow the branch where it is clear. If no origin is left, the
                // target stays as it was.
                if (next.test && holds(known, !next.test)) {
                    continue;
                }
                Conditions carried = known;
                if (location.forgotten) {
                    // The command has just written this flag, so what was known of it no longer
                    // counts, whether set or clear. The new value is not added here.
                    std::erase_if(carried, [&](Condition condition) {
                        return condition.positive() == location.forgotten;
                    });
                }
                if (next.test) {
                    add_once(carried, next.test);
                }
                incoming.emplace_back(origin, std::move(carried));
            }
            if (!incoming.empty()) {
                merge(*next.to, incoming);
            }
        }
    }
}

// Conditions from one origin are intersected: if {A, B} was known and {A, C} arrives, {A} remains
// and the location is queued again. Sets of different origins stay apart until there are too many
// of them.
void Gen2WorldScriptFlow::merge(Location& location, const Incoming& incoming) {
    Incoming& state = location.state;
    bool changed = state.empty();
    const bool collapsed = state.size() == 1 && state.front().first == ANYWHERE;
    for (const auto& [from, conditions] : incoming) {
        // Once collapsed to ANYWHERE, a state stays that way and takes in whatever arrives under
        // that number.
        const int origin = collapsed ? ANYWHERE : from;
        Conditions set = closed(conditions);
        const auto known = std::ranges::find(state, origin, &Incoming::value_type::first);
        if (known == state.end()) {
            state.emplace_back(origin, std::move(set));
            changed = true;
        } else if (intersect(known->second, set)) {
            changed = true;
        }
    }
    const bool from_anywhere =
        std::ranges::find(state, ANYWHERE, &Incoming::value_type::first) != state.end();
    // Too many origins, or ANYWHERE beside others, become one entry with what they have in common.
    // {A, B} from one and {A} from another leave {A}.
    if (!collapsed && (state.size() > MAX_ORIGINS || (from_anywhere && state.size() > 1))) {
        Conditions common = std::move(state.front().second);
        for (std::size_t i = 1; i < state.size(); ++i) {
            intersect(common, state[i].second);
        }
        state = {{ANYWHERE, std::move(common)}};
        changed = true;
    }
    // The waits flag keeps a location from standing in the queue twice.
    if (changed && !location.waits) {
        location.waits = true;
        waiting_.push_back(&location);
    }
}

// One step is enough, since implications has already followed the chains.
Conditions Gen2WorldScriptFlow::closed(const Conditions& set) const {
    Conditions all = set;
    if (implied_.empty()) {
        return all;
    }
    // Goes over the set as it came, not over the copy, which grows meanwhile.
    for (const Condition condition : set) {
        if (const auto found = implied_.find(condition); found != implied_.end()) {
            for (const Condition more : found->second) {
                // What is known here weighs more: an implied condition whose opposite holds is
                // left out.
                if (!holds(all, !more)) {
                    add_once(all, more);
                }
            }
        }
    }
    return all;
}

// Runs once for a location. A command that cannot be read gets no successors, so the way ends
// there.
void Gen2WorldScriptFlow::decode(Location& location) {
    location.command = Gen2WorldScript::command_at(location.bytes, location.offset, quenloe_);
    const ScriptCommand& command = *location.command;
    if (!command) {
        return;
    }
    if (command.name == "setevent" || command.name == "clearevent") {
        // Kept as the set form for both commands; walk compares it with the positive form of each
        // known condition.
        location.forgotten = Condition(Kind::EVENT, command.flag);
    } else if (command.name == "setflag" || command.name == "clearflag") {
        location.forgotten = Condition(Kind::ENGINE, command.flag);
    }
    if (add_test(location)) {
        return;
    }
    // If a call comes back, the command after it follows with what was known before the call. What
    // the called script does is not carried back.
    if (Gen2WorldScript::continues_after(command.opcode, quenloe_)) {
        lead(location, after(location, command.width));
    }
    if (std::ranges::find(JUMPS, command.name) != std::end(JUMPS)) {
        lead(location, target(location.at.bank, command.address, &location));
    } else if (command.name == "farscall" || command.name == "farsjump") {
        // No source is passed, for its bytes lie in the calling script's bank.
        lead(location, target(command.bank, command.address, nullptr));
    } else if (command.name == "jumpstd" || command.name == "callstd") {
        lead(location, standard_script(command.address));
    }
}

/// A test and the jump after it are one branch whose two ways know the answer.
bool Gen2WorldScriptFlow::add_test(Location& location) {
    const ScriptCommand& test = *location.command;
    // The jump is read ahead and gets no location of its own here. A way that leads straight to it
    // from elsewhere gives it one, without the answers.
    const ScriptCommand jump =
        Gen2WorldScript::command_at(location.bytes, location.offset + test.width, quenloe_);
    const auto answers = jump ? answers_of(test, jump) : std::nullopt;
    if (!answers) {
        return false;
    }
    lead(location, target(location.at.bank, jump.address, &location), answers->jump);
    lead(location, after(location, test.width + jump.width), answers->next);
    return true;
}

// A target that could not be found is left out, and the other ways stay.
void Gen2WorldScriptFlow::lead(Location& location, Location* to, Condition test) {
    if (to) {
        location.next.push_back({to, test});
    }
}

// Finding commands

Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::known(int bank, int address) {
    const auto found = locations_.find({bank, address});
    return found == locations_.end() ? nullptr : &found->second;
}

// Callers ask known first, as this would overwrite where an existing location reads its bytes.
// Locations must keep their address while locations_ grows, since next and waiting_ point at them.
Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::place(int bank, int address, ByteView bytes,
                                                          std::int64_t offset) {
    if (offset < 0 || offset >= static_cast<std::int64_t>(bytes.size())) {
        return nullptr;
    }
    Location& location = locations_[{bank, address}];
    location.at = {bank, address};
    location.bytes = bytes;
    location.offset = offset;
    return &location;
}

// Reads on in the same bytes: from address 0x4100 at offset 0, a width of 3 leads to 0x4103 at
// offset 3. When those bytes end, the address is looked up afresh.
Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::after(const Location& location, int width) {
    const int address = location.at.address + width;
    if (Location* found = known(location.at.bank, address)) {
        return found;
    }
    Location* next = place(location.at.bank, address, location.bytes, location.offset + width);
    return next ? next : target(location.at.bank, address, nullptr);
}

// The order is a known location, a script that begins at the address, the bytes of the source, and
// at last a read at the bare address.
Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::target(int bank, int address,
                                                           const Location* source) {
    if (Location* found = known(bank, address)) {
        return found;
    }
    if (Location* script = place(bank, address, data_->maps().world_script(bank, address), 0)) {
        return script;
    }
    if (source && source->at.bank == bank) {
        // Within one bank, offsets differ as addresses do. From 0x4010 at offset 0x10, a jump to
        // 0x4002 gives offset 2; place refuses what falls outside the bytes.
        const std::int64_t offset = source->offset + address - source->at.address;
        if (Location* nearby = place(bank, address, source->bytes, offset)) {
            return nearby;
        }
    }
    return place(bank, address, data_->maps().world_script_at(bank, address), 0);
}

Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::standard_script(int index) {
    const std::optional<StandardScript> script = data_->maps().world_standard_script(index);
    if (!script || script->bank < 0 || script->data.empty()) {
        return nullptr;
    }
    Location* found = known(script->bank, script->address);
    return found ? found : place(script->bank, script->address, script->data, 0);
}

// What was found

const Gen2WorldScriptFlow::Location* Gen2WorldScriptFlow::reached(int bank, int address) const {
    const auto found = locations_.find({bank, address});
    return found == locations_.end() || found->second.state.empty() ? nullptr : &found->second;
}

// What the origins have in common. An empty set means that nothing is required, while no value
// means that the command was not reached.
std::optional<Conditions> Gen2WorldScriptFlow::conditions_at(int bank, int address) const {
    const Location* location = reached(bank, address);
    if (!location) {
        return std::nullopt;
    }
    Conditions common = location->state.front().second;
    for (const auto& [origin, conditions] : location->state) {
        intersect(common, conditions);
    }
    return common;
}

std::optional<MapId> Gen2WorldScriptFlow::map_at(int bank, int address) const {
    const Location* location = reached(bank, address);
    if (!location) {
        return std::nullopt;
    }
    const MapId map = origins_[location->state.front().first].place.map;
    const bool same = std::ranges::all_of(location->state, [&](const auto& entry) {
        // ANYWHERE fits no single map, even if its conditions are known. Its number is still used
        // as an index above, so origins_ needs an entry for it.
        return entry.first != ANYWHERE && origins_[entry.first].place.map == map;
    });
    return same ? std::optional(map) : std::nullopt;
}

std::optional<Cell> Gen2WorldScriptFlow::cell_at(int bank, int address, MapId map) const {
    const Location* location = reached(bank, address);
    // With several origins there is no one cell, even if they share the map.
    if (!location || location->state.size() != 1) {
        return std::nullopt;
    }
    const StoryPlace& place = origins_[location->state.front().first].place;
    return place.map == map && !place.whole_map() ? std::optional(place.cell) : std::nullopt;
}

/// What becomes true by the command when the script began there.
std::optional<Condition> Gen2WorldScriptFlow::fact_of(const Location& location,
                                                      const Origin& origin) const {
    if (!location.command || !*location.command) {
        return std::nullopt;
    }
    const ScriptCommand& command = *location.command;
    const MapId map = origin.place.map;
    if (command.name == "setevent" || command.name == "clearevent") {
        const Condition set(Kind::EVENT, command.flag);
        // A temporary flag is no lasting fact, so neither setting nor clearing it counts.
        return is_temporary(command.flag)   ? std::nullopt
               : command.name == "setevent" ? std::optional(set)
                                            : std::optional(!set);
    }
    if (command.name == "setflag" || command.name == "clearflag") {
        const Condition set(Kind::ENGINE, command.flag);
        return command.name == "setflag" ? set : !set;
    }
    // This command names its map itself, so it is handled before those that take the map from the
    // origin.
    if (command.name == "setmapscene") {
        return Condition::scene({command.map_group, command.map_number}, command.scene);
    }
    if (origin.place.anywhere()) {
        return std::nullopt;
    }
    if (command.name == "setscene") {
        return Condition::scene(map, command.scene);
    }
    if (command.name == "changeblock") {
        return Condition::block(map, {command.x, command.y});
    }
    // Hiding an object sets its flag and showing it clears the flag. Object 3 is index 1 in the
    // map's list; an object without a hiding flag gives no fact.
    if (command.name == "disappear" || command.name == "appear") {
        constexpr int FIRST_OBJECT = 2; // after the player and who follows
        const Gen2WorldMap* there = data_->maps().world_map(map.group, map.number);
        const int index = command.object_id - FIRST_OBJECT;
        if (there && index >= 0 && index < static_cast<int>(there->events.objects.size())) {
            if (const int flag = hiding_flag(there->events.objects[index]); flag >= 0) {
                const Condition hidden(Kind::EVENT, flag);
                return command.name == "disappear" ? hidden : !hidden;
            }
        }
    }
    return std::nullopt;
}

/// What always held where a fact came about still holds, as far as anybody can tell by the fact.
Gen2WorldScriptFlow::Implications Gen2WorldScriptFlow::implications() const {
    Implications implied;
    std::set<Condition> free;
    const auto count = [&](Condition fact, const Conditions& held) {
        // A negated fact can hold without anybody having brought it about, so nothing follows from
        // it. Scene 0 is left out likewise.
        if (fact.negated() || (fact.kind() == Kind::SCENE && fact.value() == 0)) {
            return;
        }
        Conditions known;
        // Negated conditions are dropped, as what was clear then may have been set since. The fact
        // itself goes too, so that it does not imply itself.
        std::ranges::copy_if(held, std::back_inserter(known), [&](Condition condition) {
            return !condition.negated() && condition != fact;
        });
        // The first place where the fact comes about gives the set, and the others cut it down:
        // {A, B} in one and {B} in another leave B.
        const auto [found, added] = implied.try_emplace(fact, known);
        if (!added) {
            intersect(found->second, known);
        }
    };
    for (const BeatenTrainer& trainer : trainers_) {
        count(trainer.fact, trainer.seen_while);
    }
    for (const auto& [key, location] : locations_) {
        // Asked for each origin, since a command such as setscene changes a different map's scene
        // depending on where its script began.
        for (const auto& [number, conditions] : location.state) {
            const Origin& origin = origins_[number];
            if (const auto fact = fact_of(location, origin)) {
                if (origin.callback && origin.place.map == start_) {
                    // What a callback on the start map brings about may come before the rest of
                    // the story, so its conditions prove nothing and the fact is struck out below.
                    free.insert(*fact);
                }
                count(*fact, conditions);
            }
        }
    }
    std::erase_if(implied, [&](const auto& entry) {
        return entry.second.empty() || free.contains(entry.first);
    });
    // Follows chains: if A implies B and B implies C, A gets C as well. Passes repeat until one
    // adds nothing, and there are no more of them than facts.
    for (std::size_t pass = 0; pass < implied.size(); ++pass) {
        bool added = false;
        for (auto& [fact, conditions] : implied) {
            // Goes by index because the vector grows inside the loop, which would break iterators.
            for (std::size_t i = 0; i < conditions.size(); ++i) {
                const auto further = implied.find(conditions[i]);
                if (further == implied.end()) {
                    continue;
                }
                for (const Condition more : further->second) {
                    // Keeping the fact out of its own conditions also means that further is
                    // another entry, so the list being read is not the one being added to.
                    if (more != fact && !holds(conditions, more)) {
                        conditions.push_back(more);
                        added = true;
                    }
                }
            }
        }
        if (!added) {
            break;
        }
    }
    return implied;
}

} // namespace tavrel
