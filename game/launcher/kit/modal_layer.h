#pragma once

#include <QPointer>
#include <QQuickItem>

namespace tavrel {

class LauncherKit;
class Pressable;

/// A layer over the page that keeps keys, pads and pointers to itself, from open() to close().
class ModalLayer : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    explicit ModalLayer(QQuickItem* parent = nullptr) : QQuickItem(parent) {}
    ~ModalLayer() override { leave(); }

    /// Remembers who has the focus, and places it in the layer when the frame has ended.
    Q_INVOKABLE void enter();

    /// Gives the focus back.
    Q_INVOKABLE void leave();

Q_SIGNALS:
    void dismissed(); ///< the user wants it gone

private:
    QPointer<LauncherKit> kit_;
    QPointer<Pressable> before_;
};

/// Answers an interface action ("cancel", "menu", "page_up" or "page_down") that no control has
/// used, for the part of the page in which it stands. Of several the newest answers. One below an
/// open sheet is silent.
class ActionKey : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString action READ action WRITE set_action NOTIFY actionChanged)
public:
    explicit ActionKey(QQuickItem* parent = nullptr) : QQuickItem(parent) {}
    ~ActionKey() override;

    QString action() const { return action_; }
    void set_action(const QString& action) {
        action_ = action;
        Q_EMIT actionChanged();
    }

Q_SIGNALS:
    void pressed();
    void actionChanged();

protected:
    void componentComplete() override;

private:
    QPointer<LauncherKit> kit_;
    QString action_;
};

} // namespace tavrel
