#include "platform/platform.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <xcb/xcb.h>

#include <QAnimationDriver>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QInputDevice>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QQmlEngine>
#include <QSocketNotifier>
#include <QThreadPool>
#include <QVariantAnimation>
#include <clocale>
#include <csignal>
#include <future>

#include "game/core/files/files.h"
#include "platform/dialogs.h"
#include "platform/https.h"
#include "platform/key_labels.h"
#include "platform/main_window.h"
#include "platform/qt_desktop.h"
#include "platform/qt_images.h"
#include "platform/qt_windows.h"
#include "platform/sdl_pads.h"
#include "platform/sdl_stream.h"
#include "platform/unheard_stream.h"
#include "platform/window_system.h"

namespace tavrel {

namespace {

Log* qt_log = nullptr; // Qt takes a plain function

/// Qt may call it from any thread.
void log_qt_message(QtMsgType type, const QMessageLogContext&, const QString& text) {
    const LogLevel level = type == QtDebugMsg || type == QtInfoMsg ? LogLevel::INFO
                           : type == QtWarningMsg                  ? LogLevel::WARNING
                                                                   : LogLevel::ERROR;
    if (qt_log) {
        qt_log->write(level, "qt", text.toStdString());
    }
    if (type == QtFatalMsg) {
        std::fprintf(stderr, "tavrel: %s\n", qPrintable(text)); // the last that anyone hears
    }
}

bool set(const char* variable) {
    return !qEnvironmentVariableIsEmpty(variable);
}

/// An X server that loses its last client starts anew and turns away whoever comes meanwhile. So
/// the connection that tried it stays until Qt has its own.
std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> first_connection(nullptr,
                                                                              xcb_disconnect);

bool x11_answers() {
    first_connection.reset(xcb_connect(nullptr, nullptr));
    return xcb_connection_has_error(first_connection.get()) == 0;
}

bool wayland_answers() {
    const std::filesystem::path path =
        path_of(qgetenv("XDG_RUNTIME_DIR").toStdString()) /
        path_of(qgetenv("WAYLAND_DISPLAY").toStdString()); // one that is whole stays as it is
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    if (path.native().size() >= sizeof address.sun_path) {
        return false;
    }
    std::strcpy(address.sun_path, path.c_str());
    const int tried = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const bool answers =
        connect(tried, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    close(tried);
    return answers;
}

/// Ends the event loop when the terminal or the system asks the program to stop, so that it can
/// still put its things in order.
class StopRequests {
public:
    StopRequests() {
        if (pipe2(pipe_, O_CLOEXEC | O_NONBLOCK) == 0) {
            notifier_ = std::make_unique<QSocketNotifier>(pipe_[0], QSocketNotifier::Read);
            QObject::connect(notifier_.get(), &QSocketNotifier::activated, qApp,
                             [] { QGuiApplication::exit(); });
            for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
                std::signal(signal, [](int) { [[maybe_unused]] auto _ = write(pipe_[1], "", 1); });
            }
        }
    }
    ~StopRequests() {
        for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
            std::signal(signal, SIG_DFL);
        }
        notifier_.reset();
        close(pipe_[0]);
        close(pipe_[1]);
    }

private:
    static inline int pipe_[2] = {-1, -1};
    std::unique_ptr<QSocketNotifier> notifier_;
};

/// QGuiApplication keeps references to its arguments.
///
/// The style is for Qt's own file dialog, which ends the program where the desktop's is not
/// installed.
struct Arguments {
    int count = 3;
    char name[7] = "tavrel", option[7] = "-style", style[6] = "Basic";
    char* list[4] = {name, option, style, nullptr};
};

/// Qt turns the C library to the user's language. Numbers, letters and sorting belong to the game
/// and its mods, for whom they are the same everywhere; what the system says keeps its umlauts.
///
/// On Wayland Qt turns to the user's letters again once somebody types: this thread keeps its own.
struct PlainLocale {
    PlainLocale() {
        const std::string words = std::setlocale(LC_MESSAGES, nullptr);
        std::setlocale(LC_ALL, "C");
        std::setlocale(LC_CTYPE, "C.UTF-8");
        std::setlocale(LC_MESSAGES, words.c_str());
        uselocale(kept_ = duplocale(LC_GLOBAL_LOCALE));
    }
    ~PlainLocale() {
        uselocale(LC_GLOBAL_LOCALE);
        freelocale(kept_);
    }

private:
    locale_t kept_;
};

/// Qt Quick ends the program where it finds no OpenGL. There the windows are drawn in software, as
/// hidden ones are.
struct WayToDraw {
    WayToDraw() {
        const bool chosen = set("QT_QUICK_BACKEND") || set("QSG_RHI_BACKEND") || is_offscreen();
        const bool in_software = chosen ? qgetenv("QT_QUICK_BACKEND") == "software" : !has_opengl();
        if (in_software) {
            // Qt would wake a thread of each core for a few lines, which costs more than it saves.
            QThreadPool::globalInstance()->setMaxThreadCount(2);
        }
        if (in_software && !chosen) {
            qInfo("There is no OpenGL here: the window is drawn in software.");
            QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
        }
    }

private:
    static bool has_opengl() {
        QOffscreenSurface nowhere;
        nowhere.create();
        QOpenGLContext context;
        return context.create() && context.makeCurrent(&nowhere);
    }
};

class Hardware : public InputHardware {
public:
    explicit Hardware(SdlPads& pads) : pads_(pads) {
        pads.changed.listen([this] { pads_changed(); });
        labels.changed.listen([this] { keys_changed(); });
    }

