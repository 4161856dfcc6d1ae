#pragma once

#include <QColor>
#include <QImage>
#include <QString>

#include "game/core/log.h"

namespace tavrel {

/// The interface's glyphs: one drawing each, on a grid of 24 units, in whatever colour is asked
/// for.
namespace VellLauncherIcon {

inline constexpr int GRID = 24;

bool has_glyph(const QString& glyph);

/// Where its drawing lies among what is built into the program; "" for an unknown glyph.
QString source_path(const QString& glyph);

/// A picture of twice the side in pixels, so that it stays sharp on dense displays; the ink is
/// opaque. Nothing, and a warning in the log, if it cannot be drawn.
QImage raster(const QString& glyph, int side, const QColor& colour, Log& log);

} // namespace VellLauncherIcon

} // namespace tavrel
