#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <algorithm>
#include <cmath>

#include "game/launcher/look/display_rules.h"

class QJSEngine;
class QQmlEngine;

namespace tavrel {

class Platform;

/// The display under the launcher's pages, as `Display`.
class LauncherDisplay : public QObject {
    Q_OBJECT
    QML_NAMED_ELEMENT(Display)
    QML_SINGLETON
    Q_PROPERTY(qreal factor READ factor NOTIFY changed) ///< the window's units for one point
    Q_PROPERTY(qreal pixels READ pixels NOTIFY changed) ///< the display's for one point
    Q_PROPERTY(qreal line READ line NOTIFY changed)     ///< a thin one, in points: of whole pixels
    // What notches and system bars cover, in points.
    Q_PROPERTY(qreal left READ left NOTIFY changed)
    Q_PROPERTY(qreal top READ top NOTIFY changed)
    Q_PROPERTY(qreal right READ right NOTIFY changed)
    Q_PROPERTY(qreal bottom READ bottom NOTIFY changed)

public:
    explicit LauncherDisplay(Platform& platform);
    static LauncherDisplay* create(QQmlEngine* engine, QJSEngine*);

    double factor() const { return factor_; }
    double pixels() const { return pixels_; }
    double line() const { return std::max(1.0, std::round(pixels_)) / pixels_; }
    double left() const { return covered_.left / factor_; }
    double top() const { return covered_.top / factor_; }
    double right() const { return covered_.right / factor_; }
    double bottom() const { return covered_.bottom / factor_; }

    /// Looks again: the window may have been turned or moved to another screen.
    void measure();

    /// The height of the bar's band at the foot of a page of that size.
    Q_INVOKABLE static qreal bottomBand(qreal width, qreal height) {
        return Gen2LauncherUI::bottom_band({width, height});
    }

Q_SIGNALS:
    void changed();

private:
    void set(double factor, const SafeArea& covered);

    Platform& platform_;
    double factor_ = 1, pixels_ = 1;
    SafeArea covered_;
};

} // namespace tavrel
