/*
 * Holds the launcher's colours for light and dark mode and derives from them how buttons look.
 * set_mode fills the colour members from the table of roles and then signals the change; the other
 * methods read those members afresh, so their results follow the mode. button() picks base colours
 * by variant first and then changes them for disabled, pressed or lit, in that order of
 * precedence.
 */
#include "game/launcher/look/theme.h"

#include <QImage>
#include <QLinearGradient>
#include <QPainter>

#include "game/launcher/kit/launcher_kit.h"

namespace tavrel {

namespace {

// Ties a colour member to its value in both modes, so a new role needs a row in the table to get a
// colour. Values of eight digits begin with the alpha: "#8c000000" is black at 140 of 255.
struct Role {
    QColor Gen2LauncherTheme::*colour;
    const char* light;
    const char* dark;
};

// clang-format off
constexpr Role ROLES[] = {
    {&Gen2LauncherTheme::backdrop_top,    "#f7f7f8",   "#1c1c1e"},
    {&Gen2LauncherTheme::backdrop_bottom, "#eaeaec",   "#131314"},
    {&Gen2LauncherTheme::surface,         "#464445",   "#f2f2f2"},
    {&Gen2LauncherTheme::on_surface,      "#f2f2f2",   "#333333"},
    {&Gen2LauncherTheme::panel,           "#ffffff",   "#232324"},
    {&Gen2LauncherTheme::surface_alt,     "#eeeeef",   "#1a1a1b"},
    {&Gen2LauncherTheme::line,            "#dededf",   "#3a3a3c"},
    {&Gen2LauncherTheme::shadow,          "#291a1a1c", "#8c000000"},
    {&Gen2LauncherTheme::text,            "#252525",   "#f2f2f2"},
    {&Gen2LauncherTheme::muted,           "#5c5c5e",   "#a3a3a5"},
    {&Gen2LauncherTheme::faint,           "#909093",   "#76767a"},
    {&Gen2LauncherTheme::accent,          "#4756e7",   "#4756e7"},
    {&Gen2LauncherTheme::on_accent,       "#ffffff",   "#ffffff"},
    {&Gen2LauncherTheme::success,         "#1c9b62",   "#43c98a"},
    {&Gen2LauncherTheme::warning,         "#b97c25",   "#e0a94f"},
    {&Gen2LauncherTheme::error,           "#cf4a45",   "#ef7f79"},
};
// clang-format on

const QColor CLEAR(0, 0, 0, 0);

} // namespace

// QML gets the theme that the engine's kit holds, not one of its own, so a change of mode there
// reaches the pages.
Gen2LauncherTheme* Gen2LauncherTheme::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).theme());
}

void Gen2LauncherTheme::set_mode(const QString& mode) {
    dark_ = mode == "dark";
    for (const Role& role : ROLES) {
        this->*role.colour = QColor(dark_ ? role.dark : role.light);
    }
    // Sent once all roles are set, so that no binding mixes colours of two modes. It is sent even
    // if the mode is the same as before.
    Q_EMIT changed();
}

QColor Gen2LauncherTheme::alpha(QColor colour, qreal opacity) {
    // Replaces the alpha the colour had; it does not multiply it.
    colour.setAlphaF(static_cast<float>(std::clamp(opacity, 0.0, 1.0)));
    return colour;
}

QColor Gen2LauncherTheme::blend(const QColor& from, const QColor& to, qreal share) {
    const auto t = static_cast<float>(share);
    // Works on the alpha too. A channel of 0.5 taken towards white by 0.08 becomes 0.54; the clamp
    // catches shares outside 0 to 1.
    const auto mix = [t](float a, float b) { return std::clamp(a + (b - a) * t, 0.0F, 1.0F); };
    return QColor::fromRgbF(mix(from.redF(), to.redF()), mix(from.greenF(), to.greenF()),
                            mix(from.blueF(), to.blueF()), mix(from.alphaF(), to.alphaF()));
}

