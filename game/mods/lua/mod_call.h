#pragma once

#include <span>
#include <string>

#include "game/data/records/map_place.h"
#include "game/mods/lua/lua_machine.h"
#include "game/mods/lua/mod_object.h"

namespace tavrel {

/// A mod calls something of the game's: what it brings, and what it gets.
///
/// Arguments count from 1; a missing one reads as its fallback, as in records.
class ModCall {
public:
    ModCall(lua_State* state, void* thing) : state_(state), thing_(thing) {}

    /// What is called.
    template <typename T>
    T& self() const {
        return *static_cast<T*>(thing_);
    }

    /// Who calls.
    const std::string& mod() const { return LuaMachine::of(state_).mod(); }
    LuaMachine& machine() const { return LuaMachine::of(state_); }

    bool has(int argument) const;
    Value value(int argument) const;
    std::string text(int argument) const;  ///< mended where it is no sound text
    std::string bytes(int argument) const; ///< as it is
    std::int64_t whole(int argument, std::int64_t fallback = 0) const;
    int number(int argument, int fallback = 0) const; ///< saturated
    bool flag(int argument, bool fallback = false) const;
    Record record(int argument) const;
    List list(int argument) const;
    Cell cell(int argument) const; ///< {x, y}

    /// A function or an object; nothing for anything else.
    ModObject object(int argument) const;

    void answer(const ModValue& value);
    void answer_bytes(std::string_view bytes); ///< a text as it is

    /// Stops the script: it has done what cannot be.
    [[noreturn]] void fail(const std::string& message) const;

    int answers() const { return answers_; }

private:
    lua_State* state_;
    void* thing_;
    int answers_ = 0;
};

/// Something that mods may call. The rows of these tables are the manual for people who write mods.
struct ModMethod {
    const char* name;
    const char* form; ///< "(item, quantity) -> flag"
    const char* help;
    void (*call)(ModCall&);
};

/// Methods that belong together.
struct ModTopic {
    const char* title;
    std::span<const ModMethod> methods;
};

/// All that can be done with one kind of thing.
struct ModApi {
    const char* name;
    const char* help;
    std::span<const ModTopic> topics;
};

/// Call it where Lua may raise.
void push_handle(lua_State* state, const ModHandle& handle);

} // namespace tavrel
