#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>
#include <QObject>

class QImage;
class QJSEngine;
class QQmlEngine;

namespace tavrel {

/// What fills, borders and writes on a button at one moment.
struct ButtonPaint {
    Q_GADGET
    QML_ANONYMOUS
    Q_PROPERTY(QColor fill MEMBER fill)
    Q_PROPERTY(QColor border MEMBER border)
    Q_PROPERTY(QColor ink MEMBER ink)
public:
    QColor fill, border, ink;
};

/// The look of every page of the launcher: colour roles, sizes, and how buttons show their state.
///
/// Pages bind to it as `Theme`, so a change of mode recolours what is on the screen. Sizes are in
/// points, the launcher's unit of layout.
class Gen2LauncherTheme : public QObject {
    Q_OBJECT
    QML_NAMED_ELEMENT(Theme)
    QML_SINGLETON
    Q_PROPERTY(QString mode READ mode NOTIFY changed)
    Q_PROPERTY(bool dark READ is_dark NOTIFY changed)
    Q_PROPERTY(QColor backdropTop MEMBER backdrop_top NOTIFY changed)
    Q_PROPERTY(QColor backdropBottom MEMBER backdrop_bottom NOTIFY changed)
    Q_PROPERTY(QColor surface MEMBER surface NOTIFY changed)
    Q_PROPERTY(QColor onSurface MEMBER on_surface NOTIFY changed)
    Q_PROPERTY(QColor panel MEMBER panel NOTIFY changed)
    Q_PROPERTY(QColor surfaceAlt MEMBER surface_alt NOTIFY changed)
    Q_PROPERTY(QColor line MEMBER line NOTIFY changed)
    Q_PROPERTY(QColor shadow MEMBER shadow NOTIFY changed)
    Q_PROPERTY(QColor text MEMBER text NOTIFY changed)
    Q_PROPERTY(QColor muted MEMBER muted NOTIFY changed)
    Q_PROPERTY(QColor faint MEMBER faint NOTIFY changed)
    Q_PROPERTY(QColor accent MEMBER accent NOTIFY changed)
    Q_PROPERTY(QColor onAccent MEMBER on_accent NOTIFY changed)
    Q_PROPERTY(QColor accentInk READ accentInk NOTIFY changed)
    Q_PROPERTY(QColor success MEMBER success NOTIFY changed)
    Q_PROPERTY(QColor warning MEMBER warning NOTIFY changed)
    Q_PROPERTY(QColor error MEMBER error NOTIFY changed)

public:
    // clang-format off
    enum Size {
        // corners: sheets and floating cards; cards, buttons, rows; fields, menus, rings; full ends
        RADIUS_LG = 22, RADIUS_MD = 14, RADIUS_SM = 10, RADIUS_PILL = 999,
        FOCUS_GAP = 3, // between a control's edge and its focus ring
        FONT_DISPLAY = 28, FONT_TITLE = 19, FONT_BODY = 15, FONT_SMALL = 13, FONT_TINY = 11,
        GAP_XS = 4, GAP_SM = 8, GAP_MD = 14, GAP_LG = 22,
        TOUCH_TARGET = 48, // least height of what is tapped
        LEAST_TARGET = 44, // of what is drawn smaller and takes presses around it
        ICON_SIDE = 23,    // a button's glyph
        MOD_ICON_SIDE = 64,
        PAGE_WIDTH = 992, // of what stands on the launcher's pages: all begin at one left edge
    };
    enum Variant { PRIMARY, NEUTRAL, QUIET, ON_CHIP, DANGER, SEGMENT, TAB };
    // clang-format on
    Q_ENUM(Size)
    Q_ENUM(Variant)

    explicit Gen2LauncherTheme(const QString& mode) { set_mode(mode); }
    static Gen2LauncherTheme* create(QQmlEngine* engine, QJSEngine*);

    /// "light" or "dark"; anything else is light.
    void set_mode(const QString& mode);
    QString mode() const { return dark_ ? "dark" : "light"; }
    bool is_dark() const { return dark_; }

    QColor backdrop_top, backdrop_bottom; ///< the page's background runs from one to the other
    QColor surface, on_surface;           ///< chips and neutral buttons stand out from the page
    QColor panel;                         ///< cards, rows, plain buttons
    QColor surface_alt;                   ///< wells, fields, tracks
    QColor line, shadow;
    QColor text, muted, faint; ///< main, secondary, and captions or disabled
    QColor accent, on_accent;
    QColor success, warning, error;

    Q_INVOKABLE QColor accentWash(qreal opacity = 0.14) const { return alpha(accent, opacity); }

    /// The accent as a colour of texts and lines: lighter on dark pages, where it could not be
    /// read.
    QColor accentInk() const { return dark_ ? blend(accent, Qt::white, 0.38) : accent; }

    /// Ink for a coloured mark on a chip.
    Q_INVOKABLE QColor onChip(const QColor& colour) const {
        return blend(colour, on_surface, 0.45);
    }

    Q_INVOKABLE static QColor alpha(QColor colour, qreal opacity);
    Q_INVOKABLE static QColor blend(const QColor& from, const QColor& to, qreal share);

    /// `lit`: the pointer is over the button or it has the focus. `active`: it stands for the
    /// current choice. The two are shown apart.
    Q_INVOKABLE ButtonPaint button(Variant variant, bool lit, bool active, bool pressed,
                                   bool enabled) const;

    /// A small picture of the background, to be stretched over it: all of it, or the part between
    /// two shares of its height.
    QImage backdrop_texture(double from = 0, double to = 1) const;

Q_SIGNALS:
    void changed();

private:
    QColor pressed_fill(const QColor& fill) const;

    bool dark_ = false;
};

} // namespace tavrel
