import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One mod: its versions, its view and its settings.
ColumnLayout {
    id: page

    required property QtObject mods
    required property color tone
    readonly property var mod: mods.mod

    signal closed()

    // From the first of the controls below. The search would find what removes the mod.
    function goUp(press) {
        if (press.y < 0 && !press.used) {
            (toggle.visible ? toggle : download.visible ? download : removal).takeFocus()
            press.used = true
        }
    }

    spacing: Theme.GAP_XS

    component Fact: ColumnLayout {
        property alias label: name.text
        property alias value: said.text

        Layout.fillWidth: true
        visible: said.text !== ""
        spacing: 0

        Tag { id: name }
        Body {
            id: said
            Layout.fillWidth: true
        }
    }

    // A setting with a control of its own.
    component OpenRow: Gen2LauncherCard {
        id: row

        property string label
        default property alias control: line.data

        padding: 12

        RowLayout {
            id: line

            spacing: Theme.GAP_MD

            VellLauncherIcon {
                Layout.leftMargin: 6
                glyph: "mods"
                side: 22
            }
            Body {
                Layout.fillWidth: true
                text: row.label
            }
        }
    }

    ModHead {
        Layout.topMargin: 8
        title: page.mod.name ?? ""
        text: (page.mod.id ?? "") + "  " + (page.mod.source ?? "")
        onClosed: page.closed()

        ModIcon { picture: page.mod.icon ?? "" }
    }

    Gen2LauncherScroll {
        Layout.fillWidth: true
        Layout.fillHeight: true
        widest: Theme.PAGE_WIDTH

        Gen2LauncherCard {
            Layout.fillWidth: true

            Fact {
                label: "Installed"
                value: page.mod.have ?? ""
            }
            Fact {
                label: "Offered"
                value: page.mod.offered ?? ""
            }
            Fact {
                label: "For"
                value: page.mod.games ?? ""
            }

            Muted {
                Layout.fillWidth: true
                visible: text !== ""
                text: page.mod.reason ?? ""
                color: Theme.warning
            }

            Actions {
                Item {
                    visible: page.mod.installed ?? false
                    width: 56
                    height: 42

                    Gen2LauncherToggle {
                        id: toggle
                        anchors.verticalCenter: parent.verticalCenter
                        on: page.mod.enabled ?? false
                        onToggled: on => page.mods.enable(page.mod.id, on)
                    }
                }
                Gen2LauncherButton {
                    id: download
                    visible: page.mod.listed ?? false
                    text: page.mod.action === "download" ? "Download"
                        : page.mod.action === "update" ? "Update to " + page.mod.offered
                        : page.mod.action === "replace" ? "Replace" : "Reinstall"
                    glyph: "download"
                    variant: Theme.PRIMARY
                    onClicked: page.mods.download(page.mod.id)
                }
                Gen2LauncherButton {
                    id: removal
                    visible: page.mod.present ?? false
                    text: page.mod.permanent ? "Delete" : "Remove"
                    glyph: "trash"
                    variant: Theme.DANGER
                    onClicked: page.mods.remove(page.mod.id)
                }
            }
        }

        Muted {
            Layout.fillWidth: true
            Layout.leftMargin: 4
            visible: text !== ""
            text: page.mod.description ?? ""
        }

        Caption {
            Layout.leftMargin: 4
            visible: viewRow.visible
            text: "View"
        }
        SwitchRow {
            id: viewRow
            visible: label !== ""
            glyph: "sparkle"
            label: page.mod.view ?? ""
            on: page.mod.viewOn ?? false
            onSwitched: on => {
                page.mods.useView(on)
                follow() // it may have been refused
            }
            onDirected: press => page.goUp(press)
        }

        Caption {
            Layout.leftMargin: 4
            visible: settings.count > 0
            text: "Settings"
        }
        // By number: what is used keeps the focus, and shows what holds then.
        Repeater {
            id: settings

            model: (page.mod.settings ?? []).length

            Loader {
                id: setting

                required property int index
                readonly property var modelData: page.mod.settings[index]

                function goUp(press) {
                    if (index === 0 && !viewRow.visible) {
                        page.goUp(press)
                    }
                }

                Layout.fillWidth: true
                sourceComponent: modelData.kind === "button" ? press
                    : modelData.kind === "number" ? number : ladder

                Component {
                    id: ladder

                    SettingRow {
                        glyph: "mods"
                        label: setting.modelData.label
                        choices: setting.modelData.labels
                        index: setting.modelData.index
                        onPicked: index => {
                            page.mods.choose(setting.modelData.key, index)
                            follow()
                        }
                        onDirected: press => setting.goUp(press)
                    }
                }
                Component {
                    id: number

                    OpenRow {
                        label: setting.modelData.label

                        NumberField {
                            from: setting.modelData.from
                            to: setting.modelData.to
                            step: setting.modelData.step
                            value: setting.modelData.number
                            onMoved: number => {
                                page.mods.choose(setting.modelData.key, number)
                                value = Qt.binding(() => setting.modelData.number)
                            }
                            onDirected: press => setting.goUp(press)
                        }
                    }
                }
                Component {
                    id: press

                    OpenRow {
                        label: setting.modelData.label

                        Gen2LauncherButton {
                            Layout.minimumWidth: 150 // as a number: DOWN must not pass it by
                            text: setting.modelData.press
                            onClicked: page.mods.press(setting.modelData.key)
                            onDirected: press => setting.goUp(press)
                        }
                    }
                }
            }
        }

        Muted {
            Layout.fillWidth: true
            Layout.leftMargin: 4
            visible: text !== ""
            text: page.mods.status
            color: page.tone
        }

        BottomSpace {}
    }
}
