/*
 * Runs a mod's Lua state under limits on steps and memory, and lets the program hold Lua functions
 * and tables as ModObject. Mod code is entered through protect(), which opens a span in the
 * budget, sets the counting hook, runs the work inside lua_pcall() and reports a failure to
 * listener_. ModObject::invoke() builds the call on top of that and reads the answer while still
 * protected, as reading can fail too. Steps taken are carried over to later frames. Overruns add
 * up until gave_up() holds; from then on protect() refuses to run and objects test as false.
 */
#include "game/mods/lua/lua_machine.h"

#include <algorithm>
#include <cstdlib>
#include <lua.hpp>
#include <utility>

#include "game/core/text.h"
#include "game/mods/lua/lua_library.h"
#include "game/mods/lua/lua_values.h"
#include "game/mods/lua/mod_call.h"
#include "game/mods/lua/mod_files.h"

namespace tavrel {

namespace {

/// A single step may compare long texts, so not too many.
constexpr int STEPS_AT_ONCE = 50;

// Making a text of more bytes than this brings the next check forward to the very next step.
constexpr std::size_t LONG_TEXT = 100'000;

constexpr std::size_t MAX_MESSAGE = 1000;

/// What the program needs for a function or an object that it holds on to, beside Lua's part.
constexpr std::size_t BYTES_PER_OBJECT = 256;

// Only a real string is read, so nothing is converted or allocated: this runs after lua_pcall(),
// where a Lua error would have no one to catch it.
std::string message_at_top(lua_State* state) {
    std::size_t size = 0;
    const char* const text =
        lua_type(state, -1) == LUA_TSTRING ? lua_tolstring(state, -1, &size) : nullptr;
    return text ? sound_text({text, std::min(size, MAX_MESSAGE)}) : "an error without a text";
}

/// Fails if the answer on top of the stack is no list, or too long a one. No answer is none, too.
void check_list(lua_State* state) {
    const bool table = lua_istable(state, -1);
    const std::size_t rows = table ? lua_rawlen(state, -1) : 0;
    if (rows > ModObject::MAX_ROWS) {
        luaL_error(state, "only the first %d rows count", static_cast<int>(ModObject::MAX_ROWS));
    }
    // An empty table, nil and false pass as no rows. {name = "x"} has length 0 but lua_next()
    // finds an entry, so it fails, as does any other value that is not a table.
    if (rows > 0 || lua_toboolean(state, -1) == 0) {
        return;
    }
    if (table) {
        lua_pushnil(state);
    }
    if (!table || lua_next(state, -2) != 0) {
        luaL_error(state, "it has to answer a list of rows, {{...}} for one");
    }
}

} // namespace

// Lua reserves room for a pointer beside each state. The constructor fills it before
// open_library() runs.
LuaMachine& LuaMachine::of(lua_State* state) {
    return **static_cast<LuaMachine**>(lua_getextraspace(state));
}

// handle_ owns nothing, as its deleter is empty; it exists so that weak pointers can tell whether
// the machine still lives. The library is opened under protect() because a Lua error outside a
// protected call would end the program.
LuaMachine::LuaMachine(const std::string& mod, const ModFiles& files, Listener listener,
                       std::shared_ptr<ModBudget> budget)
    : mod_(mod),
      files_(files),
      listener_(std::move(listener)),
      budget_(std::move(budget)),
      state_(lua_newstate(allocate, this)),
      handle_(this, [](LuaMachine*) {}) {
    if (state_ == nullptr) {
        return; // every call finds nothing
    }
    *static_cast<LuaMachine**>(lua_getextraspace(state_)) = this;
    protect("start", [](lua_State* state) { open_library(state); });
}

LuaMachine::~LuaMachine() {
    handle_.reset(); // references let go without a machine
    if (state_ != nullptr) {
        lua_close(state_);
    }
}

void* LuaMachine::allocate(void* machine, void* block, std::size_t old_size, std::size_t new_size) {
    LuaMachine& self = *static_cast<LuaMachine*>(machine);
    const bool text = block == nullptr && old_size == LUA_TSTRING; // for a new block it is a type
    const std::size_t before = block ? old_size : 0;
    if (text && new_size > LONG_TEXT) { // whatever reads it works for long
        lua_sethook(self.state_, count_steps, LUA_MASKCOUNT, 1);
    }
    if (new_size == 0) {
        std::free(block);
        self.memory_ -= before;
        return nullptr;
    }
    // Only growth is refused, so a block can shrink even at the limit. On null Lua collects its
    // garbage and tries once more before it raises a memory error.
    if (new_size > before &&
        (self.memory_ + (new_size - before) > MAX_MEMORY || (text && new_size > MAX_TEXT))) {
        // Lua looks through all its memory now, so the next step may be one too many.
        lua_sethook(self.state_, count_steps, LUA_MASKCOUNT, 1);
        return nullptr;
    }
    void* const grown = std::realloc(block, new_size);
    if (grown != nullptr) {
        // Also right for a shrinking block: the unsigned difference wraps round, so going from 100
        // to 40 bytes takes 60 off the total.
        self.memory_ += new_size - before;
    }
    return grown;
}

void LuaMachine::count_steps(lua_State* state, lua_Debug*) {
    LuaMachine& machine = of(state);
    // The hook count is the distance between two calls, so it is also the number of steps to add:
    // 50 as a rule, 1 after allocate() has asked for an early check. In that case the distance is
    // set back to 50 below, unless the budget is spent and stop() leaves this function.
    machine.budget_->count(lua_gethookcount(state));
    if (machine.budget_->is_spent()) {
        machine.stop(0);
    }
    if (lua_gethookcount(state) != STEPS_AT_ONCE) {
        lua_sethook(state, count_steps, LUA_MASKCOUNT, STEPS_AT_ONCE);
    }
}

void LuaMachine::charge() {
    if (budget_->is_spent()) {
        // Level 1 is the caller of the library function that is running, so the message names the
        // script's line. Inside the hook the script's function is itself level 0.
        stop(1);
    }
}

/// Raises an error in the function at a level. The next step raises the next one: a pcall() must
/// not let the script go on.
void LuaMachine::stop(int level) {
    lua_sethook(state_, count_steps, LUA_MASKCOUNT, 1);
    luaL_where(state_, level);
    lua_pushliteral(state_, "it takes too long");
    lua_concat(state_, 2);
    lua_error(state_);
}

// Replaces what was noted for this place and corrects the total by the difference: from 300 to 100
// bytes kept_ falls by 200. A new place starts at 0.
void LuaMachine::keep(const std::string& place, std::size_t bytes) {
    std::size_t& now = kept_at_[place];
    kept_ += bytes - now;
    now = bytes;
}

void LuaMachine::check_kept() {
    if (kept_ > MAX_KEPT) {
        luaL_error(state_, "the game keeps too much for this mod");
    }
}

// The limit is tested before the count grows, so a refused object leaves kept_ unchanged. The
// refusal is a Lua error and needs a protected call around it.
void LuaMachine::hold_object() {
    check_kept();
    kept_ += BYTES_PER_OBJECT;
}

void LuaMachine::let_go_of_object() {
    kept_ -= BYTES_PER_OBJECT;
}

/// How long the next call may take; 0 if it has to wait for the next frame. Even after too long a
/// frame a mod can say that it has ended, but not a thousand times.
int LuaMachine::allowance() {
    constexpr int SHORT_CALL = 20'000, MOST_STEPS = 2 * ModBudget::CALL_STEPS;
    if (budget_->loading()) {
        frame_overrun_ = false;
        return ModBudget::LOADING_STEPS;
    }
    if (budget_->frame == 0 || budget_->frame != frame_) {
        const std::int64_t passed = budget_->frame - frame_;
        const bool same_game = budget_->frame != 0 && passed > 0;
        // Pays off FRAME_STEPS for each frame that has passed: a debt of three times that, two
        // frames later, leaves one. A frame number of 0, or one that has gone backwards, starts
        // without debt.
        frame_steps_ =
            same_game ? std::max(frame_steps_ - passed * ModBudget::FRAME_STEPS, std::int64_t{0})
                      : 0;
        frame_ = budget_->frame;
        steps_in_frame_ = 0;
        frame_overrun_ = false;
    }
    // steps_in_frame_ covers this frame alone and decides whether to refuse; frame_steps_ includes
    // the debt and decides how long a call may be. With 5,000 steps left of CALL_STEPS, a call
    // still gets 20,000.
    return steps_in_frame_ >= MOST_STEPS
               ? 0
               : static_cast<int>(std::clamp<std::int64_t>(ModBudget::CALL_STEPS - frame_steps_,
                                                           SHORT_CALL, ModBudget::CALL_STEPS));
}

void LuaMachine::count_overrun() {
    // Further overruns in the same frame do not count, until allowance() clears the flag. After a
    // pause of more than FRAMES_TO_FORGIVE the count starts again at 1.
    if (!std::exchange(frame_overrun_, true)) {
        const bool long_ago = budget_->frame - last_overrun_ > FRAMES_TO_FORGIVE;
        overruns_ = long_ago ? 1 : overruns_ + 1;
        last_overrun_ = budget_->frame;
        if (gave_up() && listener_.stopped) {
            listener_.stopped();
        }
    }
}

bool LuaMachine::protect(const std::string& operation,
                         const std::function<void(lua_State*)>& work) {
    // Steps are granted, and overruns counted, at the outermost call alone. A nested one begins
    // with 0 and leaves both to the call around it.
    const bool outermost = budget_->depth() == 0;
    if (state_ == nullptr || gave_up() || lua_checkstack(state_, 8) == 0 ||
        budget_->depth() >= ModBudget::MAX_DEPTH) {
        return false;
    }
    const int steps = outermost ? allowance() : 0;
    if (outermost && steps == 0) {
        count_overrun();
        return false;
    }
    budget_->begin(steps);
    // depth_ counts entries into this machine, unlike the depth of the budget. A nested entry
    // leaves the hook alone: if stop() has set it to 1, the outer script must be stopped at its
    // next step as well.
    if (depth_++ == 0) {
        lua_sethook(state_, count_steps, LUA_MASKCOUNT, STEPS_AT_ONCE);
    }
    // The work travels as a bare pointer, which holds because lua_pcall() returns before the
    // caller's function object ends. Clearing the stack gives the work an empty one, on which
    // invoke() relies when it counts arguments.
    const auto run = [](lua_State* state) {
        const auto& todo =
            *static_cast<const std::function<void(lua_State*)>*>(lua_touserdata(state, 1));
        lua_settop(state, 0);
        todo(state);
        return 0;
    };
    lua_pushcfunction(state_, run);
    lua_pushlightuserdata(state_, const_cast<std::function<void(lua_State*)>*>(&work));
    const int top = lua_gettop(state_) - 2;
    const bool done = [&] {
        const ModWatch::Call watched(budget_->watch.get(), mod_);
        return lua_pcall(state_, 1, 0, 0) == LUA_OK;
    }();
    // Copied before the stack is cut back, which drops the error value.
    const std::string message = done ? "" : message_at_top(state_);
    lua_settop(state_, top);
    --depth_;
    if (outermost && budget_->frame != 0 && !budget_->loading()) {
        const int taken = budget_->timed_steps();
        frame_steps_ += taken;
        steps_in_frame_ += taken;
    }
    // Asked before end() closes the span. The listeners are called after it, so they find the
    // budget and depth_ as they were before this call.
    const bool overrun = outermost && budget_->is_spent();
    budget_->end();
    if (!done) {
        listener_.failed(operation, message);
    }
    if (overrun) {
        count_overrun();
    }
    return done;
}

ModObject LuaMachine::run(const std::string& path) {
    ModObject result;
    const std::optional<Bytes> script = files_.read(path);
    if (!script) {
        return result;
    }
    // Has to exist before protect() asks allowance(), which then grants LOADING_STEPS. A script
    // that cannot be read gives an empty object without a report to listener_.
    const ModBudget::Loading loading(*budget_);
    protect(path, [&](lua_State* state) {
        push_script(state, *script, path);
        lua_call(state, 0, 1);
        result = ModObject::take(*this);
    });
    return result;
}

/// A value that the machine keeps for us until nobody needs it any more.
struct ModObject::Reference {
    // Expects the value on top of the stack, and luaL_ref() takes it off. hold_object() comes
    // first because it may raise an error, and no registry entry must be left behind then.
    explicit Reference(LuaMachine& owner) : machine(owner.handle()) {
        owner.hold_object();
        key = luaL_ref(owner.state(), LUA_REGISTRYINDEX);
    }
    Reference(const Reference&) = delete;
    ~Reference() {
        if (const auto owner = machine.lock()) {
            luaL_unref(owner->state(), LUA_REGISTRYINDEX, key);
            owner->let_go_of_object();
        }
    }

