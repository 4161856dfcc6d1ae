import QtQuick
import tavrel.launcher

// The outermost item of a screen: what lies in it is laid out in points, whatever the display.
Item {
    default property alias content: space.data
    readonly property alias space: space
    property alias notice: space.notice // the height at the foot that a notice covers for a while

    Item {
        id: space

        readonly property bool hostsSheets: true
        property real notice: 0

        onNoticeChanged: Input.revealFocus()

        Behavior on notice { NumberAnimation { duration: 160; easing.type: Easing.OutCubic } }

        width: parent.width / Display.factor
        height: parent.height / Display.factor
        scale: Display.factor
        transformOrigin: Item.TopLeft
    }
}
