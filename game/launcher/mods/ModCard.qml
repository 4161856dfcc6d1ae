import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One mod in the list, with what can be done at once.
Gen2LauncherCard {
    id: card

    required property var modelData
    property QtObject mods
    property bool compact: false
    readonly property var tips: ({
        download: "Download " + modelData.name,
        update: "Download and install the available update for " + modelData.name,
        replace: "Replace the copy of " + modelData.name + " this version cannot load"
    })

    signal opened(string id)

    Layout.fillWidth: true
    padding: 14
    tappable: true
    onActivated: opened(modelData.id)

    GridLayout {
        columns: card.compact ? 1 : 2
        rowSpacing: Theme.GAP_SM
        columnSpacing: Theme.GAP_MD

        RowLayout {
            Layout.fillWidth: true
            spacing: Theme.GAP_MD

            ModIcon { picture: card.modelData.icon }

            ColumnLayout {
                Layout.fillWidth: true
                spacing: 2

                Body {
                    Layout.fillWidth: true
                    text: card.modelData.name
                }
                Tag {
                    Layout.fillWidth: true
                    text: card.modelData.line
                }
            }
        }

        RowLayout {
            Layout.alignment: Qt.AlignRight
            spacing: Theme.GAP_SM

            Gen2LauncherToggle {
                visible: card.modelData.installed
                on: card.modelData.enabled
                onToggled: on => card.mods.enable(card.modelData.id, on)
            }
            Gen2LauncherButton {
                visible: card.modelData.listed && card.modelData.action !== "remove"
                glyph: "download"
                variant: Theme.PRIMARY
                tip: card.tips[card.modelData.action] ?? ""
                onClicked: card.mods.download(card.modelData.id)
            }
            Gen2LauncherButton {
                visible: card.modelData.present
                glyph: "trash"
                variant: Theme.DANGER
                tip: "Remove " + card.modelData.name
                onClicked: card.mods.remove(card.modelData.id)
            }
            Gen2LauncherButton {
                glyph: "chevron"
                variant: Theme.QUIET
                tip: "Open " + card.modelData.name
                onClicked: card.opened(card.modelData.id)
            }
        }
    }
}
