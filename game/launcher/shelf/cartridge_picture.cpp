/*
 * Draws a cartridge from shapes: a plastic shell in the edition's colour, a ridged grip and a
 * label rendered from an SVG, or the bare outline of a missing one. cartridge_picture() looks up
 * the colour, makes a transparent box and lets a CartridgePainter lay body, grip, label and arrow
 * over one another. Both it and paint_cartridge_bay() take their proportions from CartridgeShell,
 * so a picture and its empty place have the same form. Nothing is kept between calls.
 */
#include "game/launcher/shelf/cartridge_picture.h"

#include <QPainter>
#include <QSvgRenderer>
#include <algorithm>

#include "game/launcher/look/qt_text.h"
#include "game/launcher/shelf/cartridge_shell.h"
#include "game/launcher/shelf/shelf_motion.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// The shell's colour by edition. An id without an entry gets a null image from
// cartridge_picture(), whatever assets exist for it.
struct Plastic {
    std::string_view id;
    QRgb color;
};
constexpr Plastic PLASTICS[] = {
    {RomRegistry::TARSEL, 0xff1f7f86},  {RomRegistry::MIRAVO, 0xffe0724a},
    {RomRegistry::OSTRIN, 0xff6b4fa0},  {RomRegistry::BELVAN, 0xff5d8a4a},
    {RomRegistry::CORRITH, 0xff3a3a40}, {RomRegistry::QUENLOE, 0xffc9dfe8},
    {RomRegistry::FALVIK, 0xffb8325f},  {RomRegistry::PELLISK, 0xff4b9bd8},
    {RomRegistry::HADRUNE, 0xff14604f}, {RomRegistry::WENTHAL, 0xffe9b532},
    {RomRegistry::THESSOL, 0xff2b3a6b},
};

QImage empty_box(int width) {
    const int height = static_cast<int>(std::lround(width / ShelfMotion::ASPECT));
    QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds arbitrary pixels, and what lies around the shell must stay see-through.
    image.fill(Qt::transparent);
    return image;
}

QLinearGradient downwards(const QRectF& area, const QColor& top, const QColor& bottom) {
    QLinearGradient gradient(area.topLeft(), area.bottomLeft());
    gradient.setColorAt(0, top);
    gradient.setColorAt(1, bottom);
    return gradient;
}

QColor black(double opacity) {
    return QColor::fromRgbF(0, 0, 0, static_cast<float>(opacity));
}

QColor white(double opacity) {
    return QColor::fromRgbF(1, 1, 1, static_cast<float>(opacity));
}

/// Paints a cartridge that catches the light from above.
class CartridgePainter {
public:
    // The image and the shell are not copied, so both must outlive the painter.
    CartridgePainter(QImage& image, const CartridgeShell& shell, QColor plastic)
        : painter_(&image),
          shell_(shell),
          plastic_(plastic),
          area_(shell.area_in(QRectF(image.rect()))),
          unit_(area_.width() / 1058) {
        painter_.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter_.setPen(Qt::NoPen);
    }

    void paint(const QString& label) {
        paint_body();
        paint_grip();
        paint_label(label);
        // The wide shell is 607 units high and its label ends at 0.88 of that, 73 units above the
        // lower edge. The arrow reaches 46 + 42 = 88 units up and would run into the label. On the
        // upright shell, 1201 units high, 144 units are free.
        if (!shell_.wide) {
            paint_arrow();
        }
    }

private:
    void fill(const QPainterPath& path, const QBrush& brush) { painter_.fillPath(path, brush); }

    static QPainterPath rounded(const QRectF& area, double radius) {
        QPainterPath path;
        path.addRoundedRect(area, radius, radius);
        return path;
    }

    /// The rim of a shape, on its inside.
    QPainterPath rim(const QPainterPath& shape, double thickness) const {
        QPainterPathStroker stroker;
        // A stroke lies half on either side of the outline. It is made twice as wide and cut with
        // the shape, which leaves the asked thickness on the inside.
        stroker.setWidth(2 * thickness * unit_);
        stroker.setJoinStyle(Qt::RoundJoin);
        return stroker.createStroke(shape).intersected(shape);
    }

    void paint_body() {
        const QPainterPath body = shell_.outline(area_);
        QLinearGradient light(area_.topLeft(), area_.bottomLeft());
        light.setColorAt(0, plastic_.lighter(116));
        light.setColorAt(0.25, plastic_);
        light.setColorAt(1, plastic_.darker(118));
        fill(body, light);
        // Two rims, a broad faint one and a narrow strong one over it, both light above and dark
        // below, make the edge look rounded.
        fill(rim(body, 13), downwards(area_, white(0.22), black(0.16)));
        fill(rim(body, 4), downwards(area_, white(0.35), black(0.3)));
    }

