import QtQuick
import tavrel.launcher

// Opens an address outside the program. Without one it is not there.
Gen2LauncherButton {
    required property QtObject about
    property string address

    visible: address !== ""
    tip: address
    onClicked: about.open(address)
}
