import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One mod in the list, with what can be done at once.
Gen2LauncherCard {
    id: card

    required property var mod
    property QtObject mods
    readonly property var tips: ({
        download: "Download " + mod.name,
        update: "Download and install the available update for " + mod.name,
        replace: "Replace the copy of " + mod.name + " this version cannot load"
    })

    signal opened(Item from) // "from" has the focus when it comes back

    Layout.fillWidth: true
    padding: 14
    tappable: true
    onActivated: opened(null)

    GridLayout {
        columns: card.width < 560 ? 1 : 2
        rowSpacing: Theme.GAP_SM
        columnSpacing: Theme.GAP_MD

        RowLayout {
            Layout.fillWidth: true
            spacing: Theme.GAP_MD

            ModIcon { picture: card.mod.icon }

            ColumnLayout {
                Layout.fillWidth: true
                spacing: 2

                Body {
                    Layout.fillWidth: true
                    text: card.mod.name
                }
                Tag {
                    Layout.fillWidth: true
                    text: card.mod.line
                }
            }
        }

        RowLayout {
            Layout.alignment: Qt.AlignRight
            spacing: Theme.GAP_SM

            Gen2LauncherToggle {
                visible: card.mod.installed
                on: card.mod.enabled
                onToggled: on => card.mods.enable(card.mod.id, on)
            }
            Gen2LauncherButton {
                visible: card.mod.listed && card.mod.action !== "remove"
                glyph: "download"
                variant: Theme.PRIMARY
                tip: card.tips[card.mod.action] ?? ""
                onClicked: card.mods.download(card.mod.id)
            }
            Gen2LauncherButton {
                visible: card.mod.present
                glyph: "trash"
                variant: Theme.DANGER
                tip: "Remove " + card.mod.name
                onClicked: card.mods.remove(card.mod.id)
            }
            Gen2LauncherButton {
                id: opener
                glyph: "chevron"
                variant: Theme.QUIET
                tip: "Open " + card.mod.name
                onClicked: card.opened(opener)
            }
        }
    }
}