    /// A hollow for the thumb.
    void paint_grip() {
        const QRectF grip = CartridgeShell::part(area_, shell_.grip);
        const double round = grip.height() / 2;
        // A slightly larger shape under the grip shows as its edge. Dark above and light below is
        // the reverse of the body's rim, so the grip seems to sink in. It reaches 5 units down but
        // 3 to the other sides, which widens the lit lower lip.
        fill(
            rounded(grip.adjusted(-3 * unit_, -3 * unit_, 3 * unit_, 5 * unit_), round + 4 * unit_),
            downwards(grip, black(0.12), white(0.28)));
        fill(rounded(grip, round), plastic_.darker(112));
        fill(rounded(grip, round), downwards(grip, black(0.2), black(0.0)));
        const int ridges = shell_.wide ? 9 : 11;
        // The ridges' centres span 72% of the grip, so 11 ridges with 10 gaps stand 0.072 of its
        // width apart.
        const double pitch = grip.width() * 0.72 / (ridges - 1);
        for (int i = 0; i < ridges; ++i) {
            // Counted from the middle one: with 11 ridges the factor runs from -5 to 5. The 5
            // units taken off are half a ridge's width. Above and below, 0.26 of the grip's height
            // stays free.
            const QRectF ridge(grip.center().x() + (i - (ridges - 1) / 2.0) * pitch - 5 * unit_,
                               grip.top() + grip.height() * 0.26, 10 * unit_, grip.height() * 0.48);
            fill(rounded(ridge.translated(3 * unit_, 2 * unit_), 5 * unit_), black(0.22));
            fill(rounded(ridge, 5 * unit_), plastic_.lighter(112));
        }
    }

    void paint_label(const QString& file) {
        const QRectF label = CartridgeShell::part(area_, shell_.label);
        const double round = 26 * unit_;
        fill(rounded(label.adjusted(-7 * unit_, -7 * unit_, 7 * unit_, 7 * unit_),
                     round + 7 * unit_),
             downwards(label, black(0.3), white(0.2)));
        // A texture brush repeats beyond its image. The two extra pixels make up for rounding the
        // label's size, so the art does not start again at the right and lower edges.
        QImage art(label.size().toSize() + QSize(2, 2), QImage::Format_ARGB32_Premultiplied);
        art.fill(Qt::transparent);
        QPainter art_painter(&art);
        art_painter.setRenderHint(QPainter::Antialiasing);
        QSvgRenderer(file).render(&art_painter, QRectF(art.rect()));
        // Painting has to be finished before the brush takes the image.
        art_painter.end();
        QBrush brush(art);
        // A texture starts at the painter's origin unless it is moved, here to the label's corner.
        brush.setTransform(QTransform::fromTranslate(label.x(), label.y()));
        const QPainterPath shape = rounded(label, round);
        fill(shape, brush);
        fill(rim(shape, 3), white(0.28));

        QPainterPath shine; // a window somewhere behind the one who looks
        // A slanted band that covers 62% of the label's upper edge and 20% of its lower one.
        // Cutting it with the label's shape keeps it out of the rounded corners.
        shine.moveTo(label.topLeft());
        shine.lineTo(label.left() + label.width() * 0.62, label.top());
        shine.lineTo(label.left() + label.width() * 0.2, label.bottom());
        shine.lineTo(label.bottomLeft());
        fill(shine.intersected(shape), downwards(label, white(0.13), white(0.02)));
    }

    /// This way in.
    void paint_arrow() {
        const QPointF tip(area_.center().x(), area_.bottom() - 46 * unit_);
        // The light copy comes first and 4 units lower. The dark one then covers all but its lower
        // edge, which makes the arrow look pressed in.
        for (const auto& [shift, color] : {std::pair(4.0, white(0.25)), {0.0, black(0.26)}}) {
            QPainterPath arrow(tip + QPointF(0, shift * unit_));
            arrow.lineTo(tip + QPointF(-34, -42 + shift) * unit_);
            arrow.lineTo(tip + QPointF(34, -42 + shift) * unit_);
            arrow.closeSubpath();
            fill(arrow, color);
        }
    }

    QPainter painter_;
    const CartridgeShell& shell_;
    const QColor plastic_;
    const QRectF area_;
    // Members are initialised in the order of their declaration, and this one is computed from
    // `area_`, so it must stay below it.
    const double unit_; // the picture is designed 1058 units wide
};

} // namespace

QImage cartridge_picture(std::string_view game_id, int width) {
    const auto* plastic = std::ranges::find(PLASTICS, game_id, &Plastic::id);
    if (plastic == std::end(PLASTICS) || width <= 0) {
        return {};
    }
    QImage image = empty_box(width);
    // The painter is a temporary that ends with this statement, so it has let go of the image
    // before that is returned.
    CartridgePainter(image, CartridgeShell::of(game_id), plastic->color)
        .paint(":/assets/cartridges/" + qt(game_id) + ".svg");
    return image;
}

void paint_cartridge_bay(QPainter& painter, std::string_view game_id, const QRectF& box,
                         const BayColors& colors, double point) {
    const CartridgeShell& shell = CartridgeShell::of(game_id);
    // The pen is two points wide and centred on the outline, so one point falls outside it. Moving
    // the box's edges in by a point keeps the line from being cut off at the sides. The painter's
    // hint, pen and brush stay changed for the caller.
    const QRectF area = shell.area_in(box.adjusted(point, point, -point, -point));
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(colors.outline, 2 * point));
    painter.setBrush(colors.fill);
    painter.drawPath(shell.outline(area));
    painter.setPen(QPen(colors.parts, 2 * point));
    painter.setBrush(Qt::NoBrush);
    const QRectF grip = CartridgeShell::part(area, shell.grip);
    painter.drawRoundedRect(grip, grip.height() / 2, grip.height() / 2);
    painter.drawRoundedRect(CartridgeShell::part(area, shell.label), 10 * point, 10 * point);
}

} // namespace tavrel
