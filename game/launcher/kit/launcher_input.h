#pragma once

#include <QtQml/qqmlregistration.h>
#include <QPointer>
#include <QVariantMap>

#include "game/input/focus_guard.h"
#include "game/input/input_labels.h"
#include "services/input_runtime.h"

class QJSEngine;
class QQmlEngine;
class QQuickItem;
class QQuickWindow;

namespace tavrel {

class ActionKey;
class ModalLayer;
class Pressable;
class ScrollPane;

/// Leads keys, pads and fingers to the launcher's pages, as `Input`.
///
/// A press goes to the control that has the focus; then to the action keys of the page or of the
/// sheet on top; what is left of directions moves the focus. Controls, sheets and panes announce
/// themselves. Without any of them it leaves every event alone.
class LauncherInput : public QObject, private FocusWindow {
    Q_OBJECT
    QML_NAMED_ELEMENT(Input)
    QML_SINGLETON
    /// What hints print for "accept", "cancel", "menu", "page_up" and "page_down" on the device in
    /// use; empty on mouse and touch.
    Q_PROPERTY(QVariantMap badges READ badges NOTIFY badgesChanged)
    /// What presses A, B and START in a game: "badge" and "button" of each. Empty on touch.
    Q_PROPERTY(QVariantList playKeys READ play_keys NOTIFY badgesChanged)
    Q_PROPERTY(bool pointer READ pointer NOTIFY deviceChanged) ///< mouse or touch is in use
    Q_PROPERTY(bool touch READ touch NOTIFY deviceChanged)     ///< a finger is
    /// The page's control that has the focus, or will have it back when the sheet over it closes.
    Q_PROPERTY(QQuickItem* pageFocus READ page_focus NOTIFY pageFocusChanged)

public:
    LauncherInput(QQuickWindow& window, InputChain& chain, Gen2InputRuntime& runtime,
                  const Gen2Options& options, InputLabels labels);
    ~LauncherInput() override;
    static LauncherInput* create(QQmlEngine* engine, QJSEngine*);

    QVariantMap badges() const;
    QVariantList play_keys() const;
    bool pointer() const { return VellInputDevice::is_pointer(runtime_.device()); }
    bool touch() const { return runtime_.device() == DeviceKind::TOUCH; }
    bool shows_focus() const { return !pointer(); }

    /// Whether what lies under the mouse lights up: not while a finger is in use, nor when keys or
    /// a pad were used since the mouse has moved.
    bool hovers() const { return !mouse_rests_ && runtime_.device() != DeviceKind::TOUCH; }

    /// A page has been opened: the focus lands on its `landing`, or else on the first control in
    /// it, when the frame has ended. With a pointer in use it stays where it is.
    Q_INVOKABLE void land(QQuickItem* page);

    /// Where the focus is placed on the page that is open now, or null.
    Q_INVOKABLE QQuickItem* landing() const;

    /// Where it goes up from the page's first controls: the page's tab.
    Q_INVOKABLE void setEdgeUp(QQuickItem* tab);

    /// Where it goes down from the last ones: what floats over the page. From there, up leads back.
    Q_INVOKABLE void setEdgeDown(QQuickItem* control);

    QQuickItem* page_focus() const;

    /// The control that has the focus now, whatever device is in use, or null.
    Q_INVOKABLE QQuickItem* focusedItem() const;

    /// Something else lies under the pointer all at once: the second press of a double one was not
    /// meant for it. Sheets tell it themselves when they open and close, and so do pages.
    Q_INVOKABLE void expectStrayPress() { since_change_ = 0; }

    /// Part of the page has been covered: as soon as it is laid out, what has the focus is scrolled
    /// into sight again.
    Q_INVOKABLE void revealFocus() { unseen_ = LAYOUT_TICKS; }

    /// The control that has the focus, or null.
    Pressable* focused_control() const;

    /// Null takes the focus away. One that cannot take it changes nothing.
    void focus(Pressable* control);

    /// To the control that follows in the order of the page.
    Q_INVOKABLE void focusNext() { step_focus(1); }

    /// What is typed counts as it stands, as if the focus had left its field.
    Q_INVOKABLE void finishTyping();

    /// Places a missing focus as soon as the page is laid out.
    void place_focus_later() { misplaced_ = LAYOUT_TICKS; }

    /// At once, for a page with a `landing`, which needs no layout.
    void place_focus();

    /// Closes the sheet opened last; false if there is none.
    bool close_top_sheet();

    /// Once in every tick of the display, with its seconds.
    void tick(double seconds);

    // For the pages' items.
    void add(Pressable& control);
    void forget(Pressable& control);
    void lose(Pressable& control); ///< it can no longer have the focus
    void pointer_pressed(Pressable& control);
    void add(ActionKey& key) { keys_.push_back(&key); }
    void forget(ActionKey& key) { std::erase(keys_, &key); }
    void open(ModalLayer& layer);
    void close(ModalLayer& layer);

Q_SIGNALS:
    void deviceChanged();
    void badgesChanged();
    void pageFocusChanged();

private:
    FocusControl controls() const override;
    ControlId focused() const override;
    void focus(ControlId control) override;

    void tell_page_focus();
    void reveal_focus() const;
    void keep_in_sight();
    void follow_mouse(const InputEvent& event);
    bool comes_too_soon(const InputEvent& event);
    ScrollPane* pane_around_focus() const;
    bool handle_first(const InputEvent& event);
    bool handle_unused(const InputEvent& event);
    bool handle_touch(const InputEvent& event);
    void measure_drag(double seconds);
    bool move_focus(Button direction, bool repeated);
    void step_focus(int way);
    void start_drag(const InputEvent& event);
    ModalLayer* top_modal() const;
    bool reachable(const QQuickItem& item) const;

    QQuickWindow& window_;
    Gen2InputRuntime& runtime_;
    const Gen2Options& options_;
    const InputLabels labels_;
    Gen2FocusGuard guard_;

    std::vector<Pressable*> controls_;
    std::vector<ActionKey*> keys_;    ///< the newest last
    std::vector<ModalLayer*> modals_; ///< the topmost last
    QPointer<Pressable> focused_, page_focus_, under_pointer_;
    QPointer<QQuickItem> page_, edge_up_, edge_down_;
    static constexpr int LAYOUT_TICKS = 2;
    int misplaced_ = 0; ///< ticks until the focus is placed; 0: it is where it should be
    int unseen_ = 0;    ///< and until it is scrolled into sight
    int turned_ = 0;    ///< the same, since the window has another size
    QSize size_;
    double focus_end_ = 0;    ///< how far down it reached in its pane
    bool focus_seen_ = false; ///< it was not scrolled away before that
    bool landed_ = true;
    bool mouse_rests_ = false;
    double since_change_ = 1000;  ///< seconds since a sheet came or went, or its content did
    double since_press_ = 1000;   ///< of a mouse or finger, the last one that counted
    QPointF press_;               ///< where the last one was
    QPointer<Pressable> pressed_; ///< took the last one that counted

    struct Drag {
        QPointer<ScrollPane> pane;
        int finger = 0;
        double y = 0, travel = 0, speed = 0; ///< points, and points in a second
        double moved = 0, still = 0;         ///< points in this tick, seconds since it moved
        bool moving = false;
    } drag_;

    Connection first_, unused_, device_, scheme_;
};

} // namespace tavrel
