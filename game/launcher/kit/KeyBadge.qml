import QtQuick
import tavrel.launcher

// A key or a pad's button, as it is printed.
Rectangle {
    id: badge

    property alias text: key.text
    property bool lit: false

    implicitWidth: Math.max(26, key.implicitWidth + 16)
    implicitHeight: 26
    radius: 12 // two full halves leave a gap where a large window is drawn in software
    color: lit ? Theme.onSurface : Theme.surface

    PlainText {
        id: key
        anchors.centerIn: parent
        color: badge.lit ? Theme.surface : Theme.onSurface
        font.pixelSize: Theme.FONT_SMALL
        font.weight: Font.DemiBold
    }
}
