import QtQuick
import tavrel.launcher

// One of the sections beside a page.
Pressable {
    id: button

    property string text
    property string glyph
    property string tip
    property bool active: false
    readonly property color ink: lit ? Theme.onAccent : active ? Theme.onSurface : Theme.muted

    implicitWidth: Theme.TOUCH_TARGET
    implicitHeight: Theme.TOUCH_TARGET

    Box {
        anchors.fill: parent
        radius: Theme.RADIUS_MD
        fill: button.lit ? Theme.accent : button.active ? Theme.surface : Theme.alpha(Theme.surface, 0)
    }

    FocusRing { around: Theme.RADIUS_MD }

    Row {
        anchors.verticalCenter: parent.verticalCenter
        x: button.text ? 16 : (parent.width - width) / 2
        spacing: 12

        VellLauncherIcon {
            anchors.verticalCenter: parent.verticalCenter
            glyph: button.glyph
            color: button.ink
        }

        PlainText {
            anchors.verticalCenter: parent.verticalCenter
            visible: button.text !== ""
            text: button.text
            color: button.ink
            font.pixelSize: Theme.FONT_BODY
            font.weight: Font.Medium
        }
    }

    Tip { text: button.tip }
}
