pragma Singleton
import QtQuick

// Opens sheets over the screen that an item belongs to.
QtObject {
    // The outermost item whose unit is a point.
    function hostOf(item) {
        while (item.parent && !item.hostsSheets) {
            item = item.parent
        }
        return item
    }

    // `sheet` is a Component of a Gen2LauncherSheet. Answers the opened sheet; it goes by itself.
    function open(sheet, from, properties) {
        const opened = sheet.createObject(hostOf(from), properties || {})
        opened.open()
        return opened
    }
}
