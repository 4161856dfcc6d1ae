import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Stands at the end of a scrolling page, so that its last control can be scrolled clear of the bar.
Item {
    readonly property Item host: Sheets.hostOf(this)

    Layout.fillWidth: true
    implicitHeight: Display.bottomBand(host.width, host.height) + Display.bottom
}
