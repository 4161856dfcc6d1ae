import QtQuick
import tavrel.launcher

// Says what an item without words is for, once the pointer has rested on it.
Loader {
    id: tip

    property string text
    property bool wanted: parent.hovered

    active: false
    visible: false
    onWantedChanged: if (!wanted) active = false

    Timer {
        interval: 500
        running: tip.wanted && tip.text !== ""
        onTriggered: tip.active = true
    }

    sourceComponent: Box {
        Component.onCompleted: {
            const host = Sheets.hostOf(tip)
            const below = tip.parent.mapToItem(host, tip.parent.width / 2, tip.parent.height + 8)
            parent = host
            x = Math.max(8, Math.min(below.x - width / 2, host.width - width - 8))
            y = below.y + height > host.height - 8 ? below.y - tip.parent.height - 16 - height
                                                   : below.y
        }
        z: 1000
        width: words.implicitWidth + 24
        height: words.implicitHeight + 16
        fill: Theme.surface
        radius: Theme.RADIUS_SM
        shadow: 12

        PlainText {
            id: words
            anchors.centerIn: parent
            text: tip.text
            color: Theme.onSurface
            font.pixelSize: Theme.FONT_SMALL
        }
    }
}
