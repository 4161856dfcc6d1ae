import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// What the selected slot holds, and what can be done with it.
Gen2LauncherCard {
    id: card

    required property var slots // a SlotsModel
    readonly property var slot: slots.details
    readonly property bool readable: slot.readable === true
    readonly property bool waits: slot.waits === true // whole, but for a missing mod
    readonly property Item begin: [continuation, replacement, party, copy].find(button => button.visible) || copy
    readonly property real headHeight: 2 * padding + deeds.y + deeds.height

    Layout.fillWidth: true

    component Deed: Gen2LauncherButton {
        id: deed

        onDirected: press => {
            if (press.y > 0 && label.visible && deeds.endsWith(deed)) {
                label.takeFocus() // and not what deletes the slot
                press.used = true
            }
        }
    }

    RowLayout {
        Title {
            Layout.fillWidth: true
            text: card.slot.title || ""
        }
        Tag {
            text: card.slot.state || ""
            color: Theme[card.slot.tone || "muted"]
        }
    }
    Muted {
        Layout.fillWidth: true
        text: card.readable ? card.slot.lines.join("   ") : card.slot.words || ""
    }

    Actions {
        id: deeds

        Deed {
            id: continuation

            visible: card.readable && !card.slot.over
            text: "Continue"
            glyph: "play"
            variant: Theme.PRIMARY
            onClicked: card.slots.play()
        }
        Deed {
            id: replacement

            visible: !card.readable && !card.waits
            text: "New game"
            glyph: "plus"
            variant: Theme.PRIMARY
            onClicked: card.slots.newGame()
        }
        Deed {
            id: party

            visible: card.readable
            text: "Party"
            onClicked: card.slots.showParty()
        }
        Deed {
            visible: card.slot.gifts === true
            text: "Mystery Gift"
            onClicked: card.slots.exchangeGifts()
        }
        Deed {
            text: "Import .sav"
            onClicked: card.slots.importBattery()
        }
        Deed {
            visible: card.readable || card.waits
            text: "Replace"
            onClicked: card.slots.newGame()
        }
    }

    Caption {
        visible: card.readable
        text: "Party"
    }
    GridLayout {
        visible: card.readable
        columns: Math.max(1, Math.floor(card.width / 260))
        columnSpacing: Theme.GAP_SM
        rowSpacing: Theme.GAP_SM

        Repeater {
            model: card.readable ? 6 : 0

            Gen2LauncherCard {
                required property int index
                readonly property var member: card.readable ? card.slot.members[index] : ({})

                Layout.fillWidth: true
                Layout.preferredWidth: 1
                kind: Gen2LauncherCard.Well
                verticalPadding: 10
                gap: 2

                Body {
                    Layout.fillWidth: true
                    text: parent.parent.member.title || ""
                }
                Tag {
                    Layout.fillWidth: true
                    text: parent.parent.member.words || " "
                }
            }
        }
    }

    Caption {
        visible: run.visible
        text: "Brennock"
    }
    Muted {
        id: run

        Layout.fillWidth: true
        visible: text !== ""
        text: card.readable && card.slot.run.words || ""
        color: Theme[card.readable && card.slot.run.tone || "muted"]
    }
    Muted {
        Layout.fillWidth: true
        visible: text !== ""
        text: card.readable && card.slot.run.lost || ""
    }

    Caption {
        visible: card.slot.exists === true
        text: "This slot as a file"
    }
    Actions {
        visible: card.slot.exists === true

        Field {
            id: label

            placeholder: "Slot name"
            maximumLength: 24
            text: card.slot.label || ""
            onAccepted: card.slots.rename(text)

            Connections {
                target: card.slots
                function onChanged() { label.text = card.slot.label || "" }
            }
        }
        Gen2LauncherButton {
            text: "Rename"
            onClicked: card.slots.rename(label.text)
        }
    }
    Actions {
        visible: card.slot.exists === true

        Gen2LauncherButton {
            text: "Edit save"
            glyph: "settings"
            onClicked: card.slots.edit()
        }
        Gen2LauncherButton {
            id: copy

            text: "Export"
            onClicked: card.slots.exportSlot()
        }
        Gen2LauncherButton {
            text: "Import"
            onClicked: card.slots.importSlot()
        }
        Gen2LauncherButton {
            visible: card.slot.battery === true
            text: "Export .sav"
            onClicked: card.slots.exportBattery()
        }
        Gen2LauncherButton {
            text: "Delete"
            glyph: "trash"
            variant: Theme.DANGER
            onClicked: card.slots.remove()
        }
    }
}
