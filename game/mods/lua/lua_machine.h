#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "game/mods/lua/mod_object.h"

struct lua_Debug;
struct lua_State;

namespace tavrel {

class ModFiles;

/// Runs the scripts of one mod, shut in.
///
/// They see the plain functions of Lua, the files that the mod came with, and what they are handed:
/// no other file, process or network. Memory is limited, and so is the work of a single call. Who
/// overruns that limit again and again is not called any more.
class LuaMachine {
public:
    static constexpr std::size_t MAX_MEMORY = std::size_t{64} << 20;
    static constexpr int CALL_STEPS = 2'000'000, LOADING_STEPS = 50'000'000;
    static constexpr int MAX_OVERRUNS = 5;

    struct Listener {
        std::function<void(const std::string& operation, const std::string& message)> failed;
        std::function<void(const std::string& text)> printed;
    };

    /// The files must live longer.
    LuaMachine(const std::string& mod, const ModFiles& files, Listener listener);
    ~LuaMachine();
    LuaMachine(const LuaMachine&) = delete;
    LuaMachine& operator=(const LuaMachine&) = delete;

    const std::string& mod() const { return mod_; }

    /// Runs a script; what it returns. Nothing if it failed.
    ModObject run(const std::string& path);

    // For those who work with the machine's values.

    lua_State* state() const { return state_; }

    /// Does some work in which Lua may raise an error; false if it did. The listener hears of it
    /// under this name.
    bool protect(const std::string& operation, const std::function<void(lua_State*)>& work,
                 int steps = CALL_STEPS);

    static LuaMachine& of(lua_State* state);

    /// Counts work that takes no steps: the call ends soon if there was too much of it.
    void spend(std::chrono::nanoseconds time);

    /// Expires with the machine.
    std::weak_ptr<LuaMachine> handle() const { return handle_; }

    void print(const std::string& text) const { listener_.printed(text); }
    const ModFiles& files() const { return files_; }

private:
    static void count_steps(lua_State* state, lua_Debug*);
    void end_call();
    static void* allocate(void* machine, void* block, std::size_t old_size, std::size_t new_size);

    const std::string mod_;
    const ModFiles& files_;
    const Listener listener_;
    std::size_t memory_ = 0; ///< bytes in use
    std::int64_t bytes_left_ = 0;
    std::chrono::nanoseconds time_left_{};
    int steps_left_ = 0;
    lua_State* state_ = nullptr;
    std::shared_ptr<LuaMachine> handle_;

    int depth_ = 0; ///< calls within calls
    int overruns_ = 0;
};

} // namespace tavrel
