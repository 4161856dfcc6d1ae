import QtQuick
import tavrel.launcher

// The launcher's pages.
Gen2LauncherShell {
    id: root

    required property var launcher

    model: launcher.shell

    ShelfPage { launcher: root.launcher }
    ModsPage {}

    DropArea {
        parent: root.space
        anchors.fill: parent
        onDropped: drop => {
            if (drop.hasUrls) {
                root.launcher.dropUrls(drop.urls)
                drop.accept(Qt.CopyAction)
            }
        }
    }
}
