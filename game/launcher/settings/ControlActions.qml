import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Wide buttons, so that keys reach them in turn from any place above.
ColumnLayout {
    id: part

    required property QtObject settings

    spacing: Theme.GAP_SM

    Gen2LauncherButton {
        Layout.fillWidth: true
        text: "Arrange on-screen buttons"
        glyph: "settings"
        onClicked: Sheets.open(sheet, part, { editor: part.settings.arrangeButtons() })
    }

    Gen2LauncherButton {
        Layout.fillWidth: true
        Layout.topMargin: 2 * Theme.GAP_LG // it acts at once
        text: "Reset controls"
        variant: Theme.QUIET
        onClicked: part.settings.resetControls()
    }

    Component {
        id: sheet
        Gen2TouchLayoutSheet {}
    }
}
