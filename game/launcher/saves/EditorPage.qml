import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A page of the save editor: whose save it is, whether it is sound, and a column that scrolls.
Gen2LauncherPage {
    id: page

    required property var editor // an EditorModel
    default property alias body: column.data
    readonly property alias pane: pane

    function confirm() { // a number counts as it stands
        if (Input.focusedItem() instanceof NumberField) {
            Input.focusedItem().accepted()
        }
    }

    function save() {
        confirm()
        editor.save()
    }

    hints: [
        { action: "menu", label: "Save", run: () => page.save() },
        { action: "cancel", label: "Close", run: () => { page.confirm(); page.editor.goBack() } }
    ]

    // First, so that the focus lands in it and not on what drops every change.
    Gen2LauncherScroll {
        id: pane

        anchors.fill: parent
        anchors.topMargin: head.y + head.height + Theme.GAP_XS

        ColumnLayout {
            id: column

            Layout.fillWidth: true
            spacing: Theme.GAP_MD
        }
        BottomSpace {}
    }

    GridLayout {
        id: head

        // The search would go on to what removes something below.
        function go(press, beside) {
            const next = press.y > 0 ? Input.landing() : beside
            if (next) {
                next.takeFocus()
            }
            press.used = press.y >= 0
        }

        y: 8
        width: Math.min(parent.width - 16, 1080)
        anchors.horizontalCenter: parent.horizontalCenter
        columns: page.width < 600 ? 1 : 2
        columnSpacing: Theme.GAP_LG
        rowSpacing: Theme.GAP_XS

        RowLayout {
            spacing: Theme.GAP_MD

            Title { text: "Save editor" }
            Tag {
                Layout.fillWidth: true
                text: page.editor.slot
            }
        }
        RowLayout {
            spacing: Theme.GAP_MD

            Tag {
                Layout.fillWidth: true
                text: page.editor.verdict
                wrapMode: Text.Wrap
                maximumLineCount: 2
                color: page.editor.sound ? Theme.success : Theme.error
            }
            Gen2LauncherButton {
                id: reload

                text: "Reload"
                variant: Theme.QUIET
                onClicked: page.editor.reload()
                onDirected: press => head.go(press, press.x > 0 ? save : null)
            }
            Gen2LauncherButton {
                id: save

                reach: head // up leads here from all that lies below
                text: "Save"
                glyph: "save"
                variant: Theme.PRIMARY
                onClicked: page.save()
                onDirected: press => head.go(press, press.x < 0 ? reload : null)
            }
        }
    }
}
