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

    readonly property bool gone: mods.mod.id === undefined
    onGoneChanged: if (gone && view === "mod") view = "list"

    property Item opener // on the list, for a page beside it

    function showList() {
        view = "list"
        mods.refresh()
    }

    function openMod(id, from) {
        mods.show(id)
        opener = from
        view = "mod"
    }

    Component.onCompleted: mods.list()

    ColumnLayout {
        anchors.fill: parent
        anchors.topMargin: 8
        visible: page.view === "list"
        spacing: Theme.GAP_XS

        GridLayout {
            Layout.fillWidth: true
            Layout.maximumWidth: 900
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
                }
            }

            RowLayout {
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
                }
                Gen2LauncherButton {
                    id: installButton
                    text: "Install"
                    glyph: "plus"
                    variant: Theme.PRIMARY
                    tip: "Install a mod .zip"
                    onClicked: page.mods.install()
                }
                Gen2LauncherButton {
                    text: "Sources"
                    glyph: "download"
                    onClicked: page.view = "sources"
                }
            }
        }

        Gen2LauncherScroll {
            Layout.fillWidth: true
            Layout.fillHeight: true
            widest: 900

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
                model: page.mods.groups.length

                ColumnLayout {
                    id: group

                    required property int index
                    readonly property var rows: page.mods.groups[index].rows

                    Layout.fillWidth: true
                    spacing: Theme.GAP_SM

                    Caption {
                        Layout.leftMargin: 4
                        text: page.mods.groups[group.index].label
                    }
                    Repeater {
                        model: group.rows.length

                        ModCard {
                            required property int index

                            mod: group.rows[index]
                            mods: page.mods
                            onOpened: from => page.openMod(mod.id, from)
                        }
                    }
                }
            }

            Caption {
                Layout.leftMargin: 4
                visible: page.mods.refusals.length > 0
                text: "Not loaded"
            }
            Repeater {
                model: page.mods.refusals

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
