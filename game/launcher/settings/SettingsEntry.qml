import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One entry of a section: a row that changes something, a text, or a part with a page of its own.
Loader {
    id: entry

    required property var modelData
    required property QtObject settings
    readonly property var parts: ({
        bindings: "BindingList.qml",
        mod_bindings: "ModBindings.qml",
        control_actions: "ControlActions.qml",
        quirks: "QuirkSummary.qml"
    })

    Layout.fillWidth: true
    Layout.bottomMargin: modelData.help ? Theme.GAP_XS : 0
    visible: item !== null && !item.absent
    sourceComponent: modelData.kind === "help" ? help : modelData.kind === "part" ? null : row
    Component.onCompleted: {
        if (modelData.kind === "part") {
            setSource(parts[modelData.text], { settings: settings })
        }
    }

    Component {
        id: help

        Muted {
            text: entry.modelData.text
            leftPadding: 4
            rightPadding: 4
        }
    }

    Component {
        id: row

        ColumnLayout {
            id: whole

            spacing: Theme.GAP_MD - Theme.GAP_XS

            SettingRow {
                reach: whole // the explanation is scrolled into sight with its row
                glyph: entry.modelData.glyph
                label: entry.modelData.text
                choices: entry.modelData.choices
                look: entry.modelData.kind === "switch" ? SettingRow.Switch
                    : entry.modelData.kind === "level" ? SettingRow.Level : SettingRow.Choice
                index: entry.settings.values[entry.modelData.number]
                onPicked: choice => entry.settings.choose(entry.modelData.number, choice)
            }

            Muted {
                Layout.fillWidth: true
                visible: text !== ""
                text: entry.modelData.help || ""
                leftPadding: 4
                rightPadding: 4
            }
        }
    }
}
