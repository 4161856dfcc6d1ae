import QtQuick
import tavrel.launcher

// A number under its name. With an `editor` it goes back to what the save holds after every change
// there, so that a refused or limited number is not left standing.
Stacked {
    id: amount

    property alias from: field.from
    property alias to: field.to
    property alias value: field.value // as it is typed
    property int shown: 0             // in the save
    property var editor: null
    property Item below: null         // down leads there, where it lies below

    signal moved(int value)

    onShownChanged: field.value = shown

    Connections {
        target: amount.editor
        function onChanged() { field.value = amount.shown }
    }

    NumberField {
        id: field

        Component.onCompleted: value = amount.shown
        onMoved: value => amount.moved(value)
        onDirected: press => {
            if (press.y > 0 && !press.used && amount.below
                    && amount.below.mapToItem(field, 0, 0).y > field.height) {
                amount.below.takeFocus()
                press.used = true
            }
        }
    }
}
