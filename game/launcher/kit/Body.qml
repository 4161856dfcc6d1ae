import QtQuick
import tavrel.launcher

PlainText {
    color: Theme.text
    font.pixelSize: Theme.FONT_BODY
    elide: Text.ElideRight
}
