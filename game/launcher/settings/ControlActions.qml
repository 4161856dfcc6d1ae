import QtQuick
import tavrel.launcher

Actions {
    id: part

    required property QtObject settings

    Gen2LauncherButton {
        text: "Arrange on-screen buttons"
        glyph: "settings"
        onClicked: Sheets.open(sheet, part, { editor: part.settings.arrangeButtons() })
    }

    Gen2LauncherButton {
        text: "Reset controls"
        variant: Theme.QUIET
        onClicked: part.settings.resetControls()
    }

    Component {
        id: sheet
        Gen2TouchLayoutSheet {}
    }
}
