import QtQuick
import tavrel.launcher

// Lies around the control that it stands in while that has the focus.
Rectangle {
    id: ring

    property bool shown: parent.focused
    property real around: Theme.RADIUS_SM // the control's own corners
    property int thickness: 3

    anchors.fill: parent
    anchors.margins: -(Theme.FOCUS_GAP + thickness)
    radius: Math.min(Math.min(around, parent.height / 2) + Theme.FOCUS_GAP + thickness, height / 2)
    color: "transparent"
    border.color: Theme.accent
    border.width: thickness
    visible: shown

    Binding { // above its neighbours
        target: ring.parent
        property: "z"
        value: 1
        when: ring.shown
    }
}
