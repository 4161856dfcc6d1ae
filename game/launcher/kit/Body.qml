import QtQuick
import tavrel.launcher

Text {
    color: Theme.text
    font.pixelSize: Theme.FONT_BODY
    elide: Text.ElideRight
}
