import QtQuick
import tavrel.launcher

// A whole number to be typed or stepped. moved() tells every change that the user makes.
//
// A pad has no digits: A takes hold of the number, then left and right step it, up and down by
// tens, and A or B lets it go.
Field {
    id: field

    property bool held: false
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
    onClicked: held = !held && !Input.pointer
    onFocusedChanged: {
        held = false
        if (focused) {
            editor.selectAll()
        } else {
            set(parseInt(text) || 0)
        }
    }
    onDirected: press => {
        if (held) {
            set(value + (press.x - 10 * press.y) * Math.max(1, step))
            press.used = true
        }
    }

    Loader { // the newest key comes first: B does not close the page now
        active: field.held
        sourceComponent: ActionKey {
            action: "cancel"
            onPressed: field.held = false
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
                    color: arrow.lit || field.held ? Theme.accentInk : Theme.muted
                    rotation: arrow.modelData < 0 ? 180 : 0
                }
            }
        }
    }
}