QColor Gen2LauncherTheme::pressed_fill(const QColor& fill) const {
    // A clear fill has no colour to darken or lighten, so the press shows as a wash of the accent.
    if (fill.alpha() == 0) {
        return accentWash(0.18);
    }
    const QColor pressed = dark_ ? blend(fill, Qt::white, 0.08) : blend(fill, Qt::black, 0.1);
    // Mixing with opaque white or black also raises the alpha, from 0.12 to about 0.19 in dark
    // mode; the fill gets its own back.
    return alpha(pressed, fill.alphaF());
}

ButtonPaint Gen2LauncherTheme::button(Variant variant, bool lit, bool active, bool pressed,
                                      bool enabled) const {
    // A disabled button never looks lit, but it may still count as reached through `active`.
    lit = lit && enabled;
    const bool reached = lit || active;
    ButtonPaint paint{CLEAR, CLEAR, text};
    switch (variant) {
        case PRIMARY:
            paint = {accent, CLEAR, on_accent};
            break;
        case NEUTRAL:
            paint = {reached ? accent : surface, CLEAR, reached ? on_accent : on_surface};
            break;
        case QUIET:
            paint = {active ? accentWash(0.13) : CLEAR, active ? accentWash(0.45) : line,
                     active ? accentInk() : muted};
            break;
        case ON_CHIP:
            paint = {reached ? alpha(on_surface, 0.16) : CLEAR, CLEAR,
                     alpha(on_surface, reached ? 1 : 0.7)};
            break;
        case DANGER:
            paint = {alpha(error, 0.12), alpha(error, 0.4), error};
            break;
        case SEGMENT:
            paint = {active ? surface : CLEAR, CLEAR, active ? on_surface : muted};
            break;
        case TAB:
            // Being lit goes before being active, so the current tab under the pointer shows the
            // accent.
            paint = {lit      ? accent
                     : active ? surface
                              : CLEAR,
                     CLEAR,
                     lit      ? on_accent
                     : active ? on_surface
                              : muted};
            break;
    }
    // A strong fill of alpha 1 drops to 0.18, not 0.4, while the fill of DANGER goes from 0.12 to
    // 0.048. This comes before `pressed`, so a disabled button does not react to a press.
    if (!enabled) {
        // What was clear stays clear, and strong fills fade until the label can be read on them.
        return {alpha(paint.fill, std::min(paint.fill.alphaF() * 0.4, 0.18)),
                alpha(paint.border, paint.border.alphaF() * 0.4), faint};
    }
    // PRIMARY is already filled with the accent, and mixing that with itself would change nothing;
    // so it leans towards the text colour, and its clear border stays clear.
    const auto hovered = [&](const QColor& colour) {
        if (colour.alpha() == 0) {
            return variant == PRIMARY ? colour : accentWash(0.1);
        }
        return blend(colour, variant == PRIMARY ? text : accent, 0.14);
    };
    // The border takes its hover colour even if the button is not lit, as with a press by touch.
    if (pressed) {
        return {pressed_fill(paint.fill), hovered(paint.border), paint.ink};
    }
    return lit ? ButtonPaint{hovered(paint.fill), hovered(paint.border), paint.ink} : paint;
}

QImage Gen2LauncherTheme::backdrop_texture(double from, double to) const {
    constexpr int SIDE = 64;
    QImage image(SIDE, SIDE, QImage::Format_ARGB32_Premultiplied);
    // Runs slanting, from x 9.6 at the top to x 54.4 at the bottom of the 64 pixels.
    QLinearGradient gradient(0.15 * SIDE, 0, 0.85 * SIDE, SIDE);
    gradient.setColorAt(0, backdrop_top);
    gradient.setColorAt(1, backdrop_bottom);
    QBrush brush(gradient);
    // The shift acts on a point before the scaling. From 0.25 to 0.75, the gradient's y 16 lands
    // on 0 and its y 48 on 64, so the wanted part fills the picture. `from` and `to` must differ.
    brush.setTransform(QTransform::fromScale(1, 1 / (to - from)).translate(0, -from * SIDE));
    // The painter is a temporary and ends with this statement, before the image is returned.
    QPainter(&image).fillRect(image.rect(), brush);
    return image;
}

} // namespace tavrel
