import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The creatures of the party or of a box: the list, then what stands in here, and what the selected
// one is made of.
ColumnLayout {
    id: mons

    required property var editor // an EditorModel
    required property var pane   // a Gen2LauncherScroll, in which all this lies
    property bool inBox: false
    property var names: []
    property int selected: -1
    property alias above: list.above
    property var form: ({})
    readonly property bool known: form.species !== undefined
    default property alias between: middle.data

    signal chosen(int index)

    function takeDvs() {
        editor.setDvs(inBox, dvs.itemAt(0).value, dvs.itemAt(1).value, dvs.itemAt(2).value,
                      dvs.itemAt(3).value)
    }

    Layout.fillWidth: true
    spacing: Theme.GAP_MD

    component Pick: Stacked {
        id: pick

        readonly property alias button: choice
        property alias kind: choice.kind
        property alias number: choice.number
        signal picked(int number)

        EditorPick {
            id: choice

            editor: mons.editor
            kind: "species"
            title: pick.text
            onPicked: number => pick.picked(number)
        }
    }
    EditorList {
        id: list

        names: mons.names
        selected: mons.selected
        onChosen: index => {
            mons.chosen(index)
            mons.pane.present(details) // a box pushes it out of sight
        }
    }

    ColumnLayout {
        id: middle

        visible: children.length > 0
    }

    Gen2LauncherCard {
        id: details

        readonly property Item begin: species.button
        readonly property real headHeight: 200

        Layout.fillWidth: true
        visible: mons.known

        Actions {
            spacing: Theme.GAP_MD

            Pick {
                id: species

                text: "Species"
                kind: "species"
                number: mons.form.species || 0
                onPicked: number => mons.editor.set(mons.inBox, "species", number)
            }
            Pick {
                text: "Held item"
                kind: "held"
                number: mons.form.held || 0
                onPicked: number => mons.editor.set(mons.inBox, "held", number)
            }
            EditorAmount {
                editor: mons.editor
                text: "Level"
                from: 1
                to: 100
                shown: mons.form.level || 1
                onMoved: value => mons.editor.set(mons.inBox, "level", value)
            }
            EditorAmount {
                editor: mons.editor
                visible: mons.form.maxHp > 0
                text: "HP"
                to: mons.form.maxHp || 0
                shown: mons.form.hp || 0
                onMoved: value => mons.editor.set(mons.inBox, "hp", value)
            }
            EditorAmount {
                editor: mons.editor
                text: "Happiness"
                to: 255
                shown: mons.form.happiness || 0
                onMoved: value => mons.editor.set(mons.inBox, "happiness", value)
            }
            Stacked {
                visible: (mons.form.gender || "") !== ""
                text: "Gender " + mons.form.gender
                Gen2LauncherButton {
                    text: "Make " + mons.form.other
                    onClicked: mons.editor.changeGender(mons.inBox)
                }
            }
        }

        Actions {
            Repeater {
                model: 4

                Pick {
                    required property int index

                    text: "Move " + (index + 1)
                    kind: "move"
                    number: mons.known ? mons.form.moves[index] : 0
                    onPicked: number => mons.editor.set(mons.inBox, "move", number, index)
                }
            }
        }

        Actions {
            spacing: Theme.GAP_MD

            Repeater {
                id: dvs

                model: ["Attack DV", "Defense DV", "Speed DV", "Special DV"]

                EditorAmount {
                    required property int index
                    required property string modelData

                    editor: mons.editor
                    text: modelData
                    to: 15
                    below: application
                    shown: mons.known ? mons.form.dvs[index] : 0
                    onMoved: mons.takeDvs()
                }
            }
        }
        Gen2LauncherButton {
            id: application

            text: "Apply DVs"
            onClicked: {
                mons.takeDvs()
                mons.editor.shell.toast.show_message("success", "The DVs are applied.")
            }
        }
        // At the very end, where nobody lands on the way from the list.
        Gen2LauncherButton {
            text: "Remove"
            glyph: "trash"
            variant: Theme.DANGER
            onClicked: mons.editor.remove(mons.inBox)
        }
    }
}
