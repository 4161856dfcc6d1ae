import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// What presses each control, with a way to change it. `mods` lists the controls of mods instead of
// the handheld's buttons.
Gen2LauncherCard {
    id: card

    required property QtObject settings
    property bool mods: false

    gap: 0
    verticalPadding: 8

    Repeater {
        model: card.settings.controls.length

        ColumnLayout {
            id: line

            required property int index
            readonly property var control: card.settings.controls[index]

            Layout.fillWidth: true
            visible: control.mod === card.mods
            spacing: 0

            Rectangle {
                Layout.fillWidth: true
                implicitHeight: Display.line
                color: Theme.line
                visible: line.index > 0 && card.settings.controls[line.index - 1].mod === card.mods
            }

            RowLayout {
                id: entry

                Layout.topMargin: 7
                Layout.bottomMargin: 7
                spacing: Theme.GAP_MD

                GridLayout {
                    columns: card.width < 520 ? 1 : 2
                    columnSpacing: Theme.GAP_MD
                    rowSpacing: 0

                    Body {
                        Layout.preferredWidth: card.mods ? 150 : 64
                        text: line.control.title
                        font.weight: Font.DemiBold
                    }

                    Muted {
                        Layout.fillWidth: true
                        topPadding: 3 // the room between lines lies below them
                        text: line.control.bindings
                    }
                }

                Gen2LauncherButton {
                    reach: entry
                    text: "Change"
                    variant: Theme.QUIET
                    onClicked: Sheets.open(sheet, card,
                                           { bindings: card.settings.editBindings(line.index) })
                }
            }
        }
    }

    Component {
        id: sheet
        Gen2BindingSheet {}
    }
}
