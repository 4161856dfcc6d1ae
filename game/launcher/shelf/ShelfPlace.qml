import QtQuick
import tavrel.launcher

// A cartridge on the shelf, or the outline of one that is not there yet.
Item {
    id: place

    required property var cartridge
    required property var pictures
    required property real middleWidth // of the cartridge in the middle, when it rests there
    required property point corner     // of the stage, in the window
    property bool named: true          // once the pointer has rested on it
    property bool lit: false           // keys would press the cartridge in the middle
    readonly property bool middle: cartridge.inTheMiddle
    readonly property real pixel: Display.factor * Screen.devicePixelRatio // in a point
    readonly property real shellHeight: cartridge.wideShell ? width * 607 / 1058 : height

    // Sharp where it rests, on whole pixels of the window; smooth on its way.
    function placed(value, start) {
        return Number.isInteger(cartridge.slot) ? Math.round((start + value) * pixel) / pixel - start
                                                : value
    }

    x: placed(cartridge.x, corner.x)
    y: placed(cartridge.y, corner.y)
    width: placed(cartridge.width, 0)
    height: placed(cartridge.height, 0)
    opacity: cartridge.opacity
    visible: opacity > 0
    transform: Scale {
        origin.x: place.width / 2
        origin.y: place.height / 2
        xScale: place.cartridge.wide
        yScale: place.cartridge.high
    }

    Loader { // only one cartridge at a time has a ring
        readonly property real grown: place.width * 0.05

        anchors.centerIn: parent
        width: parent.width + 2 * grown
        height: place.shellHeight + 2 * grown
        active: place.middle && place.lit
        sourceComponent: Rectangle {
            radius: place.width * 0.09
            color: "transparent"
            border.color: Theme.accent
            border.width: 6

            Rectangle { // the accent hardly shows between dark shells and a dark page
                anchors.fill: parent
                anchors.margins: -2
                radius: parent.radius + 2
                color: "transparent"
                border.color: Theme.text
                border.width: 2
                visible: Theme.dark
            }
        }
    }

    CartridgeFace {
        anchors.fill: parent
        opacity: place.cartridge.imported ? place.cartridge.pictureOpacity : 1
        pictures: place.pictures
        gameId: place.cartridge.gameId
        art: place.cartridge.art
        empty: !place.cartridge.imported
        slot: place.cartridge.slot
        point: place.pixel
        pixels: Math.round(place.middleWidth * place.pixel)
        outline: place.cartridge.hovered ? Theme.accent : Theme.alpha(Theme.faint, 0.7)
        fill: place.cartridge.hovered ? Theme.accentWash(0.1)
                                      : Theme.alpha(Theme.panel, Theme.dark ? 0.3 : 0.55)
    }

    Tip {
        text: place.cartridge.title
        wanted: place.named && place.cartridge.hovered && Number.isInteger(place.cartridge.slot)
    }

    Loader { // what an empty place says, over its label
        anchors.horizontalCenter: parent.horizontalCenter
        y: (place.height - place.shellHeight) / 2
           + place.shellHeight * (place.cartridge.wideShell ? 0.55 : 0.58) - height / 2
        width: place.width * 0.7
        active: !place.cartridge.imported
        opacity: 1 - 0.375 * Math.min(1, Math.abs(place.cartridge.slot))
        sourceComponent: Column {
            spacing: 6

            VellLauncherIcon {
                anchors.horizontalCenter: parent.horizontalCenter
                glyph: place.cartridge.wantsFile ? "refresh" : "download"
                side: place.middle ? 44 : 26
                color: place.cartridge.wantsFile ? Theme.accentInk : Theme.faint
            }
            Loader {
                width: parent.width
                active: place.middle
                visible: active
                sourceComponent: Column {
                    spacing: 6

                    Title {
                        width: parent.width
                        text: place.cartridge.title
                        horizontalAlignment: Text.AlignHCenter
                    }
                    Body {
                        width: parent.width
                        visible: text !== ""
                        text: place.cartridge.note
                        color: Theme.accentInk
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
        }
    }
}
