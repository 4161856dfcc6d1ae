import QtQuick
import tavrel.launcher

// With which keys or pad buttons one plays. Fingers find theirs on the screen.
Row {
    id: keys

    property bool worded: true // there is room to say what they are for

    height: Theme.TOUCH_TARGET
    spacing: 12
    leftPadding: 8 // as the hints beside it have
    rightPadding: 8

    PlainText {
        anchors.verticalCenter: parent.verticalCenter
        visible: keys.worded
        text: "In the game:"
        color: Theme.muted
        font.pixelSize: Theme.FONT_SMALL
    }

    Repeater {
        model: Input.playKeys

        Row {
            required property var modelData
            readonly property bool plain: // as a pad's A is
                modelData.badge.toLowerCase() === modelData.button.toLowerCase()

            visible: keys.worded || !plain
            anchors.verticalCenter: parent.verticalCenter
            spacing: 6

            KeyBadge { text: modelData.badge }
            PlainText {
                anchors.verticalCenter: parent.verticalCenter
                visible: !parent.plain
                text: modelData.button
                color: Theme.text
                font.pixelSize: Theme.FONT_SMALL
                font.weight: Font.Medium
            }
        }
    }
}
