import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// A column that scrolls when it is taller than its place: by keys and pads, wheel, finger and its
// bar. All around is room for the focus rings.
ScrollPane {
    id: pane

    property alias gap: column.spacing
    property real inset: 8
    property real widest: 1080 // wider lines are hard to read; the column stays in the middle
    property bool onBackdrop: true // not on a card
    property bool stopsShort: false // above something else, and not at the foot of the page
    default property alias items: column.data
    readonly property Item host: Sheets.hostOf(pane)
    readonly property real bodyHeight: column.implicitHeight + 2 * inset

    // An item of the column has opened, perhaps out of sight. Unless the `headHeight` at its top is
    // seen, it is shown from there, and the focus goes to its `begin`.
    function present(item) {
        presentation.item = item
        presentation.restart()
    }

    Timer { // the column is laid out with the next picture
        id: presentation

        property Item item

        interval: 30
        onTriggered: {
            const top = item.mapToItem(column, 0, 0).y, seen = pane.height - pane.covered
            if (!item.visible || (top >= offset && top + item.headHeight <= offset + seen)) {
                return
            }
            item.begin.takeFocus()
            if (Input.pointer) {
                offset = top
                Input.expectStrayPress()
            } else {
                Input.revealFocus() // it may have been there before the column was laid out
            }
        }
    }

    contentHeight: bodyHeight
    content: holder
    implicitWidth: column.implicitWidth + 2 * inset
    implicitHeight: bodyHeight

    Item {
        id: holder

        property real shown: pane.offset

        y: -shown
        width: pane.width
        height: pane.contentHeight

        Behavior on shown {
            enabled: pane.pace > 0
            NumberAnimation { duration: pane.pace; easing.type: Easing.OutCubic }
        }

        ColumnLayout {
            id: column

            x: (pane.width - width) / 2
            y: pane.inset
            width: Math.min(pane.width - 2 * pane.inset, pane.widest)
            spacing: Theme.GAP_MD
        }
    }

    // At an edge beyond which the column goes on, it goes softly.
    component Fade: Image {
        property bool below: false
        property real hidden: 0 // of the column

        readonly property point at: {
            holder.shown // nobody tells when the pane is moved, but then it is scrolled again
            return pane.mapToItem(pane.host, 0, y)
        }
        readonly property int start: Math.round(100 * at.y / pane.host.height)
        readonly property int end: Math.round(100 * (at.y + height) / pane.host.height)

        x: -at.x
        width: pane.host.width
        height: 16
        visible: opacity > 0
        opacity: Math.min(1, hidden / height)
        source: "image://backdrop/" + Theme.mode + "/"
                + (below ? start + "/" + end : end + "/" + start)
    }
    Fade {
        hidden: pane.onBackdrop ? holder.shown : 0
    }
    Loader {
        active: pane.stopsShort
        sourceComponent: Fade {
            below: true
            y: pane.height - height
            hidden: pane.range - holder.shown
        }
    }

    FocusRing {
        anchors.margins: 1
        around: Theme.RADIUS_SM
        thickness: 2
    }

    // The bar shows while it is of use: when the page moves, or the pointer comes near.
    MouseArea {
        id: bar

        readonly property real room: height - 8 - thumb.height

        anchors.right: parent.right
        width: 10
        height: pane.height - pane.covered
        visible: pane.range > 0
        hoverEnabled: true
        onPressed: event => drag(event.y - (event.y >= thumb.y && event.y < thumb.y + thumb.height
                                            ? grip = event.y - thumb.y : grip = thumb.height / 2))
        onPositionChanged: event => { if (pressed) drag(event.y - grip) }

        property real grip: 0

        function drag(top) {
            pane.offset = (top - 4) / Math.max(1, room) * pane.range
        }

        Rectangle {
            id: thumb

            x: bar.width - width // clear of the focus rings
            y: 4 + bar.room * Math.min(1, Math.max(0, holder.shown / Math.max(1, pane.range)))
            width: bar.containsMouse || bar.pressed ? 6 : 3
            height: Math.max(32, (bar.height - 8) * pane.height / Math.max(1, pane.contentHeight))
            radius: width / 2
            color: bar.pressed ? Theme.accent : Theme.alpha(Theme.faint, bar.containsMouse ? 0.8 : 0.5)
        }
    }
}
