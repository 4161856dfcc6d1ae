import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Stands at the end of a scrolling page, so that its last control can be scrolled clear of the bar,
// and of a notice above that.
Item {
    id: space

    readonly property Item host: Sheets.hostOf(this)

    Layout.fillWidth: true
    implicitHeight: Display.bottomBand(host.width, host.height) + Display.bottom + (host.notice ?? 0)
    Component.onCompleted: {
        let pane = parent
        while (pane && pane.covered === undefined) {
            pane = pane.parent
        }
        if (pane) {
            pane.covered = Qt.binding(() => space.visible ? space.implicitHeight : 0)
        }
    }
}
