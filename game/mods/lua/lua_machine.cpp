#include "game/mods/lua/lua_machine.h"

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

constexpr int STEPS_AT_ONCE = 10'000;

/// A single step may join long texts, so what a call takes in all is limited too.
constexpr std::int64_t BYTES_PER_STEP = 64;
constexpr std::chrono::nanoseconds TIME_PER_STEP{250}; ///< within Lua's own functions
constexpr std::int64_t BYTES_PER_REFUSAL = 8 << 20;    ///< Lua looks through all its memory then

std::string message_at_top(lua_State* state) {
    std::size_t size = 0;
    const char* const text =
        lua_type(state, -1) == LUA_TSTRING ? lua_tolstring(state, -1, &size) : nullptr;
    return text ? sound_text({text, size}) : "an error without a text";
}

} // namespace

LuaMachine& LuaMachine::of(lua_State* state) {
    return **static_cast<LuaMachine**>(lua_getextraspace(state));
}

LuaMachine::LuaMachine(const std::string& mod, const ModFiles& files, Listener listener)
    : mod_(mod),
      files_(files),
      listener_(std::move(listener)),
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

/// The next step is the last.
void LuaMachine::end_call() {
    if (steps_left_ > 0) {
        steps_left_ = 0;
        lua_sethook(state_, count_steps, LUA_MASKCOUNT, 1);
    }
}

void LuaMachine::spend(std::chrono::nanoseconds time) {
    time_left_ -= time;
    if (time_left_.count() <= 0) {
        end_call();
    }
}

void* LuaMachine::allocate(void* machine, void* block, std::size_t old_size, std::size_t new_size) {
    LuaMachine& self = *static_cast<LuaMachine*>(machine);
    const std::size_t before = block ? old_size : 0; // for a new block it is a type
    if (new_size == 0) {
        std::free(block);
        self.memory_ -= before;
        return nullptr;
    }
    if (new_size > before) {
        const bool fits = self.memory_ + (new_size - before) <= MAX_MEMORY;
        self.bytes_left_ -= fits ? static_cast<std::int64_t>(new_size) : BYTES_PER_REFUSAL;
        if (self.bytes_left_ <= 0) {
            self.end_call();
        }
        if (!fits) {
            return nullptr;
        }
    }
    void* const grown = std::realloc(block, new_size);
    if (grown != nullptr) {
        self.memory_ += new_size - before;
    }
    return grown;
}

void LuaMachine::count_steps(lua_State* state, lua_Debug*) {
    LuaMachine& machine = of(state);
    machine.steps_left_ -= STEPS_AT_ONCE;
    if (machine.steps_left_ <= 0) {
        // It ends wherever it is: a pcall() around it must not let it go on.
        lua_sethook(state, count_steps, LUA_MASKCOUNT, 1);
        luaL_where(state, 0);
        lua_pushliteral(state, "it takes too long");
        lua_concat(state, 2);
        lua_error(state);
    }
}

bool LuaMachine::protect(const std::string& operation, const std::function<void(lua_State*)>& work,
                         int steps) {
    if (state_ == nullptr || overruns_ >= MAX_OVERRUNS || lua_checkstack(state_, 8) == 0) {
        return false;
    }
    if (depth_++ == 0) {
        steps_left_ = steps;
        bytes_left_ = BYTES_PER_STEP * steps;
        time_left_ = TIME_PER_STEP * steps;
        lua_sethook(state_, count_steps, LUA_MASKCOUNT, STEPS_AT_ONCE);
    }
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
    const bool done = lua_pcall(state_, 1, 0, 0) == LUA_OK;
    const std::string message = done ? "" : message_at_top(state_);
    lua_settop(state_, top);
    if (--depth_ == 0 && steps_left_ <= 0) {
        ++overruns_;
    }
    if (!done) {
        listener_.failed(operation, message);
    }
    return done;
}

ModObject LuaMachine::run(const std::string& path) {
    ModObject result;
    const std::optional<Bytes> script = files_.read(path);
    if (!script) {
        return result;
    }
    protect(
        path,
        [&](lua_State* state) {
            if (luaL_loadbufferx(state, reinterpret_cast<const char*>(script->data()),
                                 script->size(), ("@" + path).c_str(), "t") != LUA_OK) {
                lua_error(state);
            }
            lua_call(state, 0, 1);
            result = ModObject::take(*this);
        },
        LOADING_STEPS);
    return result;
}

/// A value that the machine keeps for us until nobody needs it any more.
struct ModObject::Reference {
    Reference(LuaMachine& owner, int number) : machine(owner.handle()), key(number) {}
    Reference(const Reference&) = delete;
    ~Reference() {
        if (const auto owner = machine.lock()) {
            luaL_unref(owner->state(), LUA_REGISTRYINDEX, key);
        }
    }

    std::weak_ptr<LuaMachine> machine;
    int key;
};

ModObject ModObject::take(LuaMachine& machine) {
    ModObject object;
    const int type = lua_type(machine.state(), -1);
    if (type != LUA_TFUNCTION && type != LUA_TTABLE) {
        lua_pop(machine.state(), 1);
        return object;
    }
    object.reference_ =
        std::make_shared<Reference>(machine, luaL_ref(machine.state(), LUA_REGISTRYINDEX));
    return object;
}

ModObject::operator bool() const {
    return reference_ && !reference_->machine.expired();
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
    return machine.protect(name, [&](lua_State* state) {
        lua_rawgeti(state, LUA_REGISTRYINDEX, kept->key);
        if (operation) {
            if (!lua_istable(state, -1) || lua_getfield(state, -1, name.c_str()) != LUA_TFUNCTION) {
                return;
            }
            lua_insert(state, -2); // the object is the first argument
        }
        luaL_checkstack(state, static_cast<int>(arguments.size()) + 4, nullptr);
        for (const ModValue& argument : arguments) {
            push_value(state, argument);
        }
        lua_call(state, lua_gettop(state) - 1, 1);
        take_answer(machine);
    });
}

Value ModObject::call(const std::string& name, const ModArguments& arguments) const {
    Value answer;
    invoke(name, false, arguments,
           [&](LuaMachine& machine) { answer = to_value(machine.state(), -1); });
    return answer;
}

Value ModObject::ask(const std::string& operation, const ModArguments& arguments) const {
    Value answer;
    invoke(operation, true, arguments,
           [&](LuaMachine& machine) { answer = to_value(machine.state(), -1); });
    return answer;
}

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
