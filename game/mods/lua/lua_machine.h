#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "game/mods/lua/mod_budget.h"
#include "game/mods/lua/mod_object.h"

struct lua_Debug;
struct lua_State;

namespace tavrel {

class ModFiles;

/// Runs the scripts of one mod, shut in.
///
/// They see the plain functions of Lua, the files that the mod came with, and what they are handed:
/// no other file, process or network. Memory is limited, within Lua and without, and so is the work
/// of a call and of a frame. Who overruns that limit again and again is not called any more.
class LuaMachine {
public:
    static constexpr std::size_t MAX_MEMORY = std::size_t{64} << 20;
    static constexpr std::size_t MAX_TEXT = std::size_t{17} << 20;  ///< a file fits
    static constexpr std::size_t MAX_KEPT = std::size_t{128} << 20; ///< outside, for the mod
    static constexpr int MAX_OVERRUNS = 5;
    static constexpr int FRAMES_TO_FORGIVE = 3600; ///< once in a while is not again and again

    struct Listener {
        std::function<void(const std::string& operation, const std::string& message)> failed;
        std::function<void(const std::string& text)> printed;
        std::function<void()> stopped{}; ///< for good; may be missing
    };

    /// The files must live longer.
    LuaMachine(const std::string& mod, const ModFiles& files, Listener listener,
               std::shared_ptr<ModBudget> budget = std::make_shared<ModBudget>());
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
    bool protect(const std::string& operation, const std::function<void(lua_State*)>& work);

    static LuaMachine& of(lua_State* state);

    ModBudget& budget() const { return *budget_; }

    /// Begins everything that scripts can have done for them: ends the script, wherever it is, once
    /// there was too much of it.
    void charge();

    /// All bytes that have left Lua so far; whoever takes some out adds them.
    std::size_t taken_out = 0;

    /// Counts what the program keeps for the mod: what comes to the same place later replaces it.
    void keep(const std::string& place, std::size_t bytes);

    /// Ends the script if that is too much already.
    void check_kept();

    /// The same for a function or an object that it holds on to.
    void hold_object();
    void let_go_of_object();

    /// It is not called any more.
    bool gave_up() const { return overruns_ >= MAX_OVERRUNS; }

    /// Expires with the machine.
    std::weak_ptr<LuaMachine> handle() const { return handle_; }

    void print(const std::string& text) const { listener_.printed(text); }
    const ModFiles& files() const { return files_; }

private:
    static void count_steps(lua_State* state, lua_Debug*);
    static void* allocate(void* machine, void* block, std::size_t old_size, std::size_t new_size);

    int allowance();
    void count_overrun();
    void stop(int level);

    const std::string mod_;
    const ModFiles& files_;
    const Listener listener_;
    const std::shared_ptr<ModBudget> budget_;
    std::size_t memory_ = 0; ///< bytes in use

    std::map<std::string, std::size_t> kept_at_;
    std::size_t kept_ = 0; ///< in all

    lua_State* state_ = nullptr;
    std::shared_ptr<LuaMachine> handle_;

    int depth_ = 0; ///< calls within calls
    int overruns_ = 0;
    std::int64_t last_overrun_ = 0;   ///< its frame
    std::int64_t frame_ = 0;          ///< when it was last called
    std::int64_t frame_steps_ = 0;    ///< what it has taken till then beyond what frames allow
    std::int64_t steps_in_frame_ = 0; ///< in that one alone
    bool frame_overrun_ = false;      ///< counted once
};

} // namespace tavrel
