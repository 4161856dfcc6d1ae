import QtQuick
import tavrel.launcher

// The push button, in all its variants, with a glyph, a label or both. `active` marks the current
// choice, which is not the same as having the pointer or the focus.
Pressable {
    id: button

    property int variant: Theme.NEUTRAL
    property string text
    property string glyph
    property bool active: false
    property string tip
    property string caption // a small word below the glyph
    property real side: 0 // asks for a square
    property bool leftAligned: false
    property alias elide: label.elide // where a long text loses letters
    readonly property bool labelled: text !== ""
    readonly property var paint: {
        Theme.mode // another one has other colours
        return Theme.button(variant, lit, active, pressed, usable)
    }
    readonly property real corner: variant === Theme.TAB && caption === "" ? Theme.RADIUS_PILL
                                 : variant === Theme.SEGMENT ? Theme.RADIUS_SM - 2
                                 : Theme.RADIUS_MD
    readonly property real margin: variant === Theme.SEGMENT ? 14
                                 : variant === Theme.TAB ? (labelled ? 18 : 10)
                                 : labelled ? 20 : 0

    readonly property real beside: glyph !== "" ? Theme.ICON_SIDE + (labelled ? row.spacing : 0) : 0

    implicitWidth: side || Math.max((labelled ? label.implicitWidth : 0) + beside + 2 * margin,
                                    labelled ? 0 : implicitHeight)
    implicitHeight: side || (variant === Theme.TAB ? Theme.TOUCH_TARGET : 42)

    scale: variant === Theme.TAB && lit ? 1.07 : 1
    Behavior on scale { NumberAnimation { duration: 180; easing.type: Easing.OutBack } }

    Box {
        anchors.fill: parent
        fill: button.paint.fill
        border: button.paint.border
        radius: button.corner
    }

    FocusRing {
        around: button.corner
        overArt: button.variant === Theme.TAB
    }

    Loader {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 5
        active: button.caption !== ""
        sourceComponent: PlainText {
            text: button.caption
            color: button.paint.ink
            font.pixelSize: Theme.FONT_TINY
            font.weight: Font.Medium
        }
    }

    Row {
        id: row

        anchors.verticalCenter: parent.verticalCenter
        anchors.verticalCenterOffset: button.caption ? -7 : 0
        x: button.leftAligned ? button.margin : (parent.width - width) / 2
        spacing: 9

        VellLauncherIcon {
            anchors.verticalCenter: parent.verticalCenter
            glyph: button.glyph
            color: button.paint.ink
        }

        PlainText {
            id: label
            anchors.verticalCenter: parent.verticalCenter
            width: Math.min(implicitWidth, button.width - 2 * button.margin - button.beside)
            visible: button.labelled
            text: button.text
            color: button.paint.ink
            font.pixelSize: Theme.FONT_BODY
            font.weight: Font.Medium
            elide: Text.ElideRight
        }
    }

    Tip { text: button.tip }
}
