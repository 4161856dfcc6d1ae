import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Shows a Gen2BrowseSheet of the program: the way to a file for fingers, keys and pads.
Gen2LauncherSheet {
    id: sheet

    required property var model

    title: model.title
    gap: Theme.GAP_SM
    maxWidth: 560
    onClosed: model.closed()

    Connections {
        target: sheet.model
        function onFinished() { sheet.close() }
        function onMoved() {
            Input.expectStrayPress() // of a double tap on the folder
            sheet.showStart()
            rows.land()
        }
        function onReplaceAsked(name) { Sheets.open(replace, sheet, { file: name }) }
    }

    Muted {
        Layout.fillWidth: true
        text: sheet.model.folder
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.WrapAnywhere
    }

    Repeater {
        id: rows

        // The rows are new: the focus goes to the first of them.
        function land() {
            Qt.callLater(() => { if (count > 0) itemAt(0).takeFocus() })
        }

        model: sheet.model.rows

        Gen2LauncherButton {
            required property int index
            required property var modelData

            Layout.fillWidth: true
            variant: Theme.QUIET
            glyph: modelData.folder ? "folder" : "save"
            text: modelData.name
            leftAligned: true
            elide: Text.ElideMiddle // many differ in their last word alone
            onClicked: sheet.model.press(index)
            onDirected: press => { // "Up" lies below all rows, however many there are
                if (press.y < 0 && index === 0 && !press.repeated && up.enabled) {
                    up.takeFocus()
                    press.used = true
                }
            }
        }
    }

    Muted {
        Layout.fillWidth: true
        visible: text !== ""
        text: sheet.model.note
        horizontalAlignment: Text.AlignHCenter
    }

    actions: [
        Gen2LauncherButton {
            id: up

            Layout.fillWidth: true
            text: "Up"
            glyph: "back"
            enabled: sheet.model.hasParent
            onClicked: sheet.model.goUp()
        },
        Gen2LauncherButton {
            Layout.fillWidth: true
            visible: sheet.model.saving
            text: "Save here"
            glyph: "save"
            variant: Theme.PRIMARY
            onClicked: sheet.model.saveHere()
        }
    ]

    Component {
        id: replace

        Gen2LauncherSheet {
            id: question

            property string file

            title: "Replace this file?"
            landing: closer

            Body {
                Layout.fillWidth: true
                text: "\"" + question.file + "\" exists already. Replace it?"
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
            }

            actions: Gen2LauncherButton {
                Layout.fillWidth: true
                text: "Replace"
                variant: Theme.DANGER
                onClicked: {
                    question.close()
                    sheet.model.replace()
                }
            }
        }
    }
}
