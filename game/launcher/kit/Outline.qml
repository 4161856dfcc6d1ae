import QtQuick
import tavrel.launcher

// A box with a line around it that fills the item it lies in. It is drawn in the display's own
// pixels, so that its line is equally thick on all sides.
Rectangle {
    property real corner: 0    // its radius, and
    property real thickness: 0 // that of the line, in points

    width: Math.round(parent.width * Display.pixels)
    height: Math.round(parent.height * Display.pixels)
    scale: 1 / Display.pixels
    transformOrigin: Item.TopLeft
    radius: Math.min(Math.floor(corner * Display.pixels), height / 2)
    border.width: Math.round(thickness * Display.pixels)
}
