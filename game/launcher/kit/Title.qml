import QtQuick
import tavrel.launcher

// A heading, or the value of a setting.
PlainText {
    property int size: Theme.FONT_TITLE

    color: Theme.text
    font.pixelSize: size
    font.weight: Font.DemiBold
    font.letterSpacing: size > Theme.FONT_TITLE ? -0.4 : -0.1
    elide: Text.ElideRight
}
