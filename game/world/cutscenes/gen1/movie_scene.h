#pragma once

#include <coroutine>
#include <utility>
#include <vector>

namespace tavrel {

/// A scene of a Gen1Movie, told in the order in which it happens:
///
///     MovieScene Opening::notice() {
///         write_notice();
///         co_await delay(180);
///         co_await fade_out(); // another scene
///     }
///
/// A scene is a member function of its movie, which neither is copied nor moves. It must not change
/// its parameters: GCC 12 may forget that over a co_await.
class [[nodiscard]] MovieScene {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;
    using Running = std::vector<Handle>; ///< each plays for the one before it

    struct promise_type {
        Running* running = nullptr;

        MovieScene get_return_object() { return MovieScene(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }
    };

    MovieScene() = default;
    MovieScene(MovieScene&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
    MovieScene& operator=(MovieScene&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~MovieScene() {
        if (handle_) {
            handle_.destroy();
        }
    }

    void begin(Running& running) {
        handle_.promise().running = &running;
        running.push_back(handle_);
    }

    // For co_await: the scene that waits goes on when this one has ended.
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle waiting) { begin(*waiting.promise().running); }
    void await_resume() const noexcept {}

private:
    explicit MovieScene(Handle handle) : handle_(handle) {}
    Handle handle_;
};

} // namespace tavrel
