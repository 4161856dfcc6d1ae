import QtQuick
import tavrel.launcher

// Says what an item without words is for, once the pointer has rested on it.
Item {
    id: tip

    property string text
    property bool wanted: parent.hovered

    visible: false

    Timer {
        interval: 500
        running: tip.wanted && tip.text !== ""
        onTriggered: {
            const host = Sheets.hostOf(tip)
            const below = tip.parent.mapToItem(host, tip.parent.width / 2, tip.parent.height + 8)
            bubble.parent = host
            bubble.x = Math.max(8, Math.min(below.x - bubble.width / 2, host.width - bubble.width - 8))
            bubble.y = below.y + bubble.height > host.height - 8
                       ? below.y - tip.parent.height - 16 - bubble.height : below.y
        }
    }

    Box {
        id: bubble

        visible: tip.wanted && parent !== tip
        onVisibleChanged: if (!tip.wanted) parent = tip
        z: 1000
        width: words.implicitWidth + 24
        height: words.implicitHeight + 16
        fill: Theme.surface
        radius: Theme.RADIUS_SM
        shadow: 12

        Text {
            id: words
            anchors.centerIn: parent
            text: tip.text
            color: Theme.onSurface
            font.pixelSize: Theme.FONT_SMALL
        }
    }
}
