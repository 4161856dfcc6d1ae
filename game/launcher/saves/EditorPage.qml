import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A page of the save editor: whether the save is sound, and a column that scrolls.
Gen2LauncherPage {
    id: page

    required property var editor // an EditorModel
    default property alias body: pane.items

    hints: [
        { action: "menu", label: "Save", run: () => page.editor.save() },
        { action: "cancel", label: "Close", run: () => page.editor.goBack() }
    ]

    ColumnLayout {
        anchors.fill: parent
        anchors.topMargin: 8
        spacing: Theme.GAP_XS

        RowLayout {
            Layout.fillWidth: true
            Layout.maximumWidth: 1080
            Layout.alignment: Qt.AlignHCenter
            Layout.leftMargin: 8
            Layout.rightMargin: 8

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
                onClicked: page.editor.save()
            }
        }

        Gen2LauncherScroll {
            id: pane

            Layout.fillWidth: true
            Layout.fillHeight: true
        }
    }
}
