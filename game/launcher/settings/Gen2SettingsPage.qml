import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// All settings, in sections chosen from a rail. What is changed counts at once.
Gen2LauncherPage {
    id: page

    required property QtObject settings // a SettingsModel
    readonly property int current: settings.sections.findIndex(s => s.id === settings.section)
    readonly property int railWidth: 210
    readonly property int rowWidth: 760

    landing: rail.count > 0 ? rail.itemAt(current) : null

    GridLayout {
        anchors.fill: parent
        anchors.topMargin: 8
        anchors.leftMargin: page.compact ? 0
            : Math.max(8, (page.width - page.railWidth - columnSpacing - page.rowWidth) / 2)
        columns: page.compact ? 1 : 2
        columnSpacing: Theme.GAP_LG
        rowSpacing: Theme.GAP_MD

        GridLayout {
            Layout.fillWidth: page.compact
            Layout.minimumWidth: page.compact ? 0 : page.railWidth
            Layout.maximumWidth: page.compact ? page.width : page.railWidth
            Layout.alignment: Qt.AlignTop
            Layout.leftMargin: page.compact ? 8 : 0
            Layout.rightMargin: Layout.leftMargin
            Layout.topMargin: page.compact ? 0 : 30
            columns: page.compact ? 6 : 1
            columnSpacing: Theme.GAP_SM
            rowSpacing: Theme.GAP_SM

            Repeater {
                id: rail

                model: page.settings.sections

                RailButton {
                    required property int index
                    required property var modelData

                    Layout.fillWidth: true
                    Layout.preferredWidth: 1 // all alike
                    text: page.compact ? "" : modelData.label
                    tip: page.compact ? modelData.label : ""
                    glyph: modelData.glyph
                    active: index === page.current
                    onClicked: page.settings.section = modelData.id
                }
            }
        }

        ColumnLayout {
            Layout.fillWidth: true
            Layout.fillHeight: true
            spacing: 4

            Tag {
                Layout.fillWidth: true
                Layout.leftMargin: 12
                Layout.rightMargin: 12
                text: page.settings.status
                color: page.settings.failed ? Theme.error : Theme.muted
            }

            // Each section gets a pane of its own, and so begins at its top.
            Repeater {
                model: [page.settings.sections[page.current]]

                Gen2LauncherScroll {
                    id: pane

                    required property var modelData

                    Layout.fillWidth: true
                    Layout.fillHeight: true
                    widest: width // rows stay beside the rail

                    Repeater {
                        model: pane.modelData.entries

                        SettingsEntry {
                            required property int index

                            Layout.maximumWidth: page.compact ? Number.POSITIVE_INFINITY : page.rowWidth
                            settings: page.settings
                            above: index > 0 ? pane.modelData.entries[index - 1].kind : ""
                        }
                    }

                    BottomSpace {}
                }
            }
        }
    }
}
