/*
 * Runs one script command by command until it ends, fails or leaves something in waiting_. Each
 * method that answers takes that thing out, runs what was to follow it and enters go_on() again,
 * which returns the events gathered since the last result. World changes collect in staged and
 * reach the world through commit(), at the end or earlier where other code must see them. A
 * failure or a lost battle drops what is still staged, except what belongs to an accepted gift,
 * and emits events that take back what was shown.
 */
#include "game/world/script/script_run.h"

#include <algorithm>
#include <random>

#include "game/data/game_data.h"
#include "game/data/text/text_layout.h"
#include "game/data/world/map_data.h"
#include "game/world/script/catalogued_commands.h"
#include "game/world/script/command_table.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// The end is exclusive: 0x4000 and 0x7FFF are accepted, 0x8000 is not.
constexpr int WINDOW_START = 0x4000, WINDOW_END = 0x8000; ///< where scripts lie in their bank
constexpr std::string_view UNNAMED = "???";

template <typename... Handlers>
struct Overloaded : Handlers... {
    using Handlers::operator()...;
};

// Decides whether an answer resets the command count. Timed waits and runtime requests do not, so
// a script that loops over them still reaches the limit.
bool wants_button(const Pending& waiting) {
    if (const auto* text = std::get_if<pending::Text>(&waiting)) {
        return text->prompt || text->joy_wait || Gen2TextLayout::waits_at_end(text->text);
    }
    return std::holds_alternative<pending::Button>(waiting) ||
           std::holds_alternative<pending::Choice>(waiting) ||
           std::holds_alternative<pending::Menu>(waiting);
}

bool in_window(int address) {
    return address >= WINDOW_START && address < WINDOW_END;
}

} // namespace

// The start request is moved into the shared one first, so the later initialisers read from
// request and not from the emptied parameter. This relies on request being declared before them.
ScriptRun::ScriptRun(const GameData& game, Gen2WorldState& world, ScriptRequest start,
                     WarpValidator may_warp, Random* source)
    : data(game),
      state(world),
      request(std::make_shared<const ScriptRequest>(std::move(start))),
      validator(std::move(may_warp)),
      quenloe(game.is_quenloe_profile()),
      player_name(request->player_name),
      rival_name(request->rival_name.empty() ? UNNAMED : request->rival_name),
      last_talked(request->object_index),
      last_item(request->item),
      phone(request->phone),
      met_wild_(!world.values().wild_encounters_off),
      random_(source) {
    if (!random_) {
        own_random_.reseed(std::random_device()());
    }
}

// Scripts that call each other.

bool ScriptRun::push(ScriptFrame frame) {
    // A place without a script is reported by false alone and the caller decides what it means,
    // whereas too many nested calls fail the run.
    if (!in_window(frame.address) || frame.data.empty()) {
        return false;
    }
    if (frames.size() == Gen2WorldScript::MAX_CALL_DEPTH) {
        fail("call_depth_limit", {{"limit", Gen2WorldScript::MAX_CALL_DEPTH}});
        return false;
    }
    frames.push_back(std::move(frame));
    return true;
}

bool ScriptRun::call(int bank, int address) {
    return push({bank, address, data.maps().world_script(bank, address)});
}

bool ScriptRun::call_written(int bank, int address, Bytes bytes) {
    // The frame's data is just a view, so the frame also holds the shared bytes; without that the
    // view would dangle once this function returns.
    const auto own = std::make_shared<const Bytes>(std::move(bytes));
    return push({bank, address, *own, 0, own});
}

void ScriptRun::jump(int bank, int address) {
    const ByteView bytes =
        in_window(address) ? data.maps().world_script(bank, address) : ByteView();
    if (bytes.empty()) {
        return fail("missing_jump_target", {{"bank", bank}, {"address", address}});
    }
    // Replaces the innermost frame, which must exist, and starts at offset 0. The depth does not
    // grow, so scripts that jump in circles are stopped by the command limit instead.
    frames.back() = {bank, address, bytes};
}

void ScriptRun::change_map(ScriptEvent::What how, Step then) {
    // Committing comes first so that the new map is built from the changed world. If it fails, the
    // run has failed and no move is announced.
    if (keep_changes()) {
        emit(std::move(how));
        wait({.what = pending::Wait::For::ARRIVAL}, std::move(then));
    }
}

