#pragma once

#include <QBasicTimer>
#include <QElapsedTimer>

#include "platform/desktop_window.h"
#include "platform/frame_item.h"
#include "platform/frame_pacer.h"
#include "platform/held_inputs.h"

namespace tavrel {

/// The program's window: a frame, QML pages above it, ticks from the display, and the way of Qt's
/// events into the input chain.
///
/// Qt itself stands in the chain's second stage: an event reaches the pages when the first stage
/// and newer handlers of the second have left it, and the third stage when no page has used it.
class MainWindow : public DesktopWindow {
    Q_OBJECT
public:
    explicit MainWindow(InputChain& input);

    FrameItem& frame() { return frame_; }
    HeldInputs& held_inputs() { return held_; }

    /// Shows it, in its mode. Qt's own show() would forget the mode.
    void open();

    void set_frame_cap(int frames_per_second) { pacer_.set_cap(frames_per_second); }

    /// Ticks and draws one picture at once, whatever the display's pace. `drawing` is called
    /// between the two.
    void next_picture(double seconds, const std::function<void()>& drawing);

    /// Whether somebody may see another picture. While one is held back, as on a window that has
    /// just been covered, the next would hold up the program, sound and all.
    bool takes_pictures() const;

    /// Whether the pointer lies over the picture. A title bar of Qt's own would show the same one.
    bool has_pointer() const { return has_pointer_; }

    /// The window's pixels as they are drawn.
    Picture snapshot();

    /// The video adapter's name, once a first picture has been drawn.
    std::string adapter() const;

    /// At the display's pace, with the seconds since the last time, whether anything is drawn or
    /// not. A hidden window ticks on, so that an import goes on too.
    Signal<double> ticked;

    /// Asked when the user closes it; without it, or if it answers yes, the window is closed().
    std::function<bool()> may_close;
    Signal<> closed;

protected:
    void closeEvent(QCloseEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    bool event(QEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

private:
    struct QtEvent {
        QEvent* event = nullptr;
        const InputEvent* input = nullptr; // the one of its inputs that is on its way
        bool delivered = false;
        bool used = false;
    };

    void picture_shown(double when);
    bool is_picture_coming() const;
    void tick();
    void tick_at(double when);
    double now() const { return static_cast<double>(time_.nsecsElapsed()) * 1e-9; }
    void read_adapter();

    bool lead_through_chain(QEvent* event, const std::vector<InputEvent>& inputs);
    bool deliver_to_pages(const InputEvent& input);

    InputChain& input_;
    HeldInputs held_;
    FrameItem frame_;
    FramePacer pacer_;
    QElapsedTimer time_;
    QBasicTimer due_;      // the next tick, unless a picture is shown before
    bool drawing_ = false; // a picture is on its way to the display
    bool unseen_ = false;  // one did not get there
    double unseen_since_ = 0;
    bool stepped_ = false; // next_picture() ticks, the display does not
    bool has_pointer_ = false;
    QtEvent* current_ = nullptr;
    Connection pages_;
    mutable std::mutex adapter_lock_;
    std::string adapter_;
};

} // namespace tavrel
