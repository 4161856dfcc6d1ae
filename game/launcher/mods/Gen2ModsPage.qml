import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// All mods: what sources offer and what is installed. Beside the list lie a page for one mod and one
// for the sources.
Gen2LauncherPage {
    id: page

    required property QtObject mods // a ModsModel
    property string view: "list" // or "mod", "sources"
    readonly property color tone: Theme[mods.tone]

    hints: view === "list"
        ? [{ action: "menu", label: "Install from file", run: () => page.mods.install() }]
        : [{ action: "cancel", label: "Mods", run: () => page.showList() }]
    landing: view === "list" ? opener ?? installButton : null

    onViewChanged: Input.expectStrayPress()

    readonly property bool gone: mods.mod.id === undefined
    onGoneChanged: if (gone && view === "mod") view = "list"

    property Item opener // on the list, for a page beside it
    property int place   // of the card that was used last, among all of them

    function cards() {
        const all = []
        for (let i = 0; i < groups.count; ++i) {
            for (let j = 0; j < groups.itemAt(i).cards.count; ++j) {
                all.push(groups.itemAt(i).cards.itemAt(j))
            }
        }
        return all
    }

    // Up and down lead from card to card, and never to what removes one.
    function go(press, from, card) {
        const all = cards()
        const next = press.y === 0 ? null
                   : card ? all[all.indexOf(card) + press.y]
                   : press.y > 0 ? all.find(card => card.mapToItem(list, 0, card.height).y > 0) : null
        if (next) {
            next.enter(from)
            press.used = true
        }
    }

    function showList() {
        Input.finishTyping() // of a mod's settings
        view = "list"
        mods.refresh()
    }

    function openMod(id, from) {
        mods.show(id)
        opener = from
        place = cards().findIndex(card => card.mod.id === id)
        view = "mod"
    }

    Component.onCompleted: mods.list()

    Connections {
        target: page.mods
        function onRemoved() {
            const all = page.cards()
            if (page.view === "list" && all.length > 0) {
                all[Math.min(page.place, all.length - 1)].enter("")
            }
        }
    }

    // What was refused, and why.
    component Refusals: ColumnLayout {
        id: refusals

        property string title
        property var rows: []

        Layout.fillWidth: true
        visible: rows.length > 0
        spacing: Theme.GAP_SM

        Caption {
            Layout.leftMargin: 4
            text: refusals.title
        }
        Repeater {
            model: refusals.rows

            Gen2LauncherCard {
                id: refusal

                required property var modelData

                Layout.fillWidth: true
                kind: Gen2LauncherCard.Well

                RowLayout {
                    spacing: Theme.GAP_MD

                    VellLauncherIcon {
                        glyph: "warning"
                        color: Theme.warning
                    }
                    ColumnLayout {
                        Layout.fillWidth: true
                        spacing: 2

                        Body {
                            Layout.fillWidth: true
                            text: refusal.modelData.name
                        }
                        Muted {
                            Layout.fillWidth: true
                            text: refusal.modelData.text
                        }
                    }
                }
            }
        }
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.topMargin: 8
        visible: page.view === "list"
        spacing: Theme.GAP_XS

        GridLayout {
            Layout.fillWidth: true
            Layout.maximumWidth: Theme.PAGE_WIDTH
            Layout.alignment: Qt.AlignHCenter
            Layout.leftMargin: 8
            Layout.rightMargin: 8
            columns: page.width < 600 ? 1 : 2
            rowSpacing: Theme.GAP_SM

            ColumnLayout {
                Layout.fillWidth: true
                spacing: 0

                Title {
                    Layout.fillWidth: true
                    text: "Mods"
                    size: Theme.FONT_DISPLAY
                }
                Muted {
                    Layout.fillWidth: true
                    text: page.mods.status || "Loaded from " + page.mods.folder
                    color: page.tone
                    wrapMode: Text.WrapAtWordBoundaryOrAnywhere
                    maximumLineCount: 4 // it tells names of strangers, too
                    elide: Text.ElideRight
                }
            }

            RowLayout {
                id: deeds

                readonly property bool tight: page.width < 330 // words come before glyphs

                Layout.alignment: Qt.AlignRight
                spacing: Theme.GAP_SM

                Gen2LauncherButton {
                    glyph: page.mods.updates > 0 ? "download" : "refresh_all"
                    variant: page.mods.updates > 0 ? Theme.PRIMARY : Theme.NEUTRAL
                    enabled: !page.mods.busy
                    tip: page.mods.updates > 0
                        ? "Download and install " + page.mods.updates + " mod update"
                          + (page.mods.updates === 1 ? "" : "s")
                        : "Check all followed sources for mod updates"
                    onClicked: page.mods.update()
                    onDirected: press => page.go(press, "", null)
                }
                Gen2LauncherButton {
                    id: installButton
                    text: "Install"
                    glyph: deeds.tight ? "" : "plus"
                    variant: Theme.PRIMARY
                    tip: "Install a mod .zip"
                    onClicked: page.mods.install()
                    onDirected: press => page.go(press, "", null)
                }
                Gen2LauncherButton {
                    text: "Sources"
                    glyph: deeds.tight ? "" : "download"
                    onClicked: page.view = "sources"
                    onDirected: press => page.go(press, "", null)
                }
            }
        }

        Gen2LauncherScroll {
            id: list

            Layout.fillWidth: true
            Layout.fillHeight: true
            widest: Theme.PAGE_WIDTH

            Gen2LauncherCard {
                Layout.fillWidth: true
                visible: page.mods.groups.length === 0 && page.mods.refusals.length === 0
                kind: Gen2LauncherCard.Well

                VellLauncherIcon {
                    Layout.alignment: Qt.AlignHCenter
                    glyph: "mods"
                    side: 48
                    color: Theme.faint
                }
                Muted {
                    Layout.fillWidth: true
                    text: "No mods yet. Install a .zip, or read a source to browse what it lists."
                    horizontalAlignment: Text.AlignHCenter
                }
            }

            // By number: what is replaced by its like keeps the focus.
            Repeater {
                id: groups

                model: page.mods.groups.length

                ColumnLayout {
                    id: group

                    required property int index
                    readonly property var rows: page.mods.groups[index].rows
                    readonly property alias cards: cards

                    // All of a large source at once would stop the window for seconds.
                    function build(most) {
                        while (places.count > rows.length) {
                            places.remove(places.count - 1)
                        }
                        for (let i = 0; i < most && places.count < rows.length; ++i) {
                            places.append({})
                        }
                        others.running = places.count < rows.length
                    }
                    onRowsChanged: build(12 - places.count) // as many as are seen

                    Layout.fillWidth: true
                    spacing: Theme.GAP_SM

                    Timer {
                        id: others

                        interval: 1
                        onTriggered: group.build(2)
                    }

                    Caption {
                        Layout.fillWidth: true // else a long address would push the cards aside
                        Layout.leftMargin: 4
                        text: page.mods.groups[group.index].label
                    }
                    Repeater {
                        id: cards

                        model: ListModel { id: places }

                        ModCard {
                            id: card

                            required property int index

                            mod: group.rows[index]
                            mods: page.mods
                            onOpened: from => page.openMod(mod.id, from)
                            onDirected: (press, from) => page.go(press, from, card)
                            onRemoving: page.place = page.cards().indexOf(card)
                        }
                    }
                }
            }

            Refusals {
                title: "Not loaded"
                rows: page.mods.refusals
            }
            Refusals {
                title: "Loaded, but with mistakes"
                rows: page.mods.mistakes
            }

            BottomSpace {}
        }
    }

    Loader {
        anchors.fill: parent
        active: page.view === "mod"

        sourceComponent: ModDetail {
            mods: page.mods
            tone: page.tone
            onClosed: page.showList()
        }
    }

    Loader {
        anchors.fill: parent
        active: page.view === "sources"

        sourceComponent: ModSources {
            mods: page.mods
            tone: page.tone
            onClosed: page.showList()
        }
    }
}
