import QtQuick
import tavrel.launcher

// Tells which key or pad button does something, and does it when it is pressed. On mouse and touch
// only the words are left.
Pressable {
    id: hint

    property string action
    property string label
    property bool keyed: true // false: the key does something else now
    readonly property string badge: keyed && Input.badges[action] || ""

    focusable: false
    visible: badge !== "" || label !== ""
    implicitWidth: row.implicitWidth + 2 * (badge !== "" ? 14 : 12)
    implicitHeight: Theme.TOUCH_TARGET

    Box {
        anchors.fill: parent
        anchors.topMargin: 5
        anchors.bottomMargin: 5
        radius: Theme.RADIUS_PILL
        fill: hint.lit ? Theme.surface : Theme.alpha(Theme.surface, 0)
        border: hint.badge === "" && !hint.lit ? Theme.alpha(Theme.text, 0.16) : "transparent"

        FocusRing {
            shown: hint.focused
            around: Theme.RADIUS_PILL
        }
    }

    Row {
        id: row

        anchors.centerIn: parent
        z: 1 // as the ring lifts what it lies in
        spacing: 9

        Loader {
            anchors.verticalCenter: parent.verticalCenter
            active: hint.badge !== ""
            visible: active
            sourceComponent: KeyBadge {
                text: hint.badge
                lit: hint.lit
            }
        }

        PlainText {
            anchors.verticalCenter: parent.verticalCenter
            visible: hint.label !== ""
            text: hint.label
            color: hint.lit ? Theme.onSurface : Theme.text
            font.pixelSize: Theme.FONT_SMALL
            font.weight: Font.Medium
        }
    }
}
