import QtQuick
import tavrel.launcher

// The launcher's pages.
Gen2LauncherShell {
    id: root

    required property var launcher
    required property QtObject settings
    required property QtObject about
    required property QtObject mods

    model: launcher.shell

    ShelfPage { launcher: root.launcher }
    LaterPage {
        name: "mods"
        label: "Mods"
        glyph: "mods"
        file: Qt.resolvedUrl("../mods/Gen2ModsPage.qml")
        given: ({ mods: root.mods })
    }
    LaterPage {
        name: "settings"
        label: "Settings"
        glyph: "settings"
        file: Qt.resolvedUrl("../settings/Gen2SettingsPage.qml")
        given: ({ settings: root.settings })
    }
    LaterPage {
        name: "about"
        label: "About"
        glyph: "about"
        file: Qt.resolvedUrl("../about/Gen2AboutPage.qml")
        given: ({ about: root.about })
    }

    DropArea {
        id: dropping

        parent: root.space
        anchors.fill: parent
        z: 1500 // over sheets too
        onEntered: drag => drag.accepted = drag.hasUrls
        onDropped: drop => {
            if (drop.hasUrls) {
                root.launcher.dropUrls(drop.urls)
                drop.accept(Qt.CopyAction)
            }
        }

        Loader { // with a module of its own, that the shelf needs not
            anchors.fill: parent
            anchors.margins: 10
            source: dropping.containsDrag ? Qt.resolvedUrl("DropCard.qml") : ""
        }
    }
}
