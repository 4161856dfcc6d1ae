import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The save slots of a cartridge, as cards; below them what the selected one holds.
Gen2LauncherShell {
    id: root

    required property var slots // a SlotsModel

    model: slots.shell
    actions: Gen2LauncherButton {
        text: "Shelf"
        glyph: "back"
        variant: Theme.QUIET
        onClicked: root.slots.goToShelf()
        onDirected: press => {
            if (press.x < 0) {
                root.focusTab()
            } else if (press.y > 0) {
                Input.landing()?.takeFocus() // the search would go on to what deletes a slot
            }
            press.used = press.x <= 0 // nothing lies above
        }
    }

    Component.onCompleted: {
        const card = cards.itemAt(slots.selected) // it may be the last of many
        if (card) {
            pane.present(card)
        }
    }

    Connections {
        target: root.slots
        function onRemoved() { page.landing.takeFocus() }
    }

    Gen2LauncherPage {
        id: page

        readonly property bool naming: root.slots.naming

        onNamingChanged: {
            Input.expectStrayPress()
            if (naming) {
                pane.present(form)
            }
        }

        name: "saves"
        label: "Saves"
        glyph: "save"
        landing: naming ? form.begin
               : root.slots.selected < 0 ? (former.visible ? former : addition)
               : cards.count > 0 ? cards.itemAt(root.slots.selected) : null
        hints: [{
            action: "cancel",
            label: naming ? "Cancel" : "Shelf",
            run: () => root.slots.goBack()
        }]
        playKeys: naming // no text in the game names a key

        ColumnLayout {
            anchors.fill: parent
            anchors.topMargin: 8
            spacing: Theme.GAP_XS

            RowLayout {
                Layout.fillWidth: true
                Layout.maximumWidth: 1080
                Layout.alignment: Qt.AlignHCenter
                Layout.leftMargin: 8
                Layout.rightMargin: 8

                Title {
                    Layout.fillWidth: true
                    text: "Save data"
                    size: page.compact ? Theme.FONT_TITLE : Theme.FONT_DISPLAY
                }
                Tag { text: root.slots.cartridge }
            }

            Gen2LauncherScroll {
                id: pane

                Layout.fillWidth: true
                Layout.fillHeight: true

                Actions {
                    id: choice

                    // Of a card, in whole points: a full row ends where all else does.
                    function widthAt(index) {
                        const least = 236, room = Math.floor(width) + spacing
                        const columns = Math.max(1, Math.floor(room / (least + spacing)))
                        const start = place => Math.round(place * room / columns)
                        return start(index % columns + 1) - start(index % columns) - spacing
                    }

                    function leave(press, card) {
                        if (press.y > 0 && details.visible && choice.endsWith(card)) {
                            details.begin.takeFocus() // and not what deletes the slot
                            press.used = true
                        }
                    }

                    visible: !root.slots.naming
                    spacing: Theme.GAP_MD

                    Repeater {
                        id: cards

                        model: root.slots.cards.length

                        SlotCard {
                            id: card

                            required property int index

                            about: root.slots.cards[index] || ({})
                            selected: index === root.slots.selected
                            width: choice.widthAt(index)
                            onDirected: press => choice.leave(press, card)
                            onClicked: {
                                if (selected && !Input.pointer) {
                                    details.begin.takeFocus() // a second press goes on
                                } else {
                                    root.slots.selectCard(index)
                                    pane.present(details)
                                }
                            }
                        }
                    }

                    Gen2LauncherButton {
                        id: addition

                        // As wide as the cards: the way down would lead past it.
                        width: cards.count > 0 ? choice.widthAt(cards.count) : implicitWidth
                        implicitHeight: 74
                        text: "New slot"
                        glyph: "plus"
                        onClicked: root.slots.newSlot()
                        onDirected: press => choice.leave(press, addition)
                    }
                    Gen2LauncherButton {
                        implicitHeight: 74
                        visible: root.slots.cards.length === 0
                        text: "Import"
                        glyph: "folder"
                        onClicked: root.slots.importSlot()
                    }
                    Gen2LauncherButton {
                        id: former

                        width: Math.min(choice.width, Math.max(
                            implicitWidth, cards.count > 0 ? choice.widthAt(cards.count + 1) : 0))
                        implicitHeight: 74
                        visible: text !== ""
                        text: root.slots.formerGames
                        glyph: "save"
                        onClicked: root.slots.offerFormerGames()
                        onDirected: press => choice.leave(press, former)
                    }
                }

                NewGameForm {
                    id: form

                    slots: root.slots
                    visible: root.slots.naming
                    room: pane.height - pane.covered
                }

                SlotDetails {
                    id: details

                    slots: root.slots
                    visible: !root.slots.naming && root.slots.details.title !== undefined
                }

                BottomSpace {}
            }
        }
    }

    PartyPage { slots: root.slots }
}
