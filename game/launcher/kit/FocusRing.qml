import QtQuick
import tavrel.launcher

// Lies around the control that it stands in while that has the focus.
Rectangle {
    id: ring

    property bool shown: parent.focused
    property real around: Theme.RADIUS_SM // the control's own corners
    property int thickness: 3
    property bool overArt: false // the accent hardly shows on what a dark page makes of a picture

    anchors.fill: parent
    anchors.margins: -(Theme.FOCUS_GAP + thickness)
    radius: Math.min(Math.min(around, parent.height / 2) + Theme.FOCUS_GAP + thickness, height / 2)
    color: "transparent"
    border.color: Theme.accent
    border.width: thickness
    visible: shown

    Rectangle {
        anchors.fill: parent
        anchors.margins: -1
        radius: ring.radius + 1
        color: "transparent"
        border.color: Theme.text
        border.width: 1
        visible: ring.overArt && Theme.dark
    }

    Binding { // above its neighbours
        target: ring.parent
        property: "z"
        value: 1
        when: ring.shown
    }
}
