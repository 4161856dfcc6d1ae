/*
 * Connects the numbered variables of scripts with the state of the running script, its request and
 * the world. Reading puts a number into run.value, writing takes it from there, and loading gets
 * it as an argument. Some changes are staged on the run first; the reads of those values look
 * there before they turn to the world, so a script sees what it has just changed. A number that a
 * function does not handle fails the run.
 */
#include "game/world/script/runtime_variables.h"

#include <algorithm>

#include "game/world/rules/world_clock.h"
#include "game/world/script/script_run.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Scripts use these numbers directly, so they are fixed one by one and must not shift. Gaps such
// as 2, 8 and 21 end in the default cases.
enum Variable {
    PARTY_COUNT = 1,
    // Can be loaded but not read: read_variable has no case for it.
    BATTLE_TYPE = 3,
    TIME_OF_DAY = 4,
    CAUGHT_COUNT = 5,
    SEEN_COUNT = 6,
    BADGES = 7,
    FACING = 9,
    HOUR = 10,
    DAY = 11,
    MAP_GROUP = 12,
    MAP_NUMBER = 13,
    GLYVANE_COUNT = 14,
    ENVIRONMENT = 15,
    BOX_SPACE = 16,
    CONTEST_MINUTES = 17,
    PLAYER_X = 18,
    PLAYER_Y = 19,
    SPECIAL_PHONE_CALL = 20,
    NUTRELLE_QUANTITY = 22,
    CALLER = 23,
    CARD_BALANCE = 24,
    FARELLES_PASSWORD = 25,
    JARRIK_BREAK = 26,
};

// Stands for a missing player cell or caller, as 0 could be a coordinate.
constexpr int UNKNOWN = -1;

} // namespace

// Uses the clock kept in the request, so the hour does not move on while the script runs. Hour 24
// becomes 23, -3 becomes 0, and a request without a clock gives 0.
int script_hour(const ScriptRun& run) {
    return run.request->clock ? std::clamp(run.request->clock->hour, 0, 23) : 0;
}

int script_time_of_day(const ScriptRun& run) {
    return Gen2WorldClock::time_of_day_at(script_hour(run));
}

// The first source that has something to say wins: the staged change, the present phone call, the
// request, then the world.
int special_phone_call(const ScriptRun& run) {
    // A staged 0 counts too: it hides a call 5 in the request and returns 0. Further down, a 0
    // only means to look on.
    if (run.staged.pending_special_phone_call) {
        return *run.staged.pending_special_phone_call;
    }
    for (const int call :
         {run.phone ? run.phone->special_call_id : 0, run.request->special_phone_call}) {
        if (call != 0) {
            return call;
        }
    }
    return run.state.values().pending_special_phone_call;
}

void read_variable(ScriptRun& run, int variable) {
    const WorldValues& world = run.state.values();
    const Cell player = run.request->player_cell.value_or(Cell{UNKNOWN, UNKNOWN});
    switch (variable) {
        case PARTY_COUNT:
        case BOX_SPACE:
            // When no party comes back, run.value keeps what it had.
            if (const PartySummary* party = run.party({{"variable", variable}})) {
                run.value = variable == PARTY_COUNT ? party->count() : party->box_free_space;
            }
            return;
        case TIME_OF_DAY:
            run.value = script_time_of_day(run);
            return;
        case CAUGHT_COUNT:
            run.value = world.caught_species.size();
            return;
        case SEEN_COUNT:
            run.value = world.seen_species.size();
            return;
        case BADGES:
            run.value = run.badge_count();
            return;
        case FACING:
            run.value = run.request->facing;
            return;
        case HOUR:
            run.value = script_hour(run);
            return;
        case DAY:
            run.value = run.weekday();
            return;
        case MAP_GROUP:
            run.value = run.request->map.group;
            return;
        case MAP_NUMBER:
            run.value = run.request->map.number;
            return;
        case GLYVANE_COUNT:
            run.value = world.glyvane_dex.size();
            return;
        case ENVIRONMENT:
            run.value = run.request->environment;
            return;
        case CONTEST_MINUTES:
            run.value = run.request->contest_minutes;
            return;
        case PLAYER_X:
            run.value = player.x;
            return;
        case PLAYER_Y:
            run.value = player.y;
            return;
        case SPECIAL_PHONE_CALL:
            run.value = special_phone_call(run);
            return;
        case NUTRELLE_QUANTITY:
            // A quantity staged by this run comes before the one in the world, even if it is 0.
            run.value =
                run.staged.pruvin_nutrelle_quantity.value_or(world.pruvin_nutrelle_quantity);
            return;
        case CALLER:
            run.value = run.phone ? run.phone->caller_id : UNKNOWN;
            return;
        case CARD_BALANCE:
            run.value = run.staged.miravo_card_balance.value_or(world.miravo_card_balance);
            return;
        case FARELLES_PASSWORD:
            run.value = world.farelles_password;
            return;
        case JARRIK_BREAK:
            run.value = run.staged.jarrik_break_timer.value_or(world.jarrik_break_timer);
            return;
        default:
            run.fail("unsupported_runtime_variable", {{"variable", variable}});
    }
}

// The card balance is the one variable that can be written. It is staged on the run, and the
// world's own value is not touched here.
void write_variable(ScriptRun& run, int variable) {
    if (variable == CARD_BALANCE) {
        // Keeps the low byte: 300 is stored as 44 and -1 as 255. run.value itself stays at 300, so
        // only a later read shows the 44.
        run.staged.miravo_card_balance = run.value & 0xFF;
    } else {
        run.fail("unsupported_runtime_writevar", {{"variable", variable}});
    }
}

void load_variable(ScriptRun& run, int variable, int value) {
    switch (variable) {
        case BATTLE_TYPE:
            // Without a battle setup there is nothing to hold the type, so the run keeps it;
            // otherwise the setup takes it.
            if (run.battle.kind == BattleSetup::Kind::NONE) {
                run.battle_type = value;
            } else {
                run.battle.set_type(value);
            }
            return;
        case SPECIAL_PHONE_CALL:
            run.arm_phone_call(value);
            return;
        case CALLER:
            // A script may name a caller with no call under way. An existing call keeps its other
            // fields.
            if (!run.phone) {
                run.phone.emplace();
            }
            run.phone->caller_id = value;
            return;
        default:
            run.fail("unsupported_runtime_loadvar", {{"variable", variable}, {"value", value}});
    }
}

} // namespace tavrel
