import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The page of installed mods. Nothing installs any yet.
Gen2LauncherPage {
    name: "mods"
    label: "Mods"
    glyph: "mods"

    ColumnLayout {
        anchors.fill: parent
        spacing: Theme.GAP_LG

        Title {
            Layout.fillWidth: true
            Layout.maximumWidth: 760
            Layout.alignment: Qt.AlignHCenter
            Layout.leftMargin: 8
            Layout.rightMargin: 8
            text: "Mods"
            size: Theme.FONT_DISPLAY
        }

        Gen2LauncherCard {
            Layout.fillWidth: true
            Layout.leftMargin: 8
            Layout.rightMargin: 8
            Layout.maximumWidth: 760
            Layout.alignment: Qt.AlignHCenter
            kind: Gen2LauncherCard.Well
            verticalPadding: 40

            VellLauncherIcon {
                Layout.alignment: Qt.AlignHCenter
                glyph: "mods"
                side: 40
                color: Theme.faint
            }

            Muted {
                Layout.fillWidth: true
                horizontalAlignment: Text.AlignHCenter
                text: "No mod is installed."
            }
        }

        Item { Layout.fillHeight: true }
    }
}
