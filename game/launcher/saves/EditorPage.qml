import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A page of the save editor: whether the save is sound, and a column that scrolls.
Gen2LauncherPage {
    id: page

    required property var editor // an EditorModel
    default property alias body: pane.items

    function save() {
        if (Input.pageFocus instanceof NumberField) {
            Input.pageFocus.accepted() // what stands there counts
        }
        editor.save()
    }

    hints: [
        { action: "menu", label: "Save", run: () => page.save() },
        { action: "cancel", label: "Close", run: () => page.editor.goBack() }
    ]

    // First, so that the focus lands in it and not on what drops every change.
    Gen2LauncherScroll {
        id: pane

        anchors.fill: parent
        anchors.topMargin: head.y + head.height + Theme.GAP_XS
        covered: Display.bottomBand(host.width, host.height) + Display.bottom
        contentHeight: bodyHeight + covered // the last control scrolls clear of the hints
    }

    RowLayout {
        id: head

        y: 8
        width: Math.min(parent.width - 16, 1080)
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: Theme.GAP_MD

        Tag {
            Layout.fillWidth: true
            text: page.editor.verdict
            color: page.editor.sound ? Theme.success : Theme.error
        }
        Gen2LauncherButton {
            text: "Reload"
            variant: Theme.QUIET
            onClicked: page.editor.reload()
        }
        Gen2LauncherButton {
            text: "Save"
            glyph: "save"
            variant: Theme.PRIMARY
            onClicked: page.save()
        }
    }
}
