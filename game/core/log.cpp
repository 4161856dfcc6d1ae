/*
 * Hands each line to all sinks under one lock, which also guards the list and its numbering.
 */
#include "game/core/log.h"

#include "game/core/text.h"

namespace tavrel {

void Log::write(LogLevel level, std::string_view topic, std::string_view message) {
    const std::string line = sound_text("[" + std::string(topic) + "] " + std::string(message));
    // Held while the sinks run: once remove_sink() has returned, that sink is no longer running or
    // called.
    const std::lock_guard guard(lock_);
    for (const auto& [number, sink] : sinks_) {
        sink(level, line);
    }
}

int Log::add_sink(Sink sink) {
    const std::lock_guard guard(lock_);
    sinks_.emplace_back(++last_number_, std::move(sink));
    return last_number_;
}

void Log::remove_sink(int number) {
    const std::lock_guard guard(lock_);
    std::erase_if(sinks_, [&](const auto& sink) { return sink.first == number; });
}

} // namespace tavrel
