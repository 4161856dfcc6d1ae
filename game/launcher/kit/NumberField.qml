import QtQuick
import tavrel.launcher

// A whole number to be typed or stepped. moved() tells every change that the user makes.
Field {
    id: field

    property int from: 0
    property int to: 99
    property int step: 1
    property int value: 0

    signal moved(int value)

    function set(next) {
        next = Math.max(from, Math.min(to, next))
        if (next !== value) {
            value = next
            moved(next)
        }
        text = String(value)
    }

    implicitWidth: 120
    size: Theme.FONT_SMALL
    text: String(value)
    validator: IntValidator {}
    onValueChanged: text = String(value)
    onAccepted: set(parseInt(text) || 0)
    onFocusedChanged: {
        if (focused) {
            editor.selectAll()
        } else {
            set(parseInt(text) || 0)
        }
    }
    onDirected: press => {
        if (press.x !== 0) {
            set(value + press.x * Math.max(1, step))
            press.used = true
        }
    }

    Row {
        anchors.right: parent.right
        anchors.rightMargin: 3
        anchors.verticalCenter: parent.verticalCenter

        Repeater {
            model: [-1, 1]

            Pressable {
                id: arrow

                required property int modelData

                width: 26
                height: 36
                focusable: false
                onClicked: field.set(field.value + modelData * Math.max(1, field.step))

                VellLauncherIcon {
                    anchors.centerIn: parent
                    glyph: "chevron"
                    side: 14
                    color: arrow.lit ? Theme.accentInk : Theme.muted
                    rotation: arrow.modelData < 0 ? 180 : 0
                }
            }
        }
    }
}
