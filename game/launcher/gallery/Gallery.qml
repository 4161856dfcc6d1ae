import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// All controls of the launcher, to look at.
PointSpace {
    id: gallery

    Image {
        anchors.fill: parent
        source: "image://backdrop/" + Theme.mode
    }

    Gen2LauncherScroll {
        id: page
        anchors.fill: parent
        anchors.margins: 16
        gap: Theme.GAP_LG

        Controls {}
        BottomSpace {}
    }
}
