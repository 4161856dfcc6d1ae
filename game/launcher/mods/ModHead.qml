import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The head of a page beside the list: the way back, a title and what it is about.
RowLayout {
    id: head

    property string title
    property string text
    default property alias between: holder.data

    signal closed()

    Layout.fillWidth: true
    Layout.maximumWidth: Theme.PAGE_WIDTH
    Layout.alignment: Qt.AlignHCenter
    Layout.leftMargin: 8
    Layout.rightMargin: 8
    spacing: Theme.GAP_MD

    Gen2LauncherButton {
        glyph: "back"
        variant: Theme.QUIET
        tip: "Back to the mod list"
        onClicked: head.closed()
        onDirected: press => press.used = press.x !== 0 // nothing lies beside it, but removals below
    }
    RowLayout {
        id: holder
        visible: children.length > 0
    }
    ColumnLayout {
        Layout.fillWidth: true
        spacing: 2

        Title {
            Layout.fillWidth: true
            text: head.title
            wrapMode: Text.Wrap
        }
        Muted {
            Layout.fillWidth: true
            text: head.text
        }
    }
}
