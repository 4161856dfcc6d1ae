import QtQuick
import tavrel.launcher

// What a control is for, in one line.
PlainText {
    color: Theme.muted
    font.pixelSize: Theme.FONT_SMALL
    elide: Text.ElideRight
}
