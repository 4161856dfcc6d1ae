import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A question, a list or a form over the page. What stands in it is its body, which scrolls when the
// screen is too low; `actions` stand below it, one under another.
//
// Sheets.open() shows one. It closes by its Close hint, the cancel key, a press beside it, or
// close(), and is gone then.
ModalLayer {
    id: sheet

    property string title
    property alias gap: body.gap
    property real maxWidth: 420
    property string dismissLabel: "Close"
    property bool catchesKeys: false // what would close it does something else now
    property Item landing            // takes the focus first; without one the first control
    readonly property alias closer: closer
    default property alias content: body.items
    property alias actions: actionColumn.data

    signal closed()

    function open() {
        enter()
        appear.start()
    }

    function close() {
        if (enabled) {
            enabled = false // what lies below takes over at once
            leave()
            closed()
            vanish.start()
        }
    }

    // The body holds something else now.
    function showStart() {
        body.offset = 0
    }

    // What has come at the end of the body is seen.
    function showEnd() {
        Qt.callLater(() => { body.offset = body.range })
    }

    anchors.fill: parent
    opacity: 0
    onDismissed: close()

    ParallelAnimation {
        id: appear
        NumberAnimation { target: sheet; property: "opacity"; to: 1; duration: 140 }
        NumberAnimation {
            target: card; property: "scale"; from: 0.96; to: 1; duration: 220
            easing.type: Easing.OutBack
        }
    }
    SequentialAnimation {
        id: vanish
        NumberAnimation { target: sheet; property: "opacity"; to: 0; duration: 90 }
        ScriptAction { script: sheet.destroy() }
    }

    MouseArea {
        anchors.fill: parent
        acceptedButtons: Qt.AllButtons
        hoverEnabled: true
        onPressed: sheet.dismissed()
        onWheel: sheet.dismissed()

        Rectangle {
            anchors.fill: parent
            color: Qt.rgba(0, 0, 0, Theme.dark ? 0.55 : 0.34)
        }
    }

    ActionKey {
        action: "cancel"
        onPressed: sheet.dismissed()
    }

    Item {
        id: card

        readonly property bool low: sheet.height < 480 // a phone held sideways
        readonly property real margin: low ? 12 : 24
        readonly property real padding: low ? 18 : 26
        readonly property real chrome: 2 * padding + heading.height + foot.height + 2 * column.spacing

        anchors.centerIn: parent
        width: Math.max(0, Math.min(sheet.maxWidth, sheet.width - 48 - Display.left - Display.right))
        height: chrome + body.height

        MouseArea { // nothing reaches what lies below
            anchors.fill: parent
            acceptedButtons: Qt.AllButtons
            hoverEnabled: true
            onWheel: {}
        }

        Box {
            anchors.fill: parent
            radius: Theme.RADIUS_LG
            shadow: 34
        }

        Column {
            id: column

            x: card.padding
            y: card.padding
            width: card.width - 2 * card.padding
            spacing: 6

            Title {
                id: heading
                width: parent.width
                text: sheet.title
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
                bottomPadding: 4
            }

            Gen2LauncherScroll {
                id: body
                onBackdrop: false
                width: parent.width
                height: Math.max(0, Math.min(bodyHeight, sheet.height - 2 * card.margin - Display.top
                                                         - Display.bottom - card.chrome))

                // Where the body goes on.
                Rectangle {
                    parent: body
                    width: parent.width
                    height: Display.line
                    color: Theme.line
                    visible: body.offset > 0
                }
                Rectangle {
                    parent: body
                    y: parent.height - height
                    width: parent.width
                    height: Display.line
                    color: Theme.line
                    visible: body.offset < body.range
                }
            }

            Column {
                id: foot

                x: 8
                width: parent.width - 16
                spacing: Theme.GAP_SM

                ColumnLayout {
                    id: actionColumn
                    width: parent.width
                    spacing: Theme.GAP_MD
                    visible: implicitHeight > 0
                    Component.onCompleted: {
                        for (let i = 0; i < children.length; ++i) {
                            children[i].Layout.fillWidth = true
                        }
                    }
                }

                Gen2LauncherHint {
                    id: closer

                    width: parent.width
                    action: sheet.catchesKeys ? "" : "cancel"
                    label: sheet.dismissLabel
                    focusable: true
                    onClicked: sheet.dismissed()
                }
            }
        }
    }
}
