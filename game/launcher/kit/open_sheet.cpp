/*
 * Builds a sheet from a QML file and hangs it, with its model, below a host item found from the
 * given one. Until the sheet is known to be an item, local pointers own both objects, so a return
 * frees them.
 */
#include "game/launcher/kit/open_sheet.h"

#include <QQmlComponent>
#include <QQmlEngine>

namespace tavrel {

namespace {

/// The outermost item whose unit is a point.
QQuickItem* host_of(QQuickItem* item) {
    // Depth first, the item itself before its children; null if none has the property set to true.
    if (!item || item->property("hostsSheets").toBool()) {
        return item;
    }
    for (QQuickItem* const child : item->childItems()) {
        if (QQuickItem* const host = host_of(child)) {
            return host;
        }
    }
    return nullptr;
}

} // namespace

void open_sheet(QQuickItem& over, const QString& name, std::unique_ptr<QObject> model) {
    QQuickItem* const host = host_of(&over);
    QQmlEngine* const engine = qmlEngine(&over);
    if (!host || !engine) {
        return;
    }
    QJSEngine::setObjectOwnership(model.get(), QJSEngine::CppOwnership);
    QQmlComponent component(engine, QUrl("qrc:/qt/qml/" + name));
    std::unique_ptr<QObject> made(
        component.createWithInitialProperties({{"model", QVariant::fromValue(model.get())}}));
    auto* const sheet = qobject_cast<QQuickItem*>(made.get());
    if (!sheet) {
        qWarning("%s", qPrintable(component.errorString()));
        return;
    }
    made.release();
    // From here the model dies with the sheet.
    model.release()->setParent(sheet);
    sheet->setParent(host);
    sheet->setParentItem(host);
    // QML may destroy() only what it owns; the parent keeps the garbage collector away meanwhile.
    QJSEngine::setObjectOwnership(sheet, QJSEngine::JavaScriptOwnership); // it ends itself
    QMetaObject::invokeMethod(sheet, "open");
}

} // namespace tavrel
