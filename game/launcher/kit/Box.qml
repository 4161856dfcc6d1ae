import QtQuick
import tavrel.launcher

// What controls and cards are drawn on. `shadow` is how far it floats above the page.
Item {
    id: box

    property color fill: Theme.panel
    property color border: "transparent"
    property int borderWidth: 1
    property real radius: Theme.RADIUS_MD
    property int shadow: 0

    Loader { // most boxes lie flat
        anchors.fill: parent
        active: box.shadow > 0
        sourceComponent: Item {
            BorderImage {
                readonly property int corner: Math.floor(box.radius) + box.shadow

                source: "image://shadow/" + Math.floor(box.radius) + "/" + box.shadow + "/"
                        + Theme.shadow.toString().slice(1)
                anchors.fill: parent
                anchors.margins: -box.shadow
                anchors.topMargin: -box.shadow + Math.max(2, box.shadow * 0.32)
                anchors.bottomMargin: -box.shadow - Math.max(2, box.shadow * 0.32)
                border { left: corner; right: corner; top: corner; bottom: corner }
            }
        }
    }

    Outline {
        corner: Math.floor(box.radius)
        thickness: box.border.a > 0 ? box.borderWidth : 0
        color: box.fill
        border.color: box.border

        Behavior on color { ColorAnimation { duration: 90 } }
        Behavior on border.color { ColorAnimation { duration: 90 } }
    }
}
