import QtQuick
import tavrel.launcher

// The outermost item of a screen: what lies in it is laid out in points, whatever the display.
Item {
    default property alias content: space.data
    readonly property alias space: space

    Item {
        id: space

        readonly property bool hostsSheets: true

        width: parent.width / Display.factor
        height: parent.height / Display.factor
        scale: Display.factor
        transformOrigin: Item.TopLeft
    }
}
