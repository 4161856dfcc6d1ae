import QtQuick
import tavrel.launcher

// What lies over a running game: the on-screen buttons. Fingers reach them by another way.
Item {
    required property QtObject game // a GamePage

    TouchButtons {
        shapes: game.shapes
    }
}
