import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Rows of which one is selected.
GridLayout {
    id: list

    property var names: []
    property int selected: -1
    property Item above: null // up leads there, past what lies nearer to the middle

    signal chosen(int index)

    Layout.fillWidth: true
    columns: Math.max(1, Math.floor(width / 260))
    columnSpacing: Theme.GAP_SM
    rowSpacing: Theme.GAP_SM

    Repeater {
        model: list.names.length

        Gen2LauncherButton {
            required property int index

            Layout.fillWidth: true
            Layout.preferredWidth: 1
            variant: Theme.QUIET
            leftAligned: true
            text: list.names[index] || ""
            active: index === list.selected
            onClicked: list.chosen(index)
            onDirected: press => {
                if (press.y < 0 && index < list.columns && list.above) {
                    list.above.takeFocus()
                    press.used = true
                }
            }
        }
    }
}
