import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Lies over everything while files are dragged across the window.
Rectangle {
    radius: Theme.RADIUS_LG
    color: Theme.accentWash(0.12)
    border.color: Theme.accent
    border.width: 3

    Gen2LauncherCard {
        anchors.centerIn: parent
        kind: Gen2LauncherCard.Floating

        VellLauncherIcon {
            Layout.alignment: Qt.AlignHCenter
            glyph: "download"
            side: 44
            color: Theme.accentInk
        }
        Title { text: "Drop it here to import it." }
    }
}
