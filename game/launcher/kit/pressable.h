#pragma once

#include <QPointer>
#include <QQuickItem>

#include "game/input/button.h"

namespace tavrel {

class LauncherInput;
class LauncherKit;

/// A direction on its way to the control that has the focus. Whoever uses it says so.
class DirectionPress : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(int x MEMBER x CONSTANT) ///< -1 left, 1 right
    Q_PROPERTY(int y MEMBER y CONSTANT) ///< -1 up, 1 down
    Q_PROPERTY(bool repeated MEMBER repeated CONSTANT)
    Q_PROPERTY(bool used MEMBER used)
public:
    int x = 0, y = 0;
    bool repeated = false; ///< the direction is being held
    bool used = false;
};

/// Whatever on a page is pressed with a pointer or reached with keys and pads. It draws nothing:
/// pages fill it, and show its state.
///
/// `lit` says that the pointer is over it or that it has the focus. The focus shows only while keys
/// or a pad are in use, so that nothing stays lit behind a mouse or a finger.
///
/// Keep 2 points or more between two of them: directions do not lead to what touches.
class Pressable : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool focusable READ focusable WRITE set_focusable NOTIFY focusableChanged)
    Q_PROPERTY(bool aside MEMBER aside NOTIFY asideChanged) ///< navigation leaves it out
    Q_PROPERTY(QQuickItem* reach MEMBER reach NOTIFY
                   reachChanged)                           ///< directions find and show all of this
    Q_PROPERTY(qreal slop MEMBER slop_ NOTIFY slopChanged) ///< moving so far ends a press
    Q_PROPERTY(QString sound MEMBER sound_ NOTIFY soundChanged) ///< of a press
    Q_PROPERTY(bool quiet MEMBER quiet_ NOTIFY soundChanged)    ///< no sound when it is reached
    Q_PROPERTY(
        QQuickItem* editor MEMBER editor NOTIFY editorChanged) ///< the text that is edited here
    /// Enabled, or it was until the sheet around it closed: what fades away keeps its look.
    Q_PROPERTY(bool usable MEMBER usable_ NOTIFY stateChanged)
    Q_PROPERTY(bool hovered READ hovered NOTIFY stateChanged)
    Q_PROPERTY(bool focused READ focused NOTIFY stateChanged)
    Q_PROPERTY(bool lit READ lit NOTIFY stateChanged)
    Q_PROPERTY(bool pressed READ pressed NOTIFY stateChanged)

public:
    explicit Pressable(QQuickItem* parent = nullptr);
    ~Pressable() override;

    bool focusable() const { return focusable_; }
    void set_focusable(bool on);
    bool hovered() const { return hovered_; }
    bool focused() const;
    bool lit() const { return hovered_ || focused(); }
    bool pressed() const { return pressed_; }

    /// As if it had been pressed and let go.
    Q_INVOKABLE void click();

    /// Gives it the focus, if it can take it.
    Q_INVOKABLE void takeFocus();

    /// Forgets a press under way: letting go will do nothing.
    void cancel_press();

    /// Whether it used the direction. It has the focus.
    virtual bool handle_direction(Button direction, bool repeated);

    // For LauncherInput.
    void set_focus(bool on);
    void unhover();

    const QQuickItem& place() const {
        return reach ? *reach : static_cast<const QQuickItem&>(*this);
    }

    bool aside = false;
    QPointer<QQuickItem> editor, reach;

Q_SIGNALS:
    void clicked();
    void directed(tavrel::DirectionPress* press);
    void stateChanged();
    void focusableChanged();
    void asideChanged();
    void reachChanged();
    void slopChanged();
    void soundChanged();
    void editorChanged();

protected:
    void componentComplete() override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    void hoverEnterEvent(QHoverEvent* event) override;
    void hoverMoveEvent(QHoverEvent* event) override;
    void hoverLeaveEvent(QHoverEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override { cancel_press(); }

    LauncherInput* input() const;

private:
    void play(const char* sound);
    void set_hovered(bool on);
    void set_pressed(bool on);

    QPointer<LauncherKit> kit_;
    bool usable_ = true, focusable_ = true, focus_ = false, hovered_ = false, pressed_ = false,
         quiet_ = false;
    qreal slop_ = 0;
    QPointF press_point_;
    QRectF press_area_; ///< in the window
    QString sound_ = "click";
};

} // namespace tavrel
