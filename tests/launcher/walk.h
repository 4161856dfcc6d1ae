#pragma once

#include <functional>
#include <string>
#include <vector>

#include "launcher_window.h"

namespace tavrel {

struct WindowSize {
    int width, height;
};
/// A phone in both positions, a small window and a usual one.
inline constexpr WindowSize WINDOW_SIZES[] = {{390, 844}, {844, 390}, {960, 720}, {1366, 768}};

/// Goes in the four directions from every control of the page that is open, by keys. Answers what
/// is wrong: a control that cannot be reached or left, or has the focus out of sight.
std::vector<std::string> walk(LauncherWindow& window);

/// Presses one control after the other, each after `open`. Answers what the log complains of.
std::vector<std::string> press_all(LauncherWindow& window, const std::function<void()>& open);

} // namespace tavrel
