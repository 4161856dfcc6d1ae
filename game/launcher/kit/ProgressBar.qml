import QtQuick
import tavrel.launcher

Rectangle {
    id: track

    property real value: 0 // 0 to 100
    property color fill: Theme.accent

    implicitWidth: 120
    implicitHeight: 5
    radius: height / 2
    color: Theme.surfaceAlt

    Rectangle {
        width: Math.max(track.value > 0 ? height : 0, track.width * Math.min(100, track.value) / 100)
        height: track.height
        radius: height / 2
        color: track.fill

        Behavior on width { NumberAnimation { duration: 120; easing.type: Easing.OutCubic } }
    }
}
