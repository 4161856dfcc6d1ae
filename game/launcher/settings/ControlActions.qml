import QtQuick
import QtQuick.Layouts
import tavrel.launcher

GridLayout {
    id: part

    required property QtObject settings

    columns: width < 440 ? 1 : 2
    columnSpacing: Theme.GAP_SM
    rowSpacing: Theme.GAP_SM

    // The wider one, so that the focus comes to it first.
    Gen2LauncherButton {
        Layout.fillWidth: true
        text: "Arrange on-screen buttons"
        glyph: "settings"
        onClicked: Sheets.open(sheet, part, { editor: part.settings.arrangeButtons() })
    }

    Gen2LauncherButton {
        Layout.fillWidth: part.columns === 1
        text: "Reset controls"
        variant: Theme.QUIET
        onClicked: part.settings.resetControls()
    }

    Component {
        id: sheet
        Gen2TouchLayoutSheet {}
    }
}
