/*
 * Works through the list in gen1.memory.steps until a step has to wait. It returns one result with
 * the events gathered so far and what is awaited, or nothing at all when the list ends without
 * events. The step that waits stays at the front of the list, so an answer belongs to whatever
 * stands there. answer_step takes it out, puts the steps that the answer leads to before the rest,
 * and runs on. Money window and speech flags outlive these pauses in gen1.memory, and the text is
 * closed when the list has run out.
 */
#include "game/world/gen1/step_runner.h"

#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/gen1/step_effects.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/script/script_result.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using Results = Gen1Scripts::Results;
using Events = std::vector<ScriptEvent>;

const requests::Battle* battle_of(const Step& step) {
    const auto* ask = step.as<step::Ask>();
    return ask ? ask->request.as<requests::Battle>() : nullptr;
}

// The list must not be empty. The step is moved out before it is carried out, because that may put
// new steps at the front and would disturb a reference into the list.
Step take_first(Steps& steps) {
    Step first = std::move(steps.front());
    steps.erase(steps.begin());
    return first;
}

/// What the world adds to a battle when it begins.
RuntimeRequest request_of(const Gen1World& gen1, const step::Ask& ask) {
    RuntimeRequest request{.values = ask.request};
    const auto* battle = ask.request.as<requests::Battle>();
    if (!battle) {
        return request;
    }
    // The ask is const, so a trainer's setup is copied before the two values are filled in; other
    // kinds of battle go on as they were asked for.
    if (battle->setup.kind == BattleSetup::Kind::TRAINER) {
        BattleSetup setup = battle->setup;
        setup.lone_attack = volatile_value(gen1, "gym_leader");
        setup.rival_starter = gen1.state().values().gen1_starters.rival;
        request.values = requests::Battle{std::move(setup)};
    }
    // This source goes with a battle of either kind, a standing creature's as well as a trainer's.
    ScriptRequest source;
    source.kind = ScriptKind::TRAINER;
    source.map = gen1.world.map->id();
    // In a script of its own, whoever was talked to or moved last stands by meanwhile.
    source.object_index = ask.object_index >= 0 ? ask.object_index : gen1.memory.last_object;
    request.source = std::make_shared<const ScriptRequest>(std::move(source));
    return request;
}

/// What the screen is told, and what it shows meanwhile.
class Asking {
public:
    Asking(const Gen1World& gen1, Events& events) : gen1_(gen1), events_(events) {}

    Pending operator()(const step::Text& text) const {
        return pending::Text{.text = text.text, .prompt = text.press, .at_once = text.at_once};
    }
    Pending operator()(const step::Button& button) const {
        for (const ScriptEvent::What& event : button.shown) {
            tell(event);
        }
        return pending::Button{"promptbutton"};
    }
    Pending operator()(const step::Choice& choice) const {
        return pending::Choice{
            .command = "yesorno", .text = choice.question, .printed = choice.printed};
    }
    Pending operator()(const step::Ask& ask) const { return request_of(gen1_, ask); }
    Pending operator()(const step::Wait& wait) const {
        if (wait.show) {
            tell(*wait.show);
        }
        return wait.wait;
    }
    Pending operator()(const auto&) const { return pending::Text{}; } // never waits

private:
    void tell(ScriptEvent::What event) const {
        events_.push_back({std::move(event), gen1_.world.map->id()});
    }

    const Gen1World& gen1_;
    Events& events_;
};

Results finished(Gen1World& gen1, Events events) {
    // Read on a line of its own, because || would skip the exchange when speaks is set and leave
    // the flag up for a later script.
    const bool money = std::exchange(gen1.memory.money_window, false);
    if (std::exchange(gen1.memory.speaks, false) || money) {
        events.push_back({events::TextClosed{}, gen1.world.map->id()});
    }
    if (events.empty()) {
        return {};
    }
    Results results(1);
    results.front().events = std::move(events);
    return results;
}

} // namespace

void run_immediate(Gen1World& gen1, Steps& steps, Events& events) {
    // The front is looked at afresh each time, as carry_out may have put more steps there.
    while (!steps.empty() && is_immediate(gen1, steps.front())) {
        const Step next = take_first(steps);
        carry_out(gen1, next, steps, events);
    }
}

Results run_steps(Gen1World& gen1) {
    Steps& steps = gen1.memory.steps;
    Events events;
    const auto run_to_next_wait = [&] {
        // Battles go behind everything else, and both groups keep their order: battle A, text,
        // battle B, sound becomes text, sound, battle A, battle B. It is done again after each
        // GoOn, whose steps may bring a battle along.
        std::stable_partition(steps.begin(), steps.end(),
                              [](const Step& step) { return !battle_of(step); });
        run_immediate(gen1, steps, events);
    };
    run_to_next_wait();
    while (!steps.empty() && steps.front().as<step::GoOn>()) {
        const Step next = take_first(steps);
        // The function is called now and not when the list was made, so it works from what the
        // steps before it have done. Its steps take the place of the GoOn.
        put_first(steps, next.as<step::GoOn>()->then(gen1));
        run_to_next_wait();
    }
    // Forgotten before the list is checked for its end, so that a finished script leaves nothing
    // pending.
    gen1.memory.pending.reset();
    if (steps.empty()) {
        return finished(gen1, std::move(events));
    }
    for (Gen2WorldObject& object : gen1.world.objects) {
        if (object.active && !object.deleted && object.is_stepping()) {
            object.frame = 0;
        }
    }
    Results results(1);
    ScriptResult& waiting = results.front();
    waiting.status = ScriptResult::Status::WAITING;
    // Asking can still add events through its reference, so this has to come before they are moved
    // into the result.
    waiting.pending = steps.front().visit(Asking(gen1, events));
    waiting.events = std::move(events);
    gen1.memory.pending = waiting.pending;
    if (!steps.front().as<step::Wait>()) {
        gen1.memory.patrol.begin_anew(); // the scene has led to something
    }
    // Added with |= so that a later sound or wait does not wipe out that something was said;
    // finished() needs it to close the text.
    gen1.memory.speaks |= steps.front().as<step::Text>() || steps.front().as<step::Choice>();
    return results;
}

Results run_steps(Gen1World& gen1, Steps steps) {
    gen1.memory.steps = std::move(steps);
    return run_steps(gen1);
}

Results answer_step(Gen1World& gen1, int choice, const RuntimeAnswer& answer) {
    if (gen1.memory.steps.empty()) {
        return {};
    }
    const Step answered = take_first(gen1.memory.steps);
    // NONE leaves the result of the last battle as it was. Both values are set before ask->then is
    // called below, so its steps can depend on them.
    if (answer.outcome != BattleOutcome::NONE) {
        gen1.memory.lost = answer.outcome == BattleOutcome::LOST;
        gen1.memory.battle_result = answer.battle_result.value_or(gen1_result_of(answer.outcome));
    }
    if (battle_of(answered)) {
        set_volatile(gen1, "gym_leader", 0); // the next one is a trainer like others
    }
    // Any choice but 0 counts as a no.
    if (const auto* question = answered.as<step::Choice>()) {
        put_first(gen1.memory.steps, choice == 0 ? question->yes : question->no);
    } else if (const auto* ask = answered.as<step::Ask>(); ask && ask->then) {
        Steps next = ask->then(gen1, answer); // may change the map
        put_first(gen1.memory.steps, std::move(next));
    }
    return run_steps(gen1);
}

} // namespace tavrel
