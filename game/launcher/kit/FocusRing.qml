import QtQuick
import tavrel.launcher

// Lies around the control that it stands in while that has the focus.
Loader {
    id: ring

    property bool shown: parent.focused
    property real around: Theme.RADIUS_SM // the control's own corners
    property int thickness: 3
    property bool overArt: false // the accent hardly shows on what a dark page makes of a picture

    anchors.fill: parent
    anchors.margins: -(Theme.FOCUS_GAP + thickness)
    active: shown
    sourceComponent: Item {
        Outline {
            corner: Math.min(ring.around, ring.parent.height / 2) + Theme.FOCUS_GAP + ring.thickness
            thickness: ring.thickness
            color: "transparent"
            border.color: Theme.accent

            Rectangle {
                anchors.fill: parent
                anchors.margins: -1
                radius: parent.radius + 1
                color: "transparent"
                border.color: Theme.text
                border.width: 1
                visible: ring.overArt && Theme.dark
            }
        }
    }

    Binding { // above its neighbours
        target: ring.parent
        property: "z"
        value: 1
        when: ring.shown
    }
}
