#pragma once

#include "game/core/files/folders.h"
#include "game/core/picture.h"

class QString;

namespace tavrel {

/// What a second display shows while no game runs: a cartridge, the program's name and a line, in
/// the launcher's look. `theme` is the look's name, `area` the display's size in pixels.
Picture idle_panel(const Folders& folders, const QString& theme, Size area);

} // namespace tavrel
