import QtQuick
import tavrel.launcher

// The device's battery, where it has one.
Loader {
    id: battery

    property bool worded: true
    readonly property color ink: Battery.charging ? Theme.success
                               : Battery.level <= 20 ? Theme.warning : Theme.surface

    active: Battery.known
    visible: active

    Timer {
        interval: 60000
        running: true
        repeat: true
        triggeredOnStart: true
        onTriggered: Battery.poll()
    }

    sourceComponent: Row {
        spacing: Theme.GAP_SM

        Title {
            anchors.verticalCenter: parent.verticalCenter
            visible: battery.worded
            size: Theme.FONT_BODY
            text: Battery.level + "%"
        }

        Item {
            anchors.verticalCenter: parent.verticalCenter
            width: 29.5
            height: 13

            Rectangle {
                width: 26
                height: 13
                radius: 4
                color: "transparent"
                border.color: Theme.alpha(battery.ink, 0.55)
                border.width: 2
            }
            Rectangle {
                x: 27
                y: 4
                width: 2.5
                height: 5
                radius: 1.25
                color: Theme.alpha(battery.ink, 0.55)
            }
            Rectangle {
                x: 3.5
                y: 3.5
                width: 19 * Battery.level / 100
                height: 6
                radius: Math.min(2, width / 2)
                color: battery.ink
            }
        }
    }
}
