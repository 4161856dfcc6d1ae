import QtQuick
import tavrel.launcher

// Stands over a group.
PlainText {
    color: Theme.faint
    font.pixelSize: Theme.FONT_TINY
    font.weight: Font.DemiBold
    font.capitalization: Font.AllUppercase
    font.letterSpacing: 0.7
    elide: Text.ElideRight
}
