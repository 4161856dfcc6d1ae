/*
 * Paints one still picture for a display: the stretched backdrop, then a cartridge with two lines
 * of text under it, centred as one block. Sizes are given in points and multiplied by a whole unit
 * taken from the display's height. The text is gone through twice, first to add up the block's
 * height and then to draw it, so both passes must use the same fonts and gaps.
 */
#include "game/launcher/look/idle_panel.h"

#include <QGuiApplication>
#include <QPainter>

#include "game/launcher/look/theme.h"
#include "game/launcher/shelf/cartridge_pictures.h"
#include "game/launcher/shelf/shelf_motion.h"
#include "game/rom/rom_registry.h"
#include "platform/qt_images.h"

namespace tavrel {

namespace {

struct Line {
    const char* text;
    int size; // in points, as everything here
    QFont::Weight weight;
    QColor color;
};

// Sets pixels rather than points of the font, so that text grows with `unit` like the rest and not
// with the display's density.
QFont font_of(const Line& line, int unit) {
    QFont font = QGuiApplication::font();
    font.setPixelSize(line.size * unit);
    font.setWeight(line.weight);
    return font;
}

} // namespace

Picture idle_panel(const Folders& folders, const QString& theme, Size area) {
    constexpr double HEIGHT_PER_UNIT = 540;
    constexpr int CARTRIDGE_HEIGHT = 200, GAP = Gen2LauncherTheme::GAP_MD;
    // A height of 1080 gives 2, and 800 gives 1 (1.48 rounded). Below 270 the rounding would give
    // 0 and everything would vanish, hence the least value of 1.
    const int unit = std::max(1, static_cast<int>(std::lround(area.height / HEIGHT_PER_UNIT)));
    const Gen2LauncherTheme look(theme);
    const Line lines[] = {
        {"tavrel", Gen2LauncherTheme::FONT_TITLE, QFont::DemiBold, look.text},
        {"No game running", Gen2LauncherTheme::FONT_SMALL, QFont::Normal, look.muted},
    };

    QImage image(area.width, area.height, QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // Covers the whole image, whose pixels are undefined until then.
    painter.drawImage(image.rect(), look.backdrop_texture());

    int height = CARTRIDGE_HEIGHT * unit;
    for (const Line& line : lines) {
        height += GAP * unit + QFontMetrics(font_of(line, unit)).height();
    }
    int top = (area.height - height) / 2;

    VellCartridgeArt art(folders);
    CartridgePictures pictures(art, folders);
    const int width = static_cast<int>(std::lround(CARTRIDGE_HEIGHT * unit * ShelfMotion::ASPECT));
    const QImage cartridge =
        pictures.picture(std::string(RomRegistry::editions().front().id), {width, width});
    // Placed by the size the picture really has, in a slot of CARTRIDGE_HEIGHT units, so the text
    // below stays put whatever comes back.
    painter.drawImage((area.width - cartridge.width()) / 2,
                      top + (CARTRIDGE_HEIGHT * unit - cartridge.height()) / 2, cartridge);
    top += CARTRIDGE_HEIGHT * unit;

    for (const Line& line : lines) {
        painter.setFont(font_of(line, unit));
        painter.setPen(line.color);
        const QRect row(0, top + GAP * unit, area.width, painter.fontMetrics().height());
        painter.drawText(row, Qt::AlignCenter, line.text);
        top += GAP * unit + row.height();
    }
    painter.end();
    return picture_of(image);
}

} // namespace tavrel
