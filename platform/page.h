#pragma once

#include <QQuickItem>
#include <QVariantMap>
#include <memory>
#include <string>

class QQmlComponent;

namespace tavrel {

class Platform;

/// A page in QML that fills the window, above the frame, for as long as the object lives. What the
/// page needs (models, callbacks) are QObjects among its properties; they must outlive it.
///
/// Until show() it is read on another thread: there is time for other work in between.
class Page {
public:
    /// `name` is a file of a QML module of ours, such as "tavrel/launcher/play/GamePage.qml".
    Page(Platform& platform, const std::string& name);
    Page(Platform& platform, const std::string& name, const QVariantMap& properties)
        : Page(platform, name) {
        show(properties);
    }
    ~Page();

    /// A page that cannot be loaded stays empty and says why in the log.
    void show(QVariantMap properties);

    QQuickItem* item() const { return item_.get(); }

private:
    Platform& platform_;
    std::unique_ptr<QQmlComponent> reading_;
    std::unique_ptr<QQuickItem> item_;
};

} // namespace tavrel
