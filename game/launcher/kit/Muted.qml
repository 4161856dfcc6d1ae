import QtQuick
import tavrel.launcher

// Secondary text of any length.
PlainText {
    color: Theme.muted
    font.pixelSize: Theme.FONT_SMALL
    lineHeight: 1.25
    wrapMode: Text.Wrap
}