void ScriptRun::execute_next() {
    ScriptFrame& frame = frames.back();
    ScriptCommand command = Gen2WorldScript::command_at(frame.data, frame.offset, quenloe);
    if (!command.ok) {
        return fail(command.reason, command.to_record());
    }
    if (trace) {
        trace(frame, command);
    }
    // The offset moves on before the handler runs, because the handler may push or replace frames
    // and leave this reference invalid. A command of width 3 at offset 10 leaves 13, where the
    // script resumes after a call.
    frame.offset += command.width;
    ++commands_;
    const CommandRow::Run handler = command_handler(command.name);
    if (!handler) {
        return fail("unsupported_runtime_command", {{"command", command.to_record()}});
    }
    handler(*this, with_changes_of_mods(*this, std::move(command)));
}

// How a run ends.

void ScriptRun::fail(std::string reason, Record details) {
    // The first ending stands: later failures neither replace its reason nor undo a finished run.
    if (state_ != State::RUNNING) {
        return;
    }
    // Must come before take_back(), since a successful commit clears the undo list and so decides
    // what is still to be taken back.
    keep_what_the_save_has();
    state_ = State::FAILED;
    reason_ = reason.empty() ? "script_failed" : std::move(reason);
    details_ = std::move(details);
    waiting_.reset();
    if (request->kind == ScriptKind::PHONE_SPECIAL) { // or it would ring again at every step
        // Goes to the world in a change set of its own, because the staged changes are lost with
        // the failure.
        ChangeSet heard;
        heard.pending_special_phone_call = 0;
        state.apply_changes(heard);
    }
    take_back();
}

void ScriptRun::finish() {
    if (state_ != State::RUNNING) {
        return;
    }
    // Staged before the commit below, so the timer is reset together with the script's other
    // changes or not at all.
    if (request->reset_receive_timer) {
        staged.phone_receive_cycle = 0;
        staged.phone_receive_minutes = WorldValues().phone_receive_minutes;
    }
    if (!keep_changes()) {
        return;
    }
    state_ = State::COMPLETE;
    // The player named just the day; hour and minute come from the request's clock, or from a
    // default one. The event follows the commit, so a failed run does not announce a new clock.
    if (day_of_week) {
        const ScriptClock clock = request->clock.value_or(ScriptClock{});
        emit(events::WorldClockChanged{*day_of_week, clock.hour, clock.minute});
    }
    if (dst_enabled) {
        emit(events::DstChanged{*dst_enabled});
    }
}

// Applies what is staged without emptying it, since tell_changes() still reads it; keep_changes()
// empties it afterwards. If the world refuses, the staged changes and the undo list stay as they
// were.
Result ScriptRun::commit() {
    const Result kept = state.apply_changes(staged);
    if (kept) {
        if (std::exchange(takes_mystery_gift, false)) {
            state.mystery_gift.item = 0;
        }
        tell_changes();
        undo_.clear();
    }
    return kept;
}

bool ScriptRun::keep_changes() {
    if (const Result kept = commit(); !kept) {
        fail(kept.reason.empty() ? "state_transaction_failed" : kept.reason, kept.to_record());
        return false;
    }
    // Everything is in the world now, so a later failure starts from nothing: no staged changes,
    // no gift to protect and none to give back.
    staged = {};
    save_changed_ = false;
    before_gift_.reset();
    return true;
}

void ScriptRun::keep_what_the_save_has() {
    if (!save_changed_) {
        return;
    }
    std::vector<ScriptEvent::What> undo;
    // An earlier gift is in the save while a newer one is still being handed over. The staged
    // changes go back to the moment before the newer one, and the undo entries added since are set
    // aside: with 3 entries then and 5 now, the last two survive the commit and are played by
    // take_back().
    if (before_gift_) {
        staged = std::move(before_gift_->staged);
        undo.assign(undo_.begin() + before_gift_->undo, undo_.end());
    }
    if (commit()) {
        undo_ = std::move(undo);
    }
}

