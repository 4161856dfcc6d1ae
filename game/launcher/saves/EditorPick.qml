import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A button that names a species, move or item, and opens the list of them.
Gen2LauncherButton {
    id: button

    required property var editor // an EditorModel
    required property string kind
    property string title
    property int number: 0

    signal picked(int number)

    text: editor.nameOf(kind, number)
    glyph: "chevron"
    onClicked: Sheets.open(list, button)

    Component {
        id: list

        Gen2LauncherSheet {
            id: sheet

            readonly property var choices: button.editor.choices(button.kind)

            title: button.title
            gap: 4
            landing: (rows.count > 0 // what only a mod knew is not among them
                      && rows.itemAt(choices.findIndex(choice => choice.number === button.number)))
                     || closer

            Repeater {
                id: rows

                model: sheet.choices

                Gen2LauncherButton {
                    required property var modelData

                    Layout.fillWidth: true
                    variant: Theme.QUIET
                    leftAligned: true
                    text: modelData.words
                    active: modelData.number === button.number
                    onClicked: {
                        sheet.close()
                        button.picked(modelData.number)
                    }
                }
            }
        }
    }
}
