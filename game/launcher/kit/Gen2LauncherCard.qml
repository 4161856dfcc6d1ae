import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A rounded panel around a column of things. With `tappable` it raises activated() when it is
// tapped, unless the finger moves on.
Item {
    id: card

    enum Kind { Plain, Well, Selected, Chip, Floating }

    property int kind: Gen2LauncherCard.Plain
    property real padding: kind === Gen2LauncherCard.Well || kind === Gen2LauncherCard.Chip ? 16 : 20
    property real verticalPadding: padding
    property alias gap: column.spacing
    property bool tappable: false
    default property alias content: column.data

    signal activated()

    implicitWidth: column.implicitWidth + 2 * padding
    implicitHeight: column.implicitHeight + 2 * verticalPadding

    Box {
        anchors.fill: parent
        fill: card.kind === Gen2LauncherCard.Well ? Theme.surfaceAlt
            : card.kind === Gen2LauncherCard.Selected ? Theme.accentWash(0.1)
            : card.kind === Gen2LauncherCard.Chip ? Theme.surface
            : Theme.panel
        border: card.kind === Gen2LauncherCard.Plain ? Theme.line
              : card.kind === Gen2LauncherCard.Selected ? Theme.accent : "transparent"
        borderWidth: card.kind === Gen2LauncherCard.Selected ? 2 : 1
        radius: card.kind === Gen2LauncherCard.Floating ? Theme.RADIUS_LG : Theme.RADIUS_MD
        shadow: card.kind === Gen2LauncherCard.Chip ? 20
              : card.kind === Gen2LauncherCard.Floating ? 26 : 0
    }

    Pressable {
        anchors.fill: parent
        visible: card.tappable
        focusable: false
        quiet: true
        sound: ""
        slop: 12
        onClicked: card.activated()
    }

    ColumnLayout {
        id: column

        x: card.padding
        y: card.verticalPadding
        width: card.width - 2 * card.padding
        height: card.height - 2 * card.verticalPadding
        spacing: Theme.GAP_MD
    }
}
