#include "platform/main_window.h"

#include <QGuiApplication>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QScreen>

#include "platform/input_events.h"
#include "platform/qt_images.h"
#include "platform/screen_fit.h"
#include "platform/window_system.h"

namespace tavrel {

namespace {

constexpr int PATIENCE_MS = 24;       // with a picture that is late; the sound has enough for 50
constexpr int OPENING_MS = 1000;      // the first picture takes its time
constexpr double LOST_SECONDS = 0.25; // a picture that is still not shown will never be

/// Qt Quick accepts every touch, used or not: what counts is whether someone holds on to it.
bool is_used(const QEvent& event) {
    if (event.type() != QEvent::TouchBegin && event.type() != QEvent::TouchUpdate) {
        return event.isAccepted();
    }
    const auto& touch = static_cast<const QTouchEvent&>(event);
    const QList<QEventPoint>& points = touch.points();
    return std::any_of(points.begin(), points.end(), [&](const QEventPoint& point) {
        return touch.exclusiveGrabber(point) || !touch.passiveGrabbers(point).isEmpty();
    });
}

} // namespace

MainWindow::MainWindow(InputChain& input)
    : input_(input),
      held_(input),
      frame_(contentItem()),
      pages_(input.attach(InputStage::FOCUS,
                          [this](const InputEvent& input) { return deliver_to_pages(input); })) {
    setTitle("tavrel");
    setColor(Qt::black);
    resize(960, 720);
    if (!is_offscreen()) {
        new ScreenFit(*this); // it is the window's
    }
    setMinimumSize({320, 288});

    const auto fit = [this] { frame_.setSize(contentItem()->size()); };
    connect(contentItem(), &QQuickItem::widthChanged, &frame_, fit);
    connect(contentItem(), &QQuickItem::heightChanged, &frame_, fit);
    contentItem()->setSize(size()); // Qt would do so once the window is shown: pages lay out twice

    // The picture is handed over on the drawing thread: take the time there, tick here.
    time_.start();
    connect(
        this, &QQuickWindow::frameSwapped, this,
        [this] {
            const double when = now();
            QMetaObject::invokeMethod(
                this, [this, when] { picture_shown(when); }, Qt::QueuedConnection);
        },
        Qt::DirectConnection);
    connect(
        this, &QQuickWindow::beforeRendering, this, [this] { read_adapter(); },
        Qt::DirectConnection);
    connect(qApp, &QGuiApplication::applicationStateChanged, this, [this](auto state) {
        if (state != Qt::ApplicationActive) {
            held_.release_all();
        }
    });
    due_.start(OPENING_MS, Qt::CoarseTimer, this);
}

void MainWindow::open() {
    setVisible(true);
    setIcon(icon()); // Wayland's title bar overlooks what was chosen before it was there
}

Picture MainWindow::snapshot() {
    return picture_of(grabWindow());
}

void MainWindow::closeEvent(QCloseEvent* event) {
    if (may_close && !may_close()) {
        event->ignore();
        if (!is_on_wayland()) { // which lets no window come forward by itself
            raise();            // it has a question, and may lie below another
            requestActivate();
        }
        return;
    }
    QQuickWindow::closeEvent(event);
    if (event->isAccepted()) {
        closed();
    }
}

/// What is let go over a dialog or another window of ours never reaches this one.
void MainWindow::focusOutEvent(QFocusEvent* event) {
    QQuickWindow::focusOutEvent(event);
    held_.release_all();
}

// Ticks.

void MainWindow::next_picture(double seconds, const std::function<void()>& drawing) {
    stepped_ = true;
    QCoreApplication::processEvents();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    ticked(seconds);
    drawing();
    update();
    QEvent draw(QEvent::UpdateRequest);
    QCoreApplication::sendEvent(this, &draw);
    QCoreApplication::sendPostedEvents(this, QEvent::MetaCall); // the picture was shown
    pacer_.next_tick(now());
    pacer_.begin_tick(); // the time until here has been told
    stepped_ = false;
}

void MainWindow::picture_shown(double when) {
    drawing_ = unseen_ = false;
    if (stepped_) {
        return;
    }
    if (screen()) {
        pacer_.set_refresh_rate(screen()->refreshRate());
    }
    const double next = pacer_.after_picture(when);
    if (next > when) {
        tick_at(next);
    } else {
        tick();
    }
}

/// A tick before it would change what it is to show, and nobody would see that frame.
bool MainWindow::is_picture_coming() const {
    return isExposed() && (drawing_ || frame_.is_changed());
}

bool MainWindow::takes_pictures() const {
    const bool held_back = unseen_ && now() - unseen_since_ < LOST_SECONDS;
    return isExposed() && (stepped_ || !held_back);
}

void MainWindow::timerEvent(QTimerEvent* event) {
    if (event->timerId() != due_.timerId()) {
        QQuickWindow::timerEvent(event);
    } else if (stepped_) {
        return;
    } else if (is_picture_coming() && !unseen_) {
        unseen_ = true; // unless it is shown meanwhile
        unseen_since_ = now();
        due_.start(PATIENCE_MS, Qt::PreciseTimer, this);
    } else {
        tick();
    }
}

void MainWindow::tick() {
    ticked(pacer_.begin_tick());
    if (pacer_.wants_picture(frame_.is_changed()) && takes_pictures()) {
        drawing_ = true;
        update();
    }
    tick_at(pacer_.next_tick(now()));
}

void MainWindow::tick_at(double when) {
    const double wait = std::max(when - now(), 0.0);
    due_.start(static_cast<int>(std::lround(wait * 1000)), Qt::PreciseTimer, this);
}

void MainWindow::read_adapter() {
    const std::lock_guard guard(adapter_lock_);
    QOpenGLContext* context = QOpenGLContext::currentContext();
    if (adapter_.empty() && context) {
        const GLubyte* name = context->functions()->glGetString(GL_RENDERER);
        adapter_ = name ? reinterpret_cast<const char*>(name) : "";
    }
}

std::string MainWindow::adapter() const {
    const std::lock_guard guard(adapter_lock_);
    return adapter_;
}

// Input.

bool MainWindow::event(QEvent* event) {
    drawing_ = drawing_ || event->type() == QEvent::UpdateRequest;
    if (is_repeated_release(*event)) {
        return true;
    }
    if (event->type() == QEvent::TouchCancel) {
        held_.release_fingers();
    }
    if (event->type() == QEvent::Enter || event->type() == QEvent::MouseMove) {
        has_pointer_ = true;
    } else if (event->type() == QEvent::Leave) {
        has_pointer_ = false;
    }
    const std::vector<InputEvent> inputs = inputs_of(*event);
    return inputs.empty() ? DesktopWindow::event(event) : lead_through_chain(event, inputs);
}

bool MainWindow::lead_through_chain(QEvent* event, const std::vector<InputEvent>& inputs) {
    QtEvent current{event};
    QtEvent* outer = std::exchange(current_, &current);
    bool used = false;
    for (const InputEvent& input : inputs) {
        current.input = &input;
        used = input_.dispatch(input) || used;
    }
    current_ = outer;
    // A touch that nobody took would come again, as a mouse event.
    event->setAccepted(used || event->isPointerEvent());
    return true;
}

/// Hands the system's event that is on its way to Qt, once however many inputs it stands for.
/// Inputs injected meanwhile have none: Qt never learns of them.
bool MainWindow::deliver_to_pages(const InputEvent& input) {
    QtEvent* const current = current_;
    if (!current || current->input != &input) {
        return false;
    }
    if (!current->delivered) {
        current->delivered = true;
        current->event->ignore(); // until a page takes it
        current_ = nullptr;
        QQuickWindow::event(current->event);
        current_ = current;
        current->used = is_used(*current->event);
    }
    return current->used;
}

} // namespace tavrel
