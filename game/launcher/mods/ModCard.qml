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

    signal opened(Item from)               // "from" has the focus when it comes back
    signal removing()
    signal directed(var press, string from) // from one of its controls

    // What the focus comes to from another card: the same control again, if that does no harm.
    function enter(from) {
        (from === "switch" && toggle.visible ? toggle : opener).takeFocus()
    }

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
                Muted {
                    Layout.fillWidth: true
                    visible: text !== ""
                    text: card.mod.reason
                    color: Theme.warning
                }
            }
        }

        RowLayout {
            Layout.alignment: Qt.AlignRight
            spacing: Theme.GAP_SM

            Gen2LauncherToggle {
                id: toggle
                visible: card.mod.installed
                on: card.mod.enabled
                onToggled: on => card.mods.enable(card.mod.id, on)
                onDirected: press => card.directed(press, "switch")
            }
            Gen2LauncherButton {
                visible: card.mod.listed && card.mod.action !== "remove"
                glyph: "download"
                variant: Theme.PRIMARY
                tip: card.tips[card.mod.action] ?? ""
                onClicked: card.mods.download(card.mod.id)
                onDirected: press => card.directed(press, "")
            }
            Gen2LauncherButton {
                visible: card.mod.present
                glyph: "trash"
                variant: Theme.DANGER
                tip: "Remove " + card.mod.name
                onClicked: {
                    card.removing()
                    card.mods.remove(card.mod.id)
                }
                onDirected: press => card.directed(press, "")
            }
            Gen2LauncherButton {
                id: opener
                glyph: "chevron"
                variant: Theme.QUIET
                tip: "Open " + card.mod.name
                onClicked: card.opened(opener)
                onDirected: press => card.directed(press, "")
            }
        }
    }
}
