#pragma once

#include <QQuickItem>

#include "game/core/screen_frame.h"

namespace tavrel {

/// Shows a ScreenFrame, composed on the graphics card.
///
/// A frame as large as the item, in the window's own pixels, covers it exactly. Any other is
/// enlarged by the largest whole factor that fits, or shrunk until it does, and centred. Each
/// picture is uploaded once for as long as it keeps being shown.
class FrameItem : public QQuickItem {
public:
    explicit FrameItem(QQuickItem* parent = nullptr);

    void show(ScreenFrame frame);

    /// Whether what it shows has not been drawn yet.
    bool is_changed() const { return changed_; }

    /// Its size in the window's own pixels.
    Size pixel_size() const;

    /// Where in the frame a point of the item lies.
    PointF frame_point(QPointF point) const;

protected:
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;

private:
    QRectF frame_area() const;
    double pixel_ratio() const;

    ScreenFrame frame_;
    bool changed_ = false;
};

} // namespace tavrel
