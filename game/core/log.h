#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace tavrel {

enum class LogLevel { INFO, WARNING, ERROR };

/// Takes lines from any thread and hands each to every sink as "[topic] message". A sink may be
/// called from any thread too, and must not log itself.
class Log {
public:
    using Sink = std::function<void(LogLevel, const std::string& line)>;

    void info(std::string_view topic, std::string_view message) {
        write(LogLevel::INFO, topic, message);
    }
    void warning(std::string_view topic, std::string_view message) {
        write(LogLevel::WARNING, topic, message);
    }
    void error(std::string_view topic, std::string_view message) {
        write(LogLevel::ERROR, topic, message);
    }

    /// What a person at the screen did, such as opening a map. Scripted runs keep it to themselves.
    void trace(std::string_view topic, std::string_view message) {
        if (tracing) {
            info(topic, message);
        }
    }
    std::atomic<bool> tracing = false;

    void write(LogLevel level, std::string_view topic, std::string_view message);

    /// Returns a number by which the sink can be taken away again.
    int add_sink(Sink sink);
    void remove_sink(int number);

private:
    std::mutex lock_;
    std::vector<std::pair<int, Sink>> sinks_;
    int last_number_ = 0;
};

} // namespace tavrel
