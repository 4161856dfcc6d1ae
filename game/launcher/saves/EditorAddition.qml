import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// What adds a creature to the party or to the box that is open.
ColumnLayout {
    id: addition

    required property var editor // an EditorModel
    property bool inBox: false
    readonly property alias begin: species
    readonly property alias end: add

    Layout.fillWidth: true
    spacing: Theme.GAP_MD

    Actions {
        spacing: Theme.GAP_MD

        Stacked {
            text: "Species"

            EditorPick {
                id: species

                editor: addition.editor
                kind: "species"
                title: "Species"
                number: 1
                onPicked: chosen => number = chosen
            }
        }
        EditorAmount {
            id: level

            text: "Level"
            from: 1
            to: 100
            shown: 5
            below: add
        }
    }
    Gen2LauncherButton {
        id: add

        text: "Add"
        glyph: "plus"
        onClicked: addition.editor.add(addition.inBox, species.number, level.value)
    }
}
