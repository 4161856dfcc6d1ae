/*
 * Answers questions about the machine, its screens, pointing devices and clipboard, and hands web
 * addresses, folders and files to the system to open. Facts are read afresh on each call; the only
 * thing kept is the window, which decides the screen and renderer reported on. Opening an address
 * or folder checks it first and answers at once, while showing a file goes over D-Bus, learns of
 * failure later and then opens the folder instead.
 */
#include "platform/qt_desktop.h"

#include <QClipboard>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDesktopServices>
#include <QGuiApplication>
#include <QInputDevice>
#include <QLocale>
#include <QSGRendererInterface>
#include <QScreen>
#include <QStandardPaths>
#include <QSysInfo>
#include <QUrl>

#include "game/core/files/files.h"
#include "platform/main_window.h"

namespace tavrel {

namespace {

std::string renderer_name(const QQuickWindow& window) {
    switch (window.rendererInterface()->graphicsApi()) {
        case QSGRendererInterface::Software:
            return "software";
        case QSGRendererInterface::OpenGL:
            return "opengl";
        case QSGRendererInterface::Vulkan:
            return "vulkan";
        case QSGRendererInterface::Metal:
            return "metal";
        case QSGRendererInterface::Direct3D11:
            return "direct3d 11";
        default:
            return "";
    }
}

} // namespace

MachineFacts QtDesktop::machine() const {
    return {.toolkit = std::string("Qt ") + qVersion(),
            .system = QSysInfo::prettyProductName().toStdString(),
            .architecture = QSysInfo::currentCpuArchitecture().toStdString(),
            .locale = QLocale::system().name().toStdString(),
            .renderer = renderer_name(window_),
            .adapter = window_.adapter()};
}

// Qt measures screens in scaled units, and the ratio turns them into real pixels: 1280 by 800 at
// 1.5 becomes 1920 by 1200. Without a screen only the count is filled in.
DisplayFacts QtDesktop::display() const {
    const QScreen* const screen = window_.screen();
    DisplayFacts facts;
    facts.screens = static_cast<int>(QGuiApplication::screens().size());
    if (screen) {
        const double ratio = screen->devicePixelRatio();
        const QRectF whole = screen->geometry(), free = screen->availableGeometry();
        facts.size = {static_cast<int>(std::lround(whole.width() * ratio)),
                      static_cast<int>(std::lround(whole.height() * ratio))};
        // Counted from this screen's corner, not the desktop's: a second screen at x = 1920
        // without a panel on its left gets 0.
        facts.safe_area = {(free.x() - whole.x()) * ratio, (free.y() - whole.y()) * ratio,
                           free.width() * ratio, free.height() * ratio};
        facts.scale = ratio;
        facts.dots_per_inch = screen->physicalDotsPerInch() * ratio;
    }
    return facts;
}

bool QtDesktop::has_mouse() const {
    const auto devices = QInputDevice::devices();
    return std::any_of(devices.begin(), devices.end(), [](const QInputDevice* device) {
        return device->type() == QInputDevice::DeviceType::Mouse ||
               device->type() == QInputDevice::DeviceType::TouchPad;
    });
}

std::string QtDesktop::clipboard() const {
    return QGuiApplication::clipboard()->text().toStdString();
}

void QtDesktop::set_clipboard(const std::string& text) {
    QGuiApplication::clipboard()->setText(QString::fromStdString(text));
}

bool QtDesktop::open_address(const std::string& address) {
    // QUrl puts the scheme in lower case, so "HTTPS" passes too. Other schemes, and addresses
    // without a host, are turned down before the system hears of them.
    const QUrl url(QString::fromStdString(address), QUrl::StrictMode);
    const bool web = url.scheme() == "https" || url.scheme() == "http";
    return url.isValid() && web && !url.host().isEmpty() && QDesktopServices::openUrl(url);
}

bool QtDesktop::open_folder(const std::filesystem::path& folder) {
    // With an error code the check gives false for a missing folder and does not throw.
    std::error_code error;
    return std::filesystem::is_directory(folder, error) &&
           QDesktopServices::openUrl(
               QUrl::fromLocalFile(QString::fromStdString(text_of_path(folder))));
}

void QtDesktop::show_file(const std::filesystem::path& file) {
    const QDBusConnection bus = QDBusConnection::sessionBus();
    if (!bus.isConnected()) {
        open_folder(file.parent_path());
        return;
    }
    QDBusMessage request = QDBusMessage::createMethodCall(
        "org.freedesktop.FileManager1", "/org/freedesktop/FileManager1",
        "org.freedesktop.FileManager1", "ShowItems");
    const QUrl url = QUrl::fromLocalFile(QString::fromStdString(text_of_path(file)));
    request << QStringList{url.toString(QUrl::FullyEncoded)} << QString();
    // The call does not wait, so the answer may come after this method has returned; the lambda
    // therefore holds its own copy of the path.
    auto* const call = new QDBusPendingCallWatcher(bus.asyncCall(request), &window_);
    QObject::connect(call, &QDBusPendingCallWatcher::finished, &window_, [this, call, file] {
        if (call->isError()) { // no file manager answers to that
            open_folder(file.parent_path());
        }
        call->deleteLater();
    });
}

std::optional<std::filesystem::path> QtDesktop::downloads_folder() const {
    const std::filesystem::path folder =
        path_of(QStandardPaths::writableLocation(QStandardPaths::DownloadLocation).toStdString());
    // Qt may name a place that nobody has created yet, so only an existing folder is returned.
    std::error_code error;
    return std::filesystem::is_directory(folder, error) ? std::optional(folder) : std::nullopt;
}

} // namespace tavrel
