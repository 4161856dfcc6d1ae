import QtQuick
import tavrel.launcher

// The square that stands for a mod: its own picture, or a glyph.
Item {
    id: square

    property url picture
    property int side: Theme.MOD_ICON_SIDE

    implicitWidth: side
    implicitHeight: side

    VellLauncherIcon {
        anchors.centerIn: parent
        glyph: image.visible ? "" : "mods"
        side: Math.round(square.side * 0.62)
        color: Theme.faint
    }

    Image {
        id: image
        anchors.fill: parent
        visible: status === Image.Ready
        source: square.picture
        fillMode: Image.PreserveAspectFit
        smooth: false
    }
}
