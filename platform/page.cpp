/*
 * Loads a QML page in two phases and keeps it as large as the window. The constructor starts an
 * asynchronous reading; show() then creates the item, places it in the window's content item and
 * follows that one's size.
 */
#include "platform/page.h"

#include <QQmlComponent>
#include <QQmlEngine>

#include "platform/main_window.h"
#include "platform/platform.h"

namespace tavrel {

Page::Page(Platform& platform, const std::string& name)
    : platform_(platform),
      reading_(std::make_unique<QQmlComponent>(&platform.pages(),
                                               QUrl(QString::fromStdString("qrc:/qt/qml/" + name)),
                                               QQmlComponent::Asynchronous)) {}

// Defined here because unique_ptr needs the complete QQmlComponent to delete it.
Page::~Page() = default;

void Page::show(QVariantMap properties) {
    // Another component of the same page waits until it has been read.
    QQmlComponent component(&platform_.pages(), reading_->url());
    // With reading_ gone, show() must not be called again: it takes the URL from there.
    reading_.reset();
    QQuickItem* const window = platform_.window().contentItem();
    properties["parent"] = QVariant::fromValue(window); // or all would be laid out twice
    properties["width"] = window->width();
    properties["height"] = window->height();
    std::unique_ptr<QObject> made(
        component.isReady() ? component.createWithInitialProperties(properties) : nullptr);
    // An object that is no QQuickItem is still deleted by `made`.
    auto* const item = qobject_cast<QQuickItem*>(made.get());
    if (!item) {
        qWarning("%s", qPrintable(component.errorString()));
        return;
    }
    made.release();
    item_.reset(item);
    // The item is also the context of both connections, so they end with it and never resize a
    // deleted one.
    const auto fill = [item, window] { item->setSize(window->size()); };
    QObject::connect(window, &QQuickItem::widthChanged, item, fill);
    QObject::connect(window, &QQuickItem::heightChanged, item, fill);
    item->setFocus(true);
}

} // namespace tavrel