    std::weak_ptr<LuaMachine> machine;
    int key = LUA_NOREF;
};

// Takes the top value off the stack in either case. Anything but a function or a table gives an
// empty object.
ModObject ModObject::take(LuaMachine& machine) {
    ModObject object;
    const int type = lua_type(machine.state(), -1);
    if (type != LUA_TFUNCTION && type != LUA_TTABLE) {
        lua_pop(machine.state(), 1);
        return object;
    }
    object.reference_ = std::make_shared<Reference>(machine);
    return object;
}

ModObject::operator bool() const {
    const auto machine = reference_ ? reference_->machine.lock() : nullptr;
    return machine && !machine->gave_up();
}

bool ModObject::is_function() const {
    if (!*this) {
        return false;
    }
    lua_State* const state = reference_->machine.lock()->state();
    const bool function = lua_rawgeti(state, LUA_REGISTRYINDEX, reference_->key) == LUA_TFUNCTION;
    lua_pop(state, 1);
    return function;
}

bool ModObject::offers(const std::string& operation) const {
    bool offered = false;
    if (*this && !is_function()) {
        // The lookup may run the mod's own __index, hence the protection, which is_function() does
        // without. If it fails, the answer stays false.
        reference_->machine.lock()->protect(operation, [&](lua_State* state) {
            lua_rawgeti(state, LUA_REGISTRYINDEX, reference_->key);
            offered = lua_getfield(state, -1, operation.c_str()) == LUA_TFUNCTION;
        });
    }
    return offered;
}

std::vector<std::string> ModObject::missing(const std::vector<std::string>& operations) const {
    std::vector<std::string> names;
    for (const std::string& operation : operations) {
        if (!offers(operation)) {
            names.push_back(operation);
        }
    }
    return names;
}

bool ModObject::invoke(const std::string& name, bool operation, const ModArguments& arguments,
                       const std::function<void(LuaMachine&)>& take_answer) const {
    if (!*this) {
        return false;
    }
    const std::shared_ptr<Reference> kept = reference_; // the call may let go of this object
    LuaMachine& machine = *kept->machine.lock();
    bool offered = true;
    const bool done = machine.protect(name, [&](lua_State* state) {
        lua_rawgeti(state, LUA_REGISTRYINDEX, kept->key);
        if (operation) {
            if (!lua_istable(state, -1) || lua_getfield(state, -1, name.c_str()) != LUA_TFUNCTION) {
                // A missing operation ends the work normally, so listener_ hears of no failure,
                // but invoke() still answers false.
                offered = false;
                return;
            }
            lua_insert(state, -2); // the object is the first argument
        }
        luaL_checkstack(state, static_cast<int>(arguments.size()) + 4, nullptr);
        for (const ModValue& argument : arguments) {
            push_value(state, argument);
        }
        // With an operation and two arguments the stack is function, object, a, b: four places, so
        // three arguments. One answer is asked for, and nil fills in if there is none.
        lua_call(state, lua_gettop(state) - 1, 1);
        take_answer(machine);
    });
    return done && offered;
}

Value ModObject::call(const std::string& name, const ModArguments& arguments) const {
    Value answer;
    invoke(name, false, arguments,
           [&](LuaMachine& machine) { answer = to_value(machine.state(), -1); });
    return answer;
}

Value ModObject::ask(const std::string& operation, const ModArguments& arguments) const {
    return try_ask(operation, arguments).value_or(nullptr);
}

// Keeps a failed call or a missing operation apart from an answer that is null; ask() turns both
// into null.
std::optional<Value> ModObject::try_ask(const std::string& operation,
                                        const ModArguments& arguments) const {
    Value answer;
    const bool done = invoke(operation, true, arguments,
                             [&](LuaMachine& machine) { answer = to_value(machine.state(), -1); });
    return done ? std::optional(std::move(answer)) : std::nullopt;
}

List ModObject::ask_list(const std::string& operation, const ModArguments& arguments) const {
    List rows;
    invoke(operation, true, arguments, [&](LuaMachine& machine) {
        // The rows are stored outside the protected call before check_list() can raise its error.
        // The mod's mistake is reported, and the caller still gets the rows.
        rows = to_list(machine.state(), -1, MAX_ROWS);
        check_list(machine.state()); // what could be read counts all the same
    });
    return rows;
}

// Calls this object itself as a function, whereas ask_object() calls one of its operations and
// passes the object along. Both give an empty object on failure.
ModObject ModObject::make(const std::string& name, const ModArguments& arguments) const {
    ModObject answer;
    invoke(name, false, arguments, [&](LuaMachine& machine) { answer = take(machine); });
    return answer;
}

ModObject ModObject::ask_object(const std::string& operation, const ModArguments& arguments) const {
    ModObject answer;
    invoke(operation, true, arguments, [&](LuaMachine& machine) { answer = take(machine); });
    return answer;
}

} // namespace tavrel
