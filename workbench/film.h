#pragma once

#include <vector>

#include "game/core/picture.h"

namespace tavrel::workbench {

/// Pictures side by side, so many in a row, with some paper between them.
Picture sheet_of(const std::vector<Picture>& pictures, int columns);

} // namespace tavrel::workbench
