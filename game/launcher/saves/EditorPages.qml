import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The save editor's pages: one for each topic.
Gen2LauncherShell {
    id: root

    required property var editor // an EditorModel

    model: editor.shell
    captions: true

    component PlaceField: EditorAmount {
        required property string what

        editor: root.editor
        to: 999
        shown: root.editor.place[what] ?? 0
        onMoved: value => root.editor.type(what, value)
    }

    EditorPage {
        id: party

        name: "party"
        label: "Party"
        glyph: "sparkle"
        editor: root.editor

        EditorMons {
            pane: party.pane
            editor: root.editor
            names: root.editor.party
            selected: root.editor.member
            form: root.editor.memberForm
            onChosen: index => root.editor.selectMember(index)

            EditorAddition { editor: root.editor }
        }
    }

    EditorPage {
        id: boxes

        name: "boxes"
        label: "Boxes"
        glyph: "folder"
        editor: root.editor

        SettingRow {
            label: "Box"
            choices: root.editor.boxes.map(box => "Box " + (box + 1))
            index: root.editor.boxes.indexOf(root.editor.box)
            onPicked: index => root.editor.selectBox(root.editor.boxes[index])
            onDirected: press => {
                if (press.y > 0) {
                    addition.begin.takeFocus()
                    press.used = true
                }
            }
        }
        EditorAddition { // twenty rows follow
            id: addition

            editor: root.editor
            inBox: true
        }
        EditorMons {
            pane: boxes.pane
            above: addition.end
            inBox: true
            editor: root.editor
            names: root.editor.boxed
            selected: root.editor.boxSlot
            form: root.editor.boxedForm
            onChosen: index => root.editor.selectBoxSlot(index)
        }
    }

    EditorPage {
        id: pack

        property int item: 1

        function pick(number) {
            item = number
            quantity.value = Math.max(1, editor.held(number))
        }

        name: "items"
        label: "Items"
        glyph: "save"
        editor: root.editor

        Actions {
            spacing: Theme.GAP_MD
            enabled: root.editor.hasWorld
            opacity: enabled ? 1 : 0.5

            EditorAmount {
                editor: root.editor
                text: "Money"
                to: 999999
                shown: root.editor.money
                onMoved: value => root.editor.setMoney(value)
            }
            EditorAmount {
                editor: root.editor
                text: "Coins"
                to: 9999
                shown: root.editor.coins
                onMoved: value => root.editor.setCoins(value)
            }
        }
        Actions {
            spacing: Theme.GAP_MD

            Stacked {
                text: "Item"
                EditorPick {
                    editor: root.editor
                    kind: "item"
                    title: "Item"
                    number: pack.item
                    onPicked: number => pack.pick(number)
                }
            }
            EditorAmount {
                id: quantity

                text: "Quantity"
                to: 99
                shown: 1
                below: setter // and not what removes the item
            }
            // Beside them: the way down leads to the list, not to what takes away.
            Stacked {
                text: " "
                Gen2LauncherButton {
                    id: setter
                    text: root.editor.bag && root.editor.held(pack.item) > 0 ? "Set" : "Add"
                    onClicked: root.editor.setItem(pack.item, quantity.value)
                }
            }
            Stacked {
                text: " "
                Gen2LauncherButton {
                    text: "Remove"
                    variant: Theme.DANGER
                    onClicked: root.editor.setItem(pack.item, 0)
                }
            }
        }
        EditorList {
            names: root.editor.bag.map(entry => entry.words)
            selected: root.editor.bag.findIndex(entry => entry.item === pack.item)
            onChosen: index => pack.pick(root.editor.bag[index].item)
        }
        Muted {
            Layout.fillWidth: true
            visible: !root.editor.hasWorld
            text: "This save has no world state."
        }
    }

    EditorPage {
        name: "events"
        label: "Events"
        glyph: "check"
        editor: root.editor

        GridLayout {
            Layout.fillWidth: true
            columns: Math.max(1, Math.floor(width / 220))
            columnSpacing: Theme.GAP_SM
            rowSpacing: Theme.GAP_SM
            enabled: root.editor.hasWorld
            opacity: enabled ? 1 : 0.5

            Repeater {
                model: root.editor.badges.length

                SwitchRow {
                    required property int index

                    steps: false
                    glyph: "check"
                    marked: on
                    label: "Badge " + (index + 1)
                    on: root.editor.badges[index] ?? false
                    onSwitched: on => root.editor.setBadge(index, on)
                }
            }
        }
        EditorAmount {
            id: flag

            text: "Event flag"
            to: 4095
        }
        Actions {
            Gen2LauncherButton {
                text: "Set"
                onClicked: root.editor.setEventFlag(flag.value, true)
            }
            Gen2LauncherButton {
                text: "Clear"
                onClicked: root.editor.setEventFlag(flag.value, false)
            }
        }
    }

    EditorPage {
        name: "map"
        label: "Map"
        glyph: "display"
        editor: root.editor

        Actions {
            spacing: Theme.GAP_MD

            PlaceField { text: "Group"; what: "group" }
            PlaceField { text: "Number"; what: "number" }
            PlaceField { text: "X"; what: "x" }
            PlaceField { text: "Y"; what: "y" }
        }
        Gen2LauncherButton {
            text: "Move player"
            onClicked: root.editor.movePlayer()
        }
        Actions {
            spacing: Theme.GAP_MD

            PlaceField { text: "Day"; what: "day"; to: 6 }
            PlaceField { text: "Hour"; what: "hour"; to: 23 }
            PlaceField { text: "Minute"; what: "minute"; to: 59 }
        }
        Gen2LauncherButton {
            text: "Set clock"
            onClicked: root.editor.setClock()
        }
    }

    EditorPage {
        id: dex

        property int species: 1

        name: "dex"
        label: "Dex"
        glyph: "text"
        editor: root.editor

        EditorPick {
            editor: root.editor
            kind: "species"
            title: "Species"
            number: dex.species
            onPicked: number => dex.species = number
        }
        Actions {
            Gen2LauncherButton {
                text: "Seen"
                onClicked: root.editor.setSeen(dex.species, true)
            }
            Gen2LauncherButton {
                text: "Caught"
                onClicked: root.editor.setCaught(dex.species)
            }
            Gen2LauncherButton {
                text: "Clear"
                onClicked: root.editor.setSeen(dex.species, false)
            }
            Gen2LauncherButton {
                text: "Register party and boxes"
                onClicked: root.editor.registerOwned()
            }
        }
        Muted {
            Layout.fillWidth: true
            text: root.editor.hasWorld ? root.editor.dex.join("\n") : "This save has no world state."
        }
    }
}
