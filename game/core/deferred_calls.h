#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace tavrel {

/// Work put off until the outermost frame has ended, such as destroying what is running now.
class DeferredCalls {
public:
    void later(std::function<void()> call) { calls_.push_back(std::move(call)); }

    /// Keeps an object that was detached in its own callback until the frame has ended.
    template <typename T>
    void destroy_later(std::unique_ptr<T> object) {
        later([kept = std::shared_ptr<T>(std::move(object))]() mutable { kept.reset(); });
    }

    /// Runs what was put off so far, in order. Calls added meanwhile wait for the next run.
    void run();

    bool empty() const { return calls_.empty(); }

private:
    std::vector<std::function<void()>> calls_;
};

} // namespace tavrel
