import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Which of the cartridges' bugs are played, and the sheet that picks them one by one.
ColumnLayout {
    id: part

    required property QtObject settings

    spacing: Theme.GAP_SM

    Muted {
        Layout.fillWidth: true
        leftPadding: 4
        text: part.settings.rulesSummary
    }

    Gen2LauncherButton {
        Layout.fillWidth: true
        text: "Which bugs..."
        variant: Theme.QUIET
        onClicked: Sheets.open(sheet, part)
    }

    Component {
        id: sheet

        Gen2LauncherSheet {
            id: quirks

            title: "Bugs and glitches"
            maxWidth: 520

            Muted {
                Layout.fillWidth: true
                text: "On reproduces the cartridge. Off is this port's corrected answer."
            }

            Repeater {
                model: part.settings.quirks.length

                ColumnLayout {
                    id: quirk

                    required property int index
                    readonly property var row: part.settings.quirks[index]

                    spacing: Theme.GAP_SM

                    SwitchRow {
                        reach: quirk
                        glyph: "bug"
                        label: quirk.row.title
                        on: quirk.row.on
                        onSwitched: on => part.settings.setQuirk(quirk.index, on)
                    }

                    Muted {
                        Layout.fillWidth: true
                        leftPadding: 4
                        text: quirk.row.detail
                    }
                }
            }

            actions: Gen2LauncherButton {
                Layout.fillWidth: true
                text: part.settings.rulesBack
                variant: Theme.QUIET
                onClicked: {
                    part.settings.clearQuirks()
                    quirks.close()
                }
            }
        }
    }
}
