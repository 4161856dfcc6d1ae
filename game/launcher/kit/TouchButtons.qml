import QtQuick

// On-screen buttons as they are painted: those of a running game, and those that are dragged about.
Repeater {
    id: buttons

    required property var shapes // as touch_shapes() makes them

    model: shapes.length

    Rectangle {
        required property int index
        readonly property var shape: buttons.shapes[index] || ({})

        objectName: shape.label ? "touch " + shape.label : ""
        x: shape.x
        y: shape.y
        width: shape.width
        height: shape.height
        radius: shape.corner
        color: shape.fill
        border.color: shape.border
        border.width: shape.borderWidth

        PlainText {
            anchors.centerIn: parent
            width: Math.max(1, parent.width - 14)
            height: parent.height
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
            wrapMode: Text.WordWrap // a mod may call its button anything
            text: parent.shape.label
            color: parent.shape.labelColor
            // Words are as large as the longest of them, "SELECT", can be.
            font.pixelSize: Math.max(1, Math.min(parent.shape.labelSize,
                                                 text.length > 1 ? width / 3.9 : 1000))
            fontSizeMode: Text.Fit
            minimumPixelSize: 6
        }
    }
}