void ScriptRun::take_back() {
    // Taken out first, because the events emitted below pass through emit(), which writes begun_
    // again.
    const Begun begun = std::exchange(begun_, {});
    if (begun.following) {
        emit(events::ObjectStopFollow{});
    }
    if (begun.without_wild) {
        emit(events::WildEncountersChanged{true});
    }
    if (begun.hides_player) {
        emit(events::ObjectVisibility{PLAYER_OBJECT, true});
    }
    while (!undo_.empty()) {
        emit(std::move(undo_.back()));
        undo_.pop_back();
    }
}

void ScriptRun::tell_changes() {
    if (!staged.empty()) {
        const Record changes = staged.to_record();
        emit(events::StateChanged{record_of(changes, "flags"), record_of(changes, "scenes"),
                                  record_of(changes, "runtime")});
    }
}

// Staged changes are simply left uncommitted, even those that belong to a gift. The result still
// says COMPLETE, as finish() does nothing once the run has stopped.
void ScriptRun::abandon() {
    state_ = State::COMPLETE;
    waiting_.reset();
    take_back();
}

void ScriptRun::recover(const BattleRecovery& recovery) {
    // As in fail(), what belongs to a gift is committed before the rest is taken back.
    keep_what_the_save_has();
    state_ = State::RECOVERED;
    recovery_ = recovery;
    take_back();
}

// What it tells.

void ScriptRun::emit(ScriptEvent::What event) {
    // Events are the one source for begun_, so whatever starts or stops such a thing has to be
    // told through here to be taken back later.
    if (event.as<events::ObjectFollow>()) {
        begun_.following = true;
    } else if (event.as<events::ObjectStopFollow>()) {
        begun_.following = false;
    } else if (const auto* wild = event.as<events::WildEncountersChanged>()) {
        // If wild encounters were already off when the run began, a failure must not turn them on,
        // so that case is not recorded.
        begun_.without_wild = !wild->enabled && met_wild_;
    } else if (const auto* seen = event.as<events::ObjectVisibility>()) {
        if (seen->object_index == PLAYER_OBJECT) {
            begun_.hides_player = !seen->active;
        }
    } else if (event.as<events::PlayerMovement>()) {
        begun_.hides_player = true; // one of the steps may
    }
    // These events tell of changes to the party or its catches that a later failure cannot
    // reverse, so the staged changes that go with them must be kept.
    save_changed_ |= event.as<events::PartyMemberRemoved>() ||
                     event.as<events::ContestMonsDroppedOff>() ||
                     event.as<events::BattleCaptured>();
    // Stamped with the map of this moment, since notice() may put the run on another one before
    // the result is read.
    events_.push_back({std::move(event), request->map});
}

ScriptResult ScriptRun::result() {
    ScriptResult result;
    // Handing the events over empties the list, so each event is reported in one result.
    result.events = std::exchange(events_, {});
    result.source = request;
    result.commands = commands_;
    result.deferred = deferred;
    switch (state_) {
        case State::RUNNING:
            result.status = ScriptResult::Status::WAITING;
            // go_on() leaves its loop while RUNNING only when something is waited for, so waiting_
            // is set here.
            result.pending = waiting_->what;
            break;
        case State::FAILED:
            result.status = ScriptResult::Status::FAILED;
            result.reason = reason_;
            result.details = details_;
            break;
        case State::RECOVERED:
            result.status = ScriptResult::Status::RECOVERED;
            result.recovery = recovery_;
            break;
        case State::COMPLETE:
            result.warp = warp;
            result.script_value = value;
            result.dst_enabled = dst_enabled;
            if (day_of_week) {
                result.clock = request->clock.value_or(ScriptClock{});
                result.clock->day = *day_of_week;
            }
    }
    return result;
}

// Rejects the call and not the run: the state, the pending question and the gathered events stay,
// and the right answer can still follow.
ScriptResult ScriptRun::refusal(std::string reason) const {
    ScriptResult result;
    result.status = ScriptResult::Status::FAILED;
    result.reason = std::move(reason);
    result.source = request;
    result.commands = commands_;
    return result;
}

// How it goes on.

