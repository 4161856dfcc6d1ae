#pragma once

#include "game/core/log.h"

class QQmlEngine;

namespace tavrel {

/// Lets pages show what the program draws for them:
///
/// - image://glyph/NAME/SIDE/COLOUR: a glyph, so many pixels wide
/// - image://shadow/RADIUS/SPREAD/COLOUR: the soft shadow around a rounded box, for a BorderImage
///   whose borders are radius + spread
/// - image://backdrop/MODE: the background of a page
/// - image://backdrop/MODE/FROM/TO: a part of it, from one percentage of its height to another,
///   that fades in on the way; with FROM below TO it fades out
void add_launcher_pictures(QQmlEngine& engine, Log& log);

} // namespace tavrel
