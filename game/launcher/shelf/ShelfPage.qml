import QtQuick
import tavrel.launcher

// The launcher's home: a ring of cartridges, one of them in the middle.
Gen2LauncherPage {
    id: page

    required property var launcher
    readonly property var shelf: launcher.shelf
    readonly property bool framed: Window.visibility !== Window.FullScreen // with a cross to close it

    name: "shelf"
    label: "Play"
    glyph: "shelf"
    landing: stage
    fades: false
    hints: shelf.hints.map(hint => ({
        action: hint.action,
        label: hint.label,
        of: hint.action === "accept" ? stage : null,
        run: () => page.shelf.use(hint.action)
    })).concat(framed || shelf.hints.length === 0 ? [] : [
        { action: "cancel", label: "Quit", run: () => page.launcher.go_back() }
    ])

    ActionKey {
        action: "cancel"
        onPressed: page.launcher.go_back()
    }

    CartridgeStage {
        id: stage

        y: page.compact ? 14 : 44
        width: parent.width
        height: Math.max(130, parent.height - y - page.launcher.shell.bottomBand - Display.bottom)
        sound: ""
        quiet: true
        shelf: page.shelf
        onClicked: page.shelf.use("accept")

        Repeater {
            model: page.shelf.cartridges

            Loader { // most cartridges wait beyond the edges until the shelf is turned
                id: place

                required property var modelData
                readonly property bool seen: modelData.opacity > 0

                z: modelData.layer
                active: false
                onSeenChanged: if (seen) active = true
                sourceComponent: ShelfPlace {
                    cartridge: place.modelData
                    pictures: page.launcher.pictures
                    middleWidth: page.shelf.middleWidth
                    corner: Qt.point(page.parent.x, page.parent.y + stage.y)
                    named: !page.launcher.shell.toast.shown // which stands where the name would
                    lit: stage.focused
                }
            }
        }
    }
}