ScriptResult ScriptRun::go_on() {
    if (phone && !phone_announced_) {
        emit(events::PhoneCallStarted{*phone});
        phone_announced_ = true;
    }
    while (state_ == State::RUNNING && !waiting_) {
        // Checked before the limit, so a script whose last command exactly uses up the count still
        // finishes.
        if (frames.empty()) {
            finish();
        } else if (commands_ == Gen2WorldScript::MAX_COMMANDS) {
            fail("command_limit", {{"limit", Gen2WorldScript::MAX_COMMANDS}});
        } else {
            execute_next();
        }
    }
    return result();
}

ScriptRun::Waiting ScriptRun::take_waiting() {
    // Moved out before its follow-up runs, because the follow-up may leave something new in
    // waiting_. Callers make sure that something is waited for.
    Waiting taken = std::move(*waiting_);
    waiting_.reset();
    if (wants_button(taken.what)) {
        commands_ = 0; // whoever presses buttons for it is not caught in a loop
    }
    return taken;
}

void ScriptRun::answer_input(int row) {
    const bool choice = std::holds_alternative<pending::Choice>(waiting_->what),
               menu = std::holds_alternative<pending::Menu>(waiting_->what);
    if (choice || menu) {
        // A negative row means turning away. Unless that counts as an answer, the question stays
        // and the next result shows it again.
        if (row < 0 && waiting_->cancel != Cancel::COUNTS) {
            return;
        }
        const Waiting asked = take_waiting();
        if (asked.picked) {
            asked.picked(*this, std::max(row, NO_ROW));
        } else {
            // Without a follow-up the row becomes the script value. In a menu row 0 gives 1, row 2
            // gives 3 and turning away gives 0; in a choice row 0 gives 1 and anything else 0.
            value = menu ? row + 1 : row == 0;
        }
        return;
    }
    const auto* request = std::get_if<RuntimeRequest>(&waiting_->what);
    if (std::holds_alternative<pending::Wait>(waiting_->what) ||
        (request && request->as<requests::Battle>())) {
        return; // only those who ended the wait or the battle can tell
    }
    const Waiting shown = take_waiting();
    if (shown.then) {
        shown.then(*this);
    }
}

ScriptResult ScriptRun::advance(bool acknowledge, int choice) {
    if (waiting_ && acknowledge) {
        // Has to come before the answer, which takes the shown thing out of waiting_. Without
        // acknowledgement nothing is answered, and a pending question is returned again.
        keep_standing(waiting_->what);
        answer_input(choice);
    }
    return go_on();
}

ScriptResult ScriptRun::cancel_input() {
    if (!waiting_ || !(std::holds_alternative<pending::Choice>(waiting_->what) ||
                       std::holds_alternative<pending::Menu>(waiting_->what))) {
        return refusal("script_input_not_cancellable");
    }
    keep_standing(waiting_->what);
    // A question that refuses cancelling matches neither branch, so it stays and comes back in the
    // result.
    if (waiting_->cancel == Cancel::COUNTS) {
        answer_input(NO_ROW);
    } else if (waiting_->cancel == Cancel::SKIPS) {
        take_waiting();
        value = 0;
    }
    return go_on();
}

ScriptResult ScriptRun::complete_wait() {
    if (!waiting_ || !std::holds_alternative<pending::Wait>(waiting_->what)) {
        return refusal("script_wait_not_pending");
    }
    if (const Waiting waited = take_waiting(); waited.then) {
        waited.then(*this);
    }
    return go_on();
}

void ScriptRun::notice(const ScriptRequest& moment) {
    // The request is shared and constant, so a changed copy replaces it; results and questions
    // handed out earlier keep the moment they were made in. What is not set below stays as at the
    // start.
    ScriptRequest now = *request;
    if (now.map != moment.map) {
        now.map = moment.map;
        // The cell and the object belonged to the old map and would point at something unrelated
        // on the new one.
        now.cell.reset();
        now.object_index = NO_OBJECT;
        begun_.following = begun_.hides_player = false; // both end with a map
    }
    now.collision = moment.collision;
    now.clock = moment.clock;
    now.facing = moment.facing;
    now.player_cell = moment.player_cell;
    now.object_event_flags = moment.object_event_flags;
    now.objects_there = moment.objects_there;
    now.environment = moment.environment;
    now.landmark = moment.landmark;
    now.contest_minutes = moment.contest_minutes;
    now.party = moment.party;
    now.field_move_items = moment.field_move_items;
    request = std::make_shared<const ScriptRequest>(std::move(now));
}

