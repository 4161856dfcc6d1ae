import QtQuick
import tavrel.launcher

// Nothing can be installed yet; the page says so.
Gen2LauncherPage {
    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width, 420)
        spacing: Theme.GAP_MD

        VellLauncherIcon {
            anchors.horizontalCenter: parent.horizontalCenter
            glyph: "mods"
            side: 56
            color: Theme.faint
        }
        Title {
            width: parent.width
            text: "No mod is installed."
            horizontalAlignment: Text.AlignHCenter
        }
        Muted {
            width: parent.width
            text: "Mods come with a later version."
            horizontalAlignment: Text.AlignHCenter
        }
    }
}
