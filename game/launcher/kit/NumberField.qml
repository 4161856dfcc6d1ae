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

    // What stands there may have been typed a moment ago.
    function go(steps) {
        set((parseInt(text) || 0) + steps * Math.max(1, step))
    }

    function set(next) {
        next = Math.max(from, Math.min(to, next))
        if (next !== value) {
            value = next
            moved(next)
        }
        text = String(value)
    }

    implicitWidth: 150
    after: 30 + Theme.LEAST_TARGET // where the arrows are pressed
    goesOn: false
    size: Theme.FONT_SMALL
    text: String(value)
    // Digits alone: parseInt() would end at the point or comma that a language puts in between.
    validator: RegularExpressionValidator { regularExpression: /-?[0-9]{0,10}/ }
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
            go(press.x - 10 * press.y)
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

    // Drawn close together, pressed on a wide area each. Held down they go on.
    Repeater {
        model: [-1, 1]

        Pressable {
            id: arrow

            required property int modelData
            property int repeats: 0

            x: field.width - 30 - (modelData < 0 ? width : 0)
            anchors.verticalCenter: parent.verticalCenter
            width: Theme.LEAST_TARGET
            height: Theme.LEAST_TARGET
            focusable: false
            onPressedChanged: if (pressed) repeats = 0
            onClicked: if (repeats === 0) field.go(modelData)

            Timer {
                interval: arrow.repeats === 0 ? 400 : 70
                running: arrow.pressed
                repeat: true
                onTriggered: {
                    ++arrow.repeats
                    field.go(arrow.modelData)
                }
            }

            VellLauncherIcon {
                anchors.verticalCenter: parent.verticalCenter
                x: arrow.modelData < 0 ? parent.width - 19 : 7
                glyph: "chevron"
                side: 14
                color: arrow.lit || field.held ? Theme.accentInk : Theme.muted
                rotation: arrow.modelData < 0 ? 180 : 0
            }
        }
    }
}
