#pragma once

#include "game/core/log.h"

class QQmlEngine;

namespace tavrel {

/// Lets pages show what the program draws for them:
///
/// - image://glyph/NAME/SIDE/COLOUR: a glyph
/// - image://shadow/RADIUS/SPREAD/COLOUR: the soft shadow around a rounded box, for a BorderImage
///   whose borders are radius + spread
/// - image://backdrop/MODE: the background of a page
void add_launcher_pictures(QQmlEngine& engine, Log& log);

} // namespace tavrel
