#pragma once

#include <QQuickItem>
#include <QVariantMap>
#include <memory>
#include <string>

namespace tavrel {

class Platform;

/// A page in QML that fills the window, above the frame, for as long as the object lives. What the
/// page needs (models, callbacks) are QObjects among its properties; they must outlive it.
class Page {
public:
    /// `name` is a file of a QML module of ours, such as "tavrel/launcher/EmptyShelf.qml". A page
    /// that cannot be loaded stays empty and says why in the log.
    Page(Platform& platform, const std::string& name, const QVariantMap& properties = {});

    QQuickItem* item() const { return item_.get(); }

private:
    std::unique_ptr<QQuickItem> item_;
};

} // namespace tavrel
