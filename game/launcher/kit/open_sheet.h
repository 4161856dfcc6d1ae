#pragma once

#include <QQuickItem>
#include <memory>

namespace tavrel {

/// Opens a sheet over the screen that an item belongs to, for code that has a question of its own.
/// `name` is a file of a QML module, such as "tavrel/launcher/files/Gen2BrowseSheet.qml", whose
/// property `model` gets the model. The sheet keeps it for as long as it lives.
void open_sheet(QQuickItem& over, const QString& name, std::unique_ptr<QObject> model);

} // namespace tavrel
