import QtQuick
import tavrel.launcher

// The on/off switch. It shows what is; toggled() tells what the user wants. What is drawn lies in
// the middle of what can be pressed.
Pressable {
    id: toggle

    property bool on: false
    property real slide: on ? 1 : 0

    signal toggled(bool on)

    implicitWidth: 50
    implicitHeight: Theme.LEAST_TARGET
    onClicked: toggled(!on)

    Behavior on slide { NumberAnimation { duration: 160; easing.type: Easing.OutCubic } }

    Rectangle {
        id: track

        readonly property bool focused: toggle.focused

        anchors.verticalCenter: parent.verticalCenter
        width: 50
        height: 28
        radius: 14
        color: Theme.blend(Theme.surfaceAlt, Theme.accent, toggle.slide)
        border.color: Theme.blend(Theme.line, Theme.accent, toggle.slide)
        border.width: 1

        Rectangle { // off, the track is hardly to be told from what it lies on
            anchors.fill: parent
            anchors.margins: 1
            radius: height / 2
            color: "transparent"
            border.color: Theme.text
            border.width: 1
            opacity: 1 - toggle.slide
        }

        Rectangle {
            x: 3 + 22 * toggle.slide
            y: 3
            width: 22
            height: 22
            radius: 11
            color: Theme.onAccent
            border.color: Theme.alpha(Theme.line, 0.9)
            border.width: 1
        }

        FocusRing { around: 14 }
    }
}
