import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Shows a ToastModel on a small card that rises into its place.
Item {
    id: toast

    required property var model
    property real room: 420 // the widest it may be
    property real headroom: 400 // and the highest
    readonly property var looks: ({
        success: { glyph: "check", ink: Theme.onChip(Theme.success) },
        error: { glyph: "warning", ink: Theme.onChip(Theme.error) },
        busy: { glyph: "refresh", ink: Theme.onChip(Theme.accent) }
    })
    readonly property var look: looks[model.kind] || { glyph: "about", ink: Theme.onSurface }

    width: Math.min(room, Math.max(360, Math.min(560, row.implicitWidth + 32)))
    height: column.implicitHeight + 28
    opacity: 0
    visible: opacity > 0

    Connections {
        target: toast.model
        function onShownChanged() {
            if (toast.model.shown) {
                fall.stop()
                rise.restart()
            } else {
                rise.stop()
                fall.restart()
            }
        }
    }
    Component.onCompleted: {
        Input.setEdgeDown(dismissal)
        if (model.shown) {
            rise.start()
        }
    }

    ActionKey {
        action: "cancel"
        enabled: toast.model.shown && toast.model.kind === "error"
        onPressed: dismissal.click()
    }

    ParallelAnimation {
        id: rise
        NumberAnimation {
            target: toast; property: "opacity"; from: 0; to: 1; duration: 220
            easing.type: Easing.OutCubic
        }
        NumberAnimation {
            target: card; property: "y"; from: 14; to: 0; duration: 260; easing.type: Easing.OutCubic
        }
    }
    ParallelAnimation {
        id: fall
        NumberAnimation { target: toast; property: "opacity"; to: 0; duration: 200 }
        NumberAnimation { target: card; property: "y"; to: 12; duration: 200 }
    }

    Item {
        id: card

        width: parent.width
        height: parent.height

        Box {
            anchors.fill: parent
            fill: Theme.surface
            shadow: 20
        }

        ColumnLayout {
            id: column

            x: 16
            y: 14
            width: parent.width - 32
            spacing: 10

            RowLayout {
                id: row

                Layout.fillWidth: true
                spacing: Theme.GAP_MD

                VellLauncherIcon {
                    id: icon

                    glyph: toast.look.glyph
                    side: 22
                    color: toast.look.ink

                    RotationAnimator on rotation {
                        from: 0
                        to: 360
                        duration: 1963 // 3.2 radians in a second
                        loops: Animation.Infinite
                        running: toast.model.kind === "busy" && toast.visible
                        onRunningChanged: if (!running) icon.rotation = 0
                    }
                }

                ColumnLayout {
                    Layout.fillWidth: true
                    spacing: 2

                    Body {
                        id: heading

                        Layout.fillWidth: true
                        text: toast.model.heading
                        color: toast.look.ink
                        font.weight: Font.Medium
                        wrapMode: Text.Wrap
                        maximumLineCount: 2
                    }
                    PlainText {
                        Layout.fillWidth: true
                        visible: text !== ""
                        text: toast.model.detail
                        color: Theme.alpha(Theme.onSurface, 0.75)
                        font.pixelSize: Theme.FONT_SMALL
                        wrapMode: Text.Wrap
                        maximumLineCount: { // some tell what to do, and where
                            const rows = (toast.headroom - heading.height - 30) / metrics.height
                            return Math.max(2, Math.min(14, Math.floor(rows)))
                        }
                        elide: Text.ElideRight

                        FontMetrics {
                            id: metrics

                            font.pixelSize: Theme.FONT_SMALL
                        }
                    }
                }

                Gen2LauncherButton {
                    id: dismissal

                    visible: toast.model.kind === "error"
                    enabled: toast.model.shown
                    variant: Theme.ON_CHIP
                    glyph: "close"
                    side: Theme.TOUCH_TARGET
                    tip: "Dismiss"
                    onClicked: toast.model.hide_message()
                    Layout.margins: -6
                }
            }

            ProgressBar {
                Layout.fillWidth: true
                visible: toast.model.progressShown
                color: Theme.alpha(Theme.onSurface, 0.2)
                fill: Theme.onSurface
                value: toast.model.progress
            }
        }
    }
}