    KeyLabels labels;

    std::string key_label(int key) const override {
        return is_offscreen() ? std::string() : labels.label_of(key);
    }
    std::vector<std::string> pad_names() const override { return pads_.names(); }
    bool pads_have_makers_letters() const override { return pads_.has_makers_letters(); }
    bool has_touchscreen() const override {
        const auto devices = QInputDevice::devices();
        return std::any_of(devices.begin(), devices.end(), [](const QInputDevice* device) {
            return device->type() == QInputDevice::DeviceType::TouchScreen;
        });
    }
    bool is_handheld() const override {
#if defined(Q_OS_ANDROID) || defined(Q_OS_IOS)
        return true;
#else
        return false;
#endif
    }

private:
    const SdlPads& pads_;
};

/// The time of Qt's animations while a hidden window is drawn: one step for each picture.
class SteppedTime : public QAnimationDriver {
public:
    static constexpr double PICTURE_SECONDS = 1.0 / 60;

    SteppedTime() {
        install();
        // While nothing but pauses is under way, Qt would let them last by the clock.
        beat_.setStartValue(0);
        beat_.setEndValue(1);
        beat_.setLoopCount(-1);
        beat_.start();
    }
    void advance() override {
        ++pictures_;
        advanceAnimation();
    }
    qint64 elapsed() const override { return std::llround(pictures_ * PICTURE_SECONDS * 1000); }

protected:
    void start() override {
        pictures_ = 0;
        QAnimationDriver::start();
    }

private:
    QVariantAnimation beat_;
    int pictures_ = 0;
};

} // namespace

struct Platform::Parts {
    explicit Parts(Log& log) : log(log) {}

    Log& log;
    std::shared_ptr<SdlDevice> sound = // before there are other threads
        std::make_shared<SdlDevice>([this](const std::string& problem) {
            log.warning("sound", "There is no sound here: " + problem);
        });
    Arguments arguments;
    QGuiApplication application{arguments.count, arguments.list};
    PlainLocale locale;
    WayToDraw way_to_draw; // before there is a window
    // Both take the system a while. Qt needs it for other things meanwhile.
    std::future<void> fonts = std::async(std::launch::async, [] { QFontDatabase::families(); });
    std::future<bool> looked_for_pads = SdlPads::look_around();
    std::unique_ptr<SteppedTime> stepped_time;
    QQmlEngine engine;
    InputChain input;
    MainWindow window{input};
    SdlPads pads{input, window.held_inputs(),
                 [this](const std::string& name, const std::string& number) {
                     log.warning("input", "The buttons of the pad \"" + name +
                                              "\" are unknown: it needs a mapping for " + number +
                                              ".");
                 },
                 std::move(looked_for_pads)};
    Hardware hardware{pads};
    QtWindows windows{window};
    QtDesktop desktop{window};
    Dialogs dialogs{engine, window};
    Https http;
    QtImages images;
};