ScriptResult ScriptRun::complete_request(const RuntimeAnswer& answer) {
    if (!waiting_ || !std::holds_alternative<RuntimeRequest>(waiting_->what)) {
        return refusal("runtime_request_not_pending");
    }
    const Waiting asked = take_waiting();
    const RuntimeRequest& question = std::get<RuntimeRequest>(asked.what);
    if (!answer.ok) {
        fail(answer.reason.empty() ? std::string(form_of(question).failure) : answer.reason,
             answer.to_record());
        return result();
    }
    // Noted before the follow-up can stage or show anything. An answer that does not say whether
    // it was accepted counts as accepted.
    if (form_of(question).changes_save && answer.accepted.value_or(true)) {
        before_gift_ = {staged, std::ssize(undo_)};
    }
    if (asked.answered) {
        asked.answered(*this, question, answer);
    } else {
        // An answer without a value counts as 1. play() differs here and leaves the script value
        // alone.
        value = answer.script_value.value_or(1);
        tell_completed(question, answer);
    }
    if (asked.then && !failed()) {
        asked.then(*this);
    }
    ScriptResult gone_on = go_on();
    // Reaching the next stop without failing makes the gift final. If the changes were committed
    // meanwhile, before_gift_ is already empty and there is nothing left to protect.
    save_changed_ |= std::exchange(before_gift_, {}) && gone_on.ok();
    return gone_on;
}

// What it waits for.

void ScriptRun::ask(pending::Choice question, Picked then, Cancel cancel) {
    waiting_ = Waiting{std::move(question), {}, std::move(then), {}, cancel};
}

void ScriptRun::offer(pending::Menu menu, Picked then, Cancel cancel) {
    waiting_ = Waiting{std::move(menu), {}, std::move(then), {}, cancel};
}

void ScriptRun::wait(pending::Wait wait, Step then) {
    // A negative count becomes 0, so -3 frames is a wait of no length that must still be
    // completed.
    wait.frames = std::max(0, wait.frames);
    waiting_ = Waiting{std::move(wait), std::move(then)};
}

void ScriptRun::wait_frames(int frames, pending::Wait::Scene scene) {
    wait({.frames = frames, .scene = scene});
}

void ScriptRun::wait_movement(int object_index, Step then) {
    wait({.what = pending::Wait::For::MOVEMENT, .object_index = object_index, .runs_the_map = true},
         std::move(then));
}

void ScriptRun::wait_for_button(std::string_view command) {
    waiting_ = Waiting{pending::Button{std::string(command)}};
}

void ScriptRun::ask_game(RuntimeRequest::Values values, int special, Answered answered) {
    RuntimeRequest question{std::move(values), special, request};
    // A prize is not handed out so late that its payment might not follow.
    constexpr int COMMANDS_TO_PAY = 64;
    // With exactly 64 commands left the request is still made; with 63 the run fails before
    // anything is handed over.
    if (form_of(question).changes_save &&
        commands_ > Gen2WorldScript::MAX_COMMANDS - COMMANDS_TO_PAY) {
        return fail("command_limit", {{"limit", Gen2WorldScript::MAX_COMMANDS}});
    }
    // Battles and shops find what the script has given and taken, and change it themselves.
    const bool owes = !staged.items.empty() || !staged.money.empty() || staged.coins;
    // A request that changes the save skips this commit, so a payment stays staged and can go back
    // together with its gift. If the commit fails, no question is left behind.
    if (owes && !form_of(question).changes_save && !keep_changes()) {
        return;
    }
    waiting_ = Waiting{std::move(question), {}, {}, std::move(answered)};
}

void ScriptRun::play(requests::Audio audio, Step then, int special) {
    const Answered heard = [](ScriptRun& run, const RuntimeRequest& question,
                              const RuntimeAnswer& answer) {
        run.value = answer.script_value.value_or(run.value);
        run.tell_completed(question, answer);
    };
    waiting_ =
        Waiting{RuntimeRequest{std::move(audio), special, request}, std::move(then), {}, heard};
}

} // namespace tavrel
