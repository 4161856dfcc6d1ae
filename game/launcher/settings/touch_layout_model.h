#pragma once

#include <QObject>
#include <QRectF>
#include <QVariantList>
#include <functional>
#include <memory>

#include "game/input/touch_pad.h"
#include "game/options/options.h"

namespace tavrel {

/// The sheet on which the on-screen buttons are dragged to their places. They lie where a game
/// shows them. Whatever changes counts at once, and is stored when the sheet closes.
class TouchLayoutModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(int size READ size WRITE set_size NOTIFY changed)          ///< in hundredths
    Q_PROPERTY(int opacity READ opacity WRITE set_opacity NOTIFY changed) ///< in hundredths
    Q_PROPERTY(bool sideways READ sideways NOTIFY changed)     ///< the arrangement that is edited
    Q_PROPERTY(QVariantList shapes READ shapes NOTIFY changed) ///< of touch_shapes(), in points

public:
    static constexpr int STEPS = 100;

    TouchLayoutModel(TouchControls& controls, Gen2Options& options, std::function<void()> closed);

    /// The sheet's size and what notches cover of it, in points, with the pixels for one.
    Q_INVOKABLE void place(qreal width, qreal height, const QRectF& free, qreal pixels);

    // A pointer on the sheet. press() answers whether it has taken hold of a button.
    Q_INVOKABLE bool press(qreal x, qreal y) { return point(InputKind::MOUSE_BUTTON, true, x, y); }
    Q_INVOKABLE void drag(qreal x, qreal y) { point(InputKind::MOUSE_MOVE, false, x, y); }
    Q_INVOKABLE void drop(qreal x, qreal y) { point(InputKind::MOUSE_BUTTON, false, x, y); }

    /// Where a bar of that size covers no button: its upper edge, as near to the top as can be.
    /// `room` is where it may lie; the top of that, if buttons are everywhere.
    Q_INVOKABLE qreal clearPlace(const QSizeF& bar, const QRectF& room) const;

    /// The sheet has closed.
    Q_INVOKABLE void end();

    int size() const;
    void set_size(int hundredths);
    int opacity() const;
    void set_opacity(int hundredths);
    bool sideways() const { return pad_ && pad_->orientation() == Orientation::LANDSCAPE; }
    QVariantList shapes() const;

Q_SIGNALS:
    void changed();

private:
    bool point(InputKind kind, bool pressed, qreal x, qreal y);

    const Gen2Options& options_;
    VellTouchLayout& layout_;
    std::unique_ptr<Gen2TouchPad> pad_; ///< the active one until the sheet closes
    std::function<void()> closed_;
    Connection redraw_;
};

} // namespace tavrel
