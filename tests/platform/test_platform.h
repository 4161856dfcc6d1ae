#pragma once

#include <vector>

#include "platform/platform.h"

namespace tavrel {

/// The one platform of the test program, drawn in memory. It lives until the program ends.
Platform& test_platform();

/// Lets the event loop run until `done` holds; false after some seconds.
bool wait_until(const std::function<bool()>& done);

} // namespace tavrel
