import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Lists what presses one control, and catches new keys and pad buttons for it.
Gen2LauncherSheet {
    id: sheet

    required property QtObject bindings // a BindingModel

    title: bindings.title
    gap: Theme.GAP_SM
    landing: addition.enabled ? addition : closer
    catchesKeys: bindings.capturing
    onClosed: bindings.end()

    Timer { // whoever holds a key does not want it bound
        interval: 700
        running: sheet.bindings.holding
        onTriggered: {
            sheet.bindings.giveUp()
            sheet.close()
        }
    }

    // The lines are made anew then: not before the button's own press is over.
    function remove(line) {
        bindings.remove(line)
        const next = lines.itemAt(Math.min(line, lines.count - 1))
        if (next) {
            next.removal.takeFocus()
        }
    }

    Repeater {
        id: lines

        model: sheet.bindings.lines

        RowLayout {
            id: line

            required property int index
            required property string modelData
            readonly property alias removal: removal

            Body {
                Layout.fillWidth: true
                text: line.modelData
            }

            Gen2LauncherButton {
                id: removal

                side: 42
                glyph: "trash"
                tip: "Remove"
                variant: Theme.DANGER
                enabled: sheet.bindings.canRemove
                onClicked: Qt.callLater(sheet.remove, line.index)
            }
        }
    }

    Muted {
        Layout.fillWidth: true
        visible: text !== ""
        text: sheet.bindings.prompt
        color: sheet.bindings.capturing ? Theme.accentInk : Theme.muted
    }

    actions: Gen2LauncherButton {
        id: addition

        Layout.fillWidth: true
        text: "Add a key or button"
        glyph: "plus"
        variant: Theme.PRIMARY
        enabled: sheet.bindings.canAdd
        onClicked: sheet.bindings.capture()
    }
}
