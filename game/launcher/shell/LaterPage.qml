import QtQuick

// A page that is loaded when it is first opened, so that the launcher's first picture waits for
// none that nobody sees.
Gen2LauncherPage {
    id: later

    required property url file // a Gen2LauncherPage
    property var given: ({})   // its properties

    hints: loader.item?.hints ?? []
    landing: loader.item?.landing ?? null
    onVisibleChanged: {
        if (visible && !loader.item) {
            loader.setSource(file, given)
        }
    }

    Loader {
        id: loader

        anchors.fill: parent
        onLoaded: item.compact = Qt.binding(() => later.compact)
    }
}
