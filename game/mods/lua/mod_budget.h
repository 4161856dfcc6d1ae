#pragma once

#include <chrono>
#include <cstdint>
#include <memory>

#include "game/mods/lua/mod_watch.h"

namespace tavrel {

/// How much of the program's time mods may take, counted in steps of Lua.
///
/// One budget serves all mods that can reach each other: whatever a call leads to, in other mods
/// too, is charged to the mod that was called first. Work that takes no steps, as that of the
/// program and of Lua's own functions, counts by the time that it takes this thread; waiting, as
/// for the disk, counts for less.
class ModBudget {
public:
    static constexpr int CALL_STEPS = 2'000'000, LOADING_STEPS = 50'000'000;

    /// What all calls of one mod may take in each frame of the played world, by their time: two
    /// frames' worth, so that a slow machine still plays. Once it may be as much as a single call.
    static constexpr int FRAME_STEPS = 666'000;

    static constexpr std::chrono::nanoseconds TIME_PER_STEP{50};
    static constexpr int WAITING_PER_TIME = 5;

    /// Mods call each other, and themselves; each call holds on to what it was handed.
    static constexpr int MAX_DEPTH = 16;

    // Around each call, also those within a call; only the outermost is given steps.

    void begin(int steps);
    void end() { --depth_; }
    int depth() const { return depth_; }

    void count(int steps) { steps_ += steps; }

    /// Whether the outermost call has to end, or had to.
    bool is_spent();

    /// The time that the outermost call has taken, in steps.
    int timed_steps() const;

    /// While one lives nobody is charged: for what the program does once for all.
    class Free {
    public:
        explicit Free(ModBudget& budget)
            : budget_(budget), began_(thread_time()), since_(Clock::now()) {}
        Free(const Free&) = delete;
        ~Free() {
            budget_.began_ += thread_time() - began_;
            budget_.latest_ += Clock::now() - since_;
        }

    private:
        ModBudget& budget_;
        const std::chrono::nanoseconds began_;
        const std::chrono::steady_clock::time_point since_;
    };

    /// While one lives each call may take as long as loading does.
    class Loading {
    public:
        explicit Loading(ModBudget& budget) : budget_(budget) { ++budget_.loading_; }
        Loading(const Loading&) = delete;
        ~Loading() { --budget_.loading_; }

    private:
        ModBudget& budget_;
    };
    bool loading() const { return loading_ > 0; }

    /// Counts the frames of the played world, from 1; 0 while none is played.
    std::int64_t frame = 0;

    /// Looks at what no budget can end; may be missing.
    std::unique_ptr<ModWatch> watch;

private:
    using Clock = std::chrono::steady_clock;
    static std::chrono::nanoseconds thread_time();

    int depth_ = 0, loading_ = 0;
    int limit_ = 0, steps_ = 0;
    bool spent_ = false;
    std::chrono::nanoseconds began_{};
    Clock::time_point look_again_; ///< before that it cannot have taken too long
    Clock::time_point latest_;     ///< however little of it was work
};

} // namespace tavrel
