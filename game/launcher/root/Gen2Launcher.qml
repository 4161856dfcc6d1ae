import QtQuick
import tavrel.launcher

// The launcher's pages.
Gen2LauncherShell {
    id: root

    required property var launcher
    required property QtObject settings
    required property QtObject about

    model: launcher.shell

    ShelfPage { launcher: root.launcher }
    LaterPage {
        name: "mods"
        label: "Mods"
        glyph: "mods"
        file: "ModsPage.qml"
    }
    LaterPage {
        name: "settings"
        label: "Settings"
        glyph: "settings"
        file: "../settings/Gen2SettingsPage.qml"
        given: ({ settings: root.settings })
    }
    LaterPage {
        name: "about"
        label: "About"
        glyph: "about"
        file: "../about/Gen2AboutPage.qml"
        given: ({ about: root.about })
    }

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
