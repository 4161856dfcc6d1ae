import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// All settings, in sections chosen from a rail. What is changed counts at once.
Gen2LauncherPage {
    id: page

    required property QtObject settings // a SettingsModel
    readonly property int current: settings.sections.findIndex(s => s.id === settings.section)
    readonly property int railWidth: 210
    readonly property int rowWidth: Theme.PAGE_WIDTH - railWidth - Theme.GAP_LG - 8
    readonly property bool amongRows: {
        let item = Input.pageFocus
        while (item && item !== rows) {
            item = item.parent
        }
        return item === rows
    }

    landing: rail.count > 0 ? rail.itemAt(current) : null
    // Left and right change what the rows hold: this is the way out of them.
    hints: amongRows ? [{ action: "cancel", label: "Sections", run: () => landing.takeFocus() }] : []

    // The rail moves first: lines that wrap anew twice at once would not all keep their places.
    property real laidWidth: 0
    function takeWidth() { laidWidth = width }
    onWidthChanged: Qt.callLater(takeWidth)

    GridLayout {
        anchors.top: parent.top
        anchors.bottom: parent.bottom
        anchors.left: parent.left
        width: page.laidWidth - anchors.leftMargin
        anchors.topMargin: 8
        anchors.leftMargin: page.compact ? 0
            : Math.max(8, (page.width - Theme.PAGE_WIDTH) / 2)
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
            id: rows

            Layout.fillWidth: true
            Layout.fillHeight: true
            spacing: 4

            RowLayout {
                Layout.leftMargin: 8
                Layout.rightMargin: 8
                spacing: Theme.GAP_MD

                Body { // the rail has no room for names
                    visible: page.compact
                    text: page.settings.sections[page.current].label
                    font.weight: Font.DemiBold
                }
                Tag {
                    Layout.fillWidth: true
                    text: page.settings.status
                    color: page.settings.failed ? Theme.error : Theme.muted
                }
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
                            Layout.maximumWidth: page.compact ? Number.POSITIVE_INFINITY : page.rowWidth
                            settings: page.settings
                        }
                    }

                    BottomSpace {}
                }
            }
        }
    }
}
