import QtQuick
import QtQuick.Layouts
import tavrel.launcher

Gen2LauncherCard {
    property alias caption: caption.text

    Layout.fillWidth: true
    Layout.maximumWidth: 760
    Layout.alignment: Qt.AlignHCenter

    Caption {
        id: caption
        Layout.fillWidth: true
    }
}
