#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace tavrel {

/// Keeps a listener connected for as long as it lives.
class Connection {
public:
    Connection() = default;
    explicit Connection(std::shared_ptr<bool> alive) : alive_(std::move(alive)) {}
    Connection(Connection&& other) noexcept : alive_(std::move(other.alive_)) {}
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            end();
            alive_ = std::move(other.alive_);
        }
        return *this;
    }
    ~Connection() { end(); }

    bool connected() const { return alive_ && *alive_; }

    void end() {
        if (alive_) {
            *alive_ = false;
            alive_.reset();
        }
    }

    /// Leaves the listener connected until the signal itself goes.
    void release() { alive_.reset(); }

private:
    std::shared_ptr<bool> alive_;
};

/// The connection of something under way, such as a download: `given_up` is called when it ends,
/// and not when it is released. Whoever calls it must cope with work that is long done.
inline Connection connect_work(std::function<void()> given_up) {
    return Connection(
        std::shared_ptr<bool>(new bool(true), [given_up = std::move(given_up)](bool* alive) {
            const bool ended = !*alive;
            delete alive;
            if (ended) {
                given_up();
            }
        }));
}

/// Something that happened, told at once to whoever listens.
///
/// A listener may end its own connection or another's, add listeners (they hear the next call) and
/// even destroy the signal. Finish your own state first and raise last.
template <typename... Args>
class Signal {
public:
    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    [[nodiscard]] Connection connect(std::function<void(Args...)> listener) {
        list_->drop_ended(); // a signal that is never raised must not keep them all
        auto alive = std::make_shared<bool>(true);
        list_->slots.push_back(std::make_shared<Slot>(Slot{alive, std::move(listener)}));
        return Connection(std::move(alive));
    }

    /// Connects for the life of the signal: for a listener that surely lives longer.
    void listen(std::function<void(Args...)> listener) { connect(std::move(listener)).release(); }

    void operator()(Args... args) const {
        const auto list = list_; // the signal may go while it speaks
        const std::size_t count = list->slots.size();
        ++list->calls;
        for (std::size_t i = 0; i < count; ++i) {
            const auto slot = list->slots[i];
            if (*slot->alive) {
                slot->listener(args...);
            }
        }
        --list->calls;
        list->drop_ended();
    }

    bool has_listeners() const {
        for (const auto& slot : list_->slots) {
            if (*slot->alive) {
                return true;
            }
        }
        return false;
    }

private:
    struct Slot {
        std::shared_ptr<bool> alive;
        std::function<void(Args...)> listener;
    };
    struct Listeners {
        std::vector<std::shared_ptr<Slot>> slots;
        int calls = 0;

        /// Only when no call is still counting through them.
        void drop_ended() {
            if (calls == 0) {
                std::erase_if(slots, [](const auto& slot) { return !*slot->alive; });
            }
        }
    };
    std::shared_ptr<Listeners> list_ = std::make_shared<Listeners>();
};

} // namespace tavrel
