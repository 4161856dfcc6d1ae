#include "platform/page.h"

#include <QQmlComponent>
#include <QQmlEngine>

#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

Page::Page(Platform& platform, const std::string& name, const QVariantMap& properties) {
    QQmlComponent component(&platform.pages(), QUrl(QString::fromStdString("qrc:/qt/qml/" + name)));
    std::unique_ptr<QObject> made(
        component.isReady() ? component.createWithInitialProperties(properties) : nullptr);
    auto* const item = qobject_cast<QQuickItem*>(made.get());
    if (!item) {
        qWarning("%s", qPrintable(component.errorString()));
        return;
    }
    made.release();
    item_.reset(item);
    QQuickItem* const window = platform.window().contentItem();
    item->setParentItem(window);
    const auto fill = [item, window] { item->setSize(window->size()); };
    QObject::connect(window, &QQuickItem::widthChanged, item, fill);
    QObject::connect(window, &QQuickItem::heightChanged, item, fill);
    fill();
    item->setFocus(true);
}

} // namespace tavrel