std::string Platform::display_problem() {
    const QByteArray drawn_by = qgetenv("QT_QPA_PLATFORM");
    if (!drawn_by.isEmpty() && !drawn_by.startsWith("xcb") && !drawn_by.startsWith("wayland")) {
        return {}; // it needs no display server
    }
    const bool wayland = set("WAYLAND_DISPLAY"), x11 = set("DISPLAY");
    if (!wayland && !x11) {
        return "There is no display here.";
    }
    return (wayland && wayland_answers()) || (x11 && x11_answers())
               ? ""
               : "The display does not answer.";
}

void Platform::hide() {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("SDL_AUDIODRIVER", "dummy");
    // Pages that are compiled while the program runs would be kept in the user's own folder.
    // Without a cache Qt would compile even those that the build has compiled.
    qputenv("QML_DISK_CACHE_PATH", "/dev/null");
}

Platform::Platform(Log& log) : log_(log) {
    qt_log = &log;
    qInstallMessageHandler(log_qt_message);
    parts_ = std::make_unique<Parts>(log_);
    first_connection.reset();
    parts_->engine.addImportPath("qrc:/qt/qml");
    parts_->window.ticked.listen([this](double seconds) { tick(seconds); });

    // The program ends with its main window, whatever else is open.
    parts_->window.closed.listen([] { QGuiApplication::exit(); });
    parts_->window.may_close = [this] { return !may_close || may_close(); };

    QObject::connect(&parts_->application, &QGuiApplication::applicationStateChanged,
                     &parts_->window, [this](Qt::ApplicationState state) {
                         if (state == Qt::ApplicationActive) {
                             parts_->hardware.labels.forget(); // Wayland tells of no new layout
                             resumed();
                         }
                     });
}

Platform::~Platform() {
    // Windows and dialogs closed last still wait for an event loop to remove them.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    parts_.reset();
    qInstallMessageHandler(nullptr);
    qt_log = nullptr;
}

void Platform::tick(double seconds) {
    parts_->hardware.labels.tick();
    parts_->pads.poll(QGuiApplication::applicationState() == Qt::ApplicationActive);
    ticked(seconds);
    if (picture && parts_->window.takes_pictures()) {
        FrameItem& frame = parts_->window.frame();
        frame.show(picture(frame.pixel_size()));
    }
}

int Platform::run() {
    const StopRequests stop_requests;
    parts_->window.open();
    return QGuiApplication::exec();
}

void Platform::quit() {
    QGuiApplication::exit();
}

void Platform::run_pictures(int count) {
    if (!parts_->stepped_time) {
        parts_->stepped_time = std::make_unique<SteppedTime>();
    }
    parts_->window.open();
    for (int i = 0; i < count; ++i) {
        parts_->window.next_picture(SteppedTime::PICTURE_SECONDS,
                                    [this] { parts_->stepped_time->advance(); });
    }
}

Picture Platform::snapshot() {
    return parts_->window.snapshot();
}

InputChain& Platform::input() {
    return parts_->input;
}

InputHardware& Platform::input_hardware() {
    return parts_->hardware;
}

Windows& Platform::windows() {
    return parts_->windows;
}

Desktop& Platform::desktop() {
    return parts_->desktop;
}

FileDialogs& Platform::file_dialogs() {
    return parts_->dialogs;
}

HttpClient& Platform::http() {
    return parts_->http;
}

Images& Platform::images() {
    return parts_->images;
}

std::unique_ptr<SampleStream> Platform::open_sound() {
    if (is_offscreen()) {
        return std::make_unique<UnheardStream>(ticked);
    }
    return std::make_unique<SdlStream>(parts_->sound);
}

MainWindow& Platform::window() {
    return parts_->window;
}

QQmlEngine& Platform::pages() {
    return parts_->engine;
}

} // namespace tavrel
