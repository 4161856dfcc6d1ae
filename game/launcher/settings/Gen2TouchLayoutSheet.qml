import QtQuick
import QtQuick.Layouts
import QtQuick.Window
import tavrel.launcher

// The on-screen buttons where a game shows them, to be dragged about.
ModalLayer {
    id: sheet

    required property QtObject editor // a TouchLayoutModel
    readonly property bool upright: height > width

    function open() {
        place()
        enter()
    }

    function close() {
        if (enabled) {
            enabled = false
            visible = false
            leave()
            editor.end()
            sheet.destroy()
        }
    }

    function place() {
        editor.place(width, height,
                     Qt.rect(Display.left, Display.top, width - Display.left - Display.right,
                             height - Display.top - Display.bottom),
                     Display.factor * Screen.devicePixelRatio)
        toolbar.makeWay()
    }

    anchors.fill: parent
    onWidthChanged: place()
    onHeightChanged: place()
    onDismissed: close()

    ActionKey {
        action: "cancel"
        onPressed: sheet.close()
    }

    Rectangle {
        anchors.fill: parent
        color: "#24262b" // a game would lie here
    }

    MouseArea { // nothing reaches what lies below
        anchors.fill: parent
        hoverEnabled: true
        onWheel: {}
    }

    Gen2LauncherCard {
        id: toolbar

        // The buttons may lie anywhere, also where it was.
        function makeWay() {
            const top = Display.top + (low ? 8 : 12)
            y = sheet.editor.clearPlace(Qt.size(width, height),
                                        Qt.rect(0, top, sheet.width,
                                                sheet.height - top - Display.bottom - 8))
        }

        // On a phone held sideways the buttons need the room below.
        readonly property bool low: !sheet.upright && sheet.height < 600

        // Size and opacity stand in one line, and left and right set them: there up and down go
        // along it.
        function go(press, before, after) {
            const next = sheet.upright || press.y === 0 ? null : press.y < 0 ? before : after
            if (next) {
                next.takeFocus()
                press.used = true
            }
        }

        kind: Gen2LauncherCard.Floating
        gap: Theme.GAP_SM
        verticalPadding: low ? 8 : 16
        x: (sheet.width - width) / 2
        onHeightChanged: makeWay()
        width: {
            const room = Math.min(720, sheet.width - Display.left - Display.right - 24)
            const beside = 0.76 * sheet.width - 96 // held sideways, mods' buttons begin at its left
            return sheet.upright ? room : Math.min(room, Math.max(500, beside))
        }

        RowLayout {
            visible: !toolbar.low

            Title {
                Layout.fillWidth: true
                text: "Arrange the buttons"
            }

            Item {
                id: corner
                implicitWidth: done.implicitWidth
                implicitHeight: done.implicitHeight
            }
        }

        Muted {
            Layout.fillWidth: true
            visible: sheet.upright
            text: "Drag each group. This is the " + (sheet.editor.sideways ? "sideways" : "upright")
                  + " arrangement; turn the device to set the other."
        }

        GridLayout {
            columns: sheet.upright ? 1 : 3
            columnSpacing: Theme.GAP_MD
            rowSpacing: Theme.GAP_SM

            LevelRow {
                id: size

                glyph: "touch"
                label: "Size"
                from: 60
                to: 180
                level: sheet.editor.size
                onMoved: level => {
                    sheet.editor.size = level
                    toolbar.makeWay()
                }
                onDirected: press => toolbar.go(press, toolbar.low ? null : done, transparency)
            }

            LevelRow {
                id: transparency

                glyph: "touch"
                label: "Opacity"
                from: 20
                to: 100
                level: sheet.editor.opacity
                onMoved: level => sheet.editor.opacity = level
                onDirected: press => toolbar.go(press, size, toolbar.low ? done : null)
            }

            Item {
                id: end
                visible: toolbar.low
                implicitWidth: done.implicitWidth
                implicitHeight: done.implicitHeight
            }
        }
    }

    Gen2LauncherButton {
        id: done

        parent: toolbar.low ? end : corner
        text: "Done"
        glyph: "check"
        variant: Theme.PRIMARY
        onClicked: sheet.close()
        onDirected: press => toolbar.go(press, toolbar.low ? transparency : null,
                                        toolbar.low ? null : size)
    }

    // Over the toolbar: a button is caught and seen wherever it lies.
    MouseArea {
        anchors.fill: parent
        onPressed: event => event.accepted = sheet.editor.press(event.x, event.y)
        onDoubleClicked: event => event.accepted = pressed // a finger that comes back at once stays
        onPositionChanged: event => sheet.editor.drag(event.x, event.y)
        onReleased: event => {
            sheet.editor.drop(event.x, event.y)
            toolbar.makeWay()
        }
        onCanceled: sheet.editor.drop(0, 0)
    }

    TouchButtons {
        shapes: sheet.editor.shapes
    }
}
