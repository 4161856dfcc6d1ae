#pragma once

#include <QVariantList>

#include "game/input/touch_pad.h"

namespace tavrel {

/// What TouchButtons.qml paints of a pad whose units are those of the page: "x", "y", "width",
/// "height", "corner", "fill", "border", "borderWidth", "label", "labelSize", "labelColor".
QVariantList touch_shapes(const Gen2TouchPad& pad);

} // namespace tavrel
