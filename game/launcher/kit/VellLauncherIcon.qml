import QtQuick
import tavrel.launcher

// A glyph by its name, in one colour.
Item {
    id: icon

    property string glyph
    property int side: Theme.ICON_SIDE
    property color color: Theme.muted

    implicitWidth: side
    implicitHeight: side
    visible: glyph !== ""

    Image {
        anchors.centerIn: parent
        width: icon.side
        height: icon.side
        opacity: icon.color.a
        source: icon.glyph === "" ? ""
              : "image://glyph/" + icon.glyph + "/" + Math.round(icon.side * Display.pixels) + "/"
                + Qt.rgba(icon.color.r, icon.color.g, icon.color.b, 1).toString().slice(1)
    }
}
