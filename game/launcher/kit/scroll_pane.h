#pragma once

#include "game/launcher/kit/pressable.h"

namespace tavrel {

/// Shows a part of something taller. The page places what is scrolled by `shown`, which runs after
/// `offset` in `pace` milliseconds.
///
/// It takes the focus itself only where it holds nothing that does, and only while there is
/// something to scroll.
class ScrollPane : public Pressable {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem* content MEMBER content_ NOTIFY contentChanged) ///< what is scrolled
    Q_PROPERTY(qreal contentHeight READ content_height WRITE set_content_height NOTIFY rangeChanged)
    Q_PROPERTY(qreal covered MEMBER covered NOTIFY coveredChanged) ///< by a bar, at its foot
    Q_PROPERTY(qreal offset READ offset WRITE set_offset NOTIFY offsetChanged)
    Q_PROPERTY(qreal range READ range NOTIFY rangeChanged) ///< the largest offset
    Q_PROPERTY(int pace READ pace NOTIFY paceChanged)

public:
    static constexpr double PAGE = 0.42; ///< share of the height that a press moves
    static constexpr double LINE = 0.1;  ///< and a repeated one
    static constexpr double LEAST_STEP = 40;
    static constexpr double TOUCH_DEADZONE = 12;
    static constexpr double RING_INSET = 8;

    explicit ScrollPane(QQuickItem* parent = nullptr);

    qreal content_height() const { return content_height_; }
    void set_content_height(qreal height);
    qreal offset() const { return offset_; }
    void set_offset(qreal offset);
    qreal range() const { return std::max(0.0, content_height_ - height()); }
    int pace() const { return pace_; }
    bool overflows() const { return content_height_ > height(); }

    /// The next place for a press up (-1) or down (1), in whole points and within the range.
    static double stepped(double offset, int way, bool repeated, double height, double range);

    bool handle_direction(Button direction, bool repeated) override;

    /// Scrolls until a control inside can be seen with its focus ring.
    void reveal(const QQuickItem& inside);

    /// Whether a control inside lies out of sight, where that direction would scroll.
    bool hides(const QQuickItem& inside, Button direction) const;

    /// How far down a control inside ends, with what covers the pane's foot.
    double end_of(const QQuickItem& inside) const;

    // A finger: it stops the pane, takes it along, and lets it run out.
    void hold();
    void follow(double points);
    void glide(double speed);

    qreal covered = 0;

Q_SIGNALS:
    void contentChanged();
    void coveredChanged();
    void rangeChanged();
    void offsetChanged();
    void paceChanged();

protected:
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    void move_to(double offset, int pace);
    void fit();

    QPointer<QQuickItem> content_;
    qreal content_height_ = 0, offset_ = 0;
    int pace_ = 0;
};

} // namespace tavrel
