import QtQuick
import tavrel.launcher

// The on/off switch. It shows what is; toggled() tells what the user wants.
Pressable {
    id: toggle

    property bool on: false
    property real slide: on ? 1 : 0

    signal toggled(bool on)

    implicitWidth: 50
    implicitHeight: 28
    onClicked: toggled(!on)

    Behavior on slide { NumberAnimation { duration: 160; easing.type: Easing.OutCubic } }

    Rectangle {
        anchors.fill: parent
        radius: 14
        color: Theme.blend(Theme.surfaceAlt, Theme.accent, toggle.slide)
        border.color: Theme.blend(Theme.line, Theme.accent, toggle.slide)
        border.width: 1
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
