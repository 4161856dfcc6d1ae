import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// What is settled before a game begins.
Gen2LauncherCard {
    id: form

    required property var slots // a SlotsModel
    property real room                   // so much of it can be seen at once
    readonly property Item begin: height > room && !Input.pointer ? mode : start
    readonly property real headHeight: height

    Layout.fillWidth: true

    onVisibleChanged: if (visible) name.text = ""

    Title {
        Layout.fillWidth: true
        text: form.slots.details.title || ""
    }
    Muted {
        Layout.fillWidth: true
        text: "Name this save file. Your trainer name is chosen in the game."
    }
    Field {
        id: name

        Layout.fillWidth: true // as the mode below, which keys would miss otherwise
        placeholder: "Slot name (optional)"
        maximumLength: 24
        onAccepted: form.slots.startGame(text)
    }
    SettingRow {
        id: mode

        glyph: "sparkle"
        label: "Mode"
        choices: form.slots.challenges
        index: form.slots.challenge
        onPicked: index => form.slots.challenge = index
        onDirected: press => { // "Cancel" lies nearer to its middle
            if (press.y > 0) {
                start.takeFocus()
                press.used = true
            }
        }
    }
    Muted {
        Layout.fillWidth: true
        text: form.slots.challengeDetail
    }
    Muted {
        Layout.fillWidth: true
        text: "This is fixed once the game starts and cannot be changed later."
    }
    Actions {
        Gen2LauncherButton {
            id: start

            text: "Start game"
            glyph: "check"
            variant: Theme.PRIMARY
            onClicked: form.slots.startGame(name.text)
        }
        Gen2LauncherButton {
            text: "Cancel"
            onClicked: form.slots.cancelNewGame()
        }
    }
}
