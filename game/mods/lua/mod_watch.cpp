/*
 * Runs a thread that counts looks at the innermost call and tells once when it hangs. Call objects
 * push and pop the stack of calls, and each change resets the count through moved. All shared
 * state is guarded by lock_, which is also held during tell_, so tell_ must not begin or end a
 * Call.
 */
#include "game/mods/lua/mod_watch.h"

#include <utility>

namespace tavrel {

constexpr int LOOKS = 10; ///< of one call, before it hangs

ModWatch::ModWatch(Tell tell, std::chrono::milliseconds patience)
    : tell_(std::move(tell)), patience_(patience), thread_([this] { look(); }) {}

ModWatch::~ModWatch() {
    {
        const std::lock_guard guard(lock_);
        ending_ = true;
    }
    ended_.notify_all();
    thread_.join();
}

void ModWatch::look() {
    std::unique_lock guard(lock_);
    // With a patience of 4000 ms it looks every 400 ms, and the eleventh look without a change
    // reports the call.
    while (!ended_.wait_for(guard, patience_ / LOOKS, [this] { return ending_; })) {
        // Looks are counted, not time: a computer that slept has not waited.
        if (!calls_.empty() && hanging_.empty() && ++looks_ > LOOKS) {
            hanging_ = *calls_.back();
            tell_(hanging_, true);
        }
    }
}

void ModWatch::moved() {
    looks_ = 0;
    if (!hanging_.empty()) {
        tell_(std::exchange(hanging_, {}), false);
    }
}

ModWatch::Call::Call(ModWatch* watch, const std::string& mod) : watch_(watch) {
    if (watch_ != nullptr) {
        const std::lock_guard guard(watch_->lock_);
        watch_->moved();
        watch_->calls_.push_back(&mod);
    }
}

ModWatch::Call::~Call() {
    if (watch_ != nullptr) {
        const std::lock_guard guard(watch_->lock_);
        watch_->moved();
        watch_->calls_.pop_back();
    }
}

} // namespace tavrel
