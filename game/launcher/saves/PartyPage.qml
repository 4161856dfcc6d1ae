import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The party in the selected slot, with what its members know and hold.
Gen2LauncherPage {
    id: page

    required property var slots // a SlotsModel
    readonly property var slot: slots.details
    readonly property bool readable: slot.readable === true
    readonly property bool low: height < 360 // the party needs all the room that there is

    name: "party"
    label: "Party"
    glyph: "sparkle"
    fades: low

    Gen2LauncherScroll {
        id: pane

        stopsShort: !page.low
        anchors.fill: parent
        anchors.topMargin: page.low ? deeds.y + deeds.height + Theme.GAP_XS : 0
        anchors.bottomMargin: page.low ? 0 : page.height - deeds.y + Theme.GAP_SM

        RowLayout {
            visible: !page.low

            Title {
                Layout.fillWidth: true
                text: "Party"
                size: page.compact ? Theme.FONT_TITLE : Theme.FONT_DISPLAY
            }
            Tag { text: page.readable ? page.slot.lines[0] : "Player: Unavailable" }
        }
        Muted {
            Layout.fillWidth: true
            visible: !page.low
            text: "Player party and persistent condition"
        }

        GridLayout {
            Layout.fillWidth: true
            columns: Math.max(1, Math.floor(width / 320))
            columnSpacing: Theme.GAP_MD
            rowSpacing: Theme.GAP_MD

            Repeater {
                model: page.readable ? 6 : 0

                Gen2LauncherCard {
                    id: card

                    required property int index
                    readonly property var member: page.readable ? page.slot.members[index] : ({})
                    readonly property bool known: member.kind !== undefined

                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    Layout.preferredWidth: 1
                    opacity: member.words ? 1 : 0.5
                    verticalPadding: page.low ? 12 : padding
                    gap: page.low ? 6 : Theme.GAP_MD

                    RowLayout {
                        Title {
                            Layout.fillWidth: true
                            text: card.member.title || ""
                        }
                        Tag {
                            text: card.member.condition || ""
                            color: Theme[card.member.tone || "muted"]
                        }
                    }
                    Muted {
                        Layout.fillWidth: true
                        visible: text !== ""
                        text: card.member.kind || card.member.words || ""
                    }
                    Rectangle {
                        Layout.fillWidth: true
                        implicitHeight: 6
                        visible: card.known
                        radius: 3
                        color: Theme.line

                        Rectangle {
                            width: parent.width * (card.member.health || 0)
                            height: parent.height
                            radius: 3
                            color: card.member.health > 0.5 ? Theme.success
                                 : card.member.health > 0.2 ? Theme.warning : Theme.error
                        }
                    }
                    Muted {
                        Layout.fillWidth: true
                        visible: card.known
                        text: card.known ? card.member.moves.join(page.low ? "   " : "\n") : ""
                    }
                    Tag {
                        Layout.fillWidth: true
                        visible: (card.member.held || "") !== ""
                        text: "Holds " + card.member.held
                    }
                    Item { Layout.fillHeight: true }
                }
            }
        }
        BottomSpace { visible: page.low }
    }

    Actions { // at the foot, but above the party where that is low
        id: deeds

        x: (parent.width - width) / 2
        y: page.low ? 8 : parent.height - height - Display.bottom - pane.host.notice
           - Display.bottomBand(pane.host.width, pane.host.height)
           - Math.min(Theme.GAP_SM, pane.host.notice) // or the notice would touch them
        width: Math.min(parent.width - 16, pane.widest)

        Gen2LauncherButton {
            text: "PC storage"
            glyph: "folder"
            onClicked: page.slots.openBoxes()
        }
        Gen2LauncherButton {
            text: "Development battle"
            glyph: "play"
            variant: Theme.PRIMARY
            onClicked: page.slots.startBattle()
        }
        Muted {
            height: 42
            visible: !page.low || !page.readable
            verticalAlignment: Text.AlignVCenter
            text: page.readable ? page.slot.title : "No validated save selected."
            color: page.readable ? Theme.success : Theme.error
        }
    }
}
