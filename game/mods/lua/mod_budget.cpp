#include "game/mods/lua/mod_budget.h"

#include <algorithm>
#include <ctime>

namespace tavrel {

/// Other threads and programs take nothing from a mod.
std::chrono::nanoseconds ModBudget::thread_time() {
    std::timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

void ModBudget::begin(int steps) {
    if (depth_++ > 0) {
        return;
    }
    limit_ = steps;
    steps_ = 0;
    spent_ = false;
    began_ = thread_time();
    look_again_ = Clock::now() + limit_ * TIME_PER_STEP;
    latest_ = Clock::now() + WAITING_PER_TIME * limit_ * TIME_PER_STEP;
}

bool ModBudget::is_spent() {
    if (spent_ || steps_ >= limit_) {
        return spent_ = true;
    }
    // The thread's own time is dear to ask for, and cannot pass faster than the clock.
    const Clock::time_point now = Clock::now();
    if (now >= look_again_) {
        const std::chrono::nanoseconds left = limit_ * TIME_PER_STEP - (thread_time() - began_);
        spent_ = left.count() <= 0 || now >= latest_;
        look_again_ = std::min(now + left, latest_);
    }
    return spent_;
}

int ModBudget::timed_steps() const {
    return static_cast<int>(
        std::min<std::int64_t>((thread_time() - began_) / TIME_PER_STEP, LOADING_STEPS));
}

} // namespace tavrel
