/*
 * Formats times with zero-padded fields, so that file stamps sort as plain text, and levels in a
 * column seven wide, so that messages line up.
 */
#include "services/log_text.h"

#include "game/core/text.h"

namespace tavrel {

std::string log_line(const LocalTime& time, LogLevel level, std::string_view message) {
    constexpr const char* LEVELS[] = {"print", "warning", "error"}; // by LogLevel
    // The message is appended and not formatted, so a percent sign in it stays as it is.
    return format_text("%02d:%02d:%02d %-7s ", time.hour, time.minute, time.second,
                       LEVELS[static_cast<int>(level)])
        .append(message);
}

std::string file_stamp(const LocalTime& time) {
    return format_text("%04d-%02d-%02dT%02d-%02d-%02d", time.year, time.month, time.day, time.hour,
                       time.minute, time.second);
}

} // namespace tavrel
