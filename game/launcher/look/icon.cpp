/*
 * Turns a glyph's name into a square picture in one ink. A name counts only if it stands in
 * GLYPHS; source_path makes a resource path of it, and raster reads the SVG there, writes the
 * asked colour into it and draws it. Whatever fails on that way ends in the same warning and a
 * null image.
 */
#include "game/launcher/look/icon.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>
#include <algorithm>

#include "game/core/text.h"

namespace tavrel::VellLauncherIcon {

namespace {

constexpr const char* GLYPHS[] = {
    "about",    "back",   "bug",     "check",       "chevron", "close",  "discord",  "display",
    "download", "folder", "gallery", "github",      "mods",    "pad",    "palette",  "play",
    "plus",     "power",  "refresh", "refresh_all", "restart", "save",   "settings", "shelf",
    "sparkle",  "speed",  "text",    "touch",       "trash",   "volume", "warning",
};

} // namespace

bool has_glyph(const QString& glyph) {
    return std::any_of(std::begin(GLYPHS), std::end(GLYPHS),
                       [&](const char* name) { return glyph == name; });
}

QString source_path(const QString& glyph) {
    // A copy, because replace() changes the string it is called on: "refresh_all" lies in
    // refresh-all.svg.
    QString file = glyph;
    return has_glyph(glyph) ? "assets/launcher/icons/" + file.replace('_', '-') + ".svg"
                            : QString();
}

QImage raster(const QString& glyph, int side, const QColor& colour, Log& log) {
    QFile file(":/" + source_path(glyph));
    QByteArray drawing;
    if (has_glyph(glyph) && file.open(QIODevice::ReadOnly)) {
        drawing = file.readAll();
        // Must happen before the renderer parses the text. HexRgb leaves out the alpha, so a half
        // transparent colour still gives opaque ink.
        drawing.replace("currentColor", colour.name(QColor::HexRgb).toLatin1());
    }
    QSvgRenderer renderer;
    if (side <= 0 || drawing.isEmpty() || !renderer.load(drawing)) {
        log.warning("launcher", format_text("Launcher icon '%s' did not rasterise (error %d).",
                                            qPrintable(glyph), static_cast<int>(file.error())));
        return {};
    }
    QImage image(side, side, QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds undefined pixels, and the drawing covers just a part of them.
    image.fill(Qt::transparent);
    QPainter painter(&image);
    renderer.render(&painter);
    return image;
}

} // namespace tavrel::VellLauncherIcon
