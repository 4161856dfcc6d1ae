#pragma once

#include <string>
#include <string_view>

#include "game/core/clock.h"
#include "game/core/log.h"

namespace tavrel {

/// A logged message as it is read later: "22:13:20 warning [save] Slot 3 was refused".
std::string log_line(const LocalTime& time, LogLevel level, std::string_view message);

/// "2023-11-14T22-13-20": for names of files that sort by time.
std::string file_stamp(const LocalTime& time);

} // namespace tavrel
