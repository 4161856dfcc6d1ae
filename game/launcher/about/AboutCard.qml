import QtQuick
import QtQuick.Layouts
import tavrel.launcher

Gen2LauncherCard {
    property alias caption: caption.text

    Layout.fillWidth: true

    Caption {
        id: caption
        Layout.fillWidth: true
    }
}
