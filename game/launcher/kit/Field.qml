import QtQuick
import tavrel.launcher

// One line of text to be typed.
Pressable {
    id: field

    property alias text: input.text
    property alias maximumLength: input.maximumLength
    property alias validator: input.validator
    property string placeholder
    property int size: Theme.FONT_BODY
    property real after: 12 // the room beside the text
    property bool goesOn: true // a pad has no letters: A leads to the next control

    signal edited()
    signal accepted()

    editor: input
    sound: ""
    implicitWidth: 220
    implicitHeight: 42
    onClicked: if (goesOn && !Input.pointer) Input.focusNext()

    Box {
        anchors.fill: parent
        fill: Theme.surfaceAlt
        border: field.focused ? "transparent" : Theme.line
        radius: Theme.RADIUS_SM
    }

    FocusRing {
        anchors.margins: -1
        around: Theme.RADIUS_SM - 5
        thickness: 2
    }

    TextInput {
        id: input

        anchors.fill: parent
        anchors.leftMargin: 12
        anchors.rightMargin: field.after
        verticalAlignment: TextInput.AlignVCenter
        clip: true
        color: Theme.text
        selectionColor: Theme.accentWash(0.3)
        selectedTextColor: Theme.text
        selectByMouse: true
        font.pixelSize: field.size
        onActiveFocusChanged: if (activeFocus) field.takeFocus()
        onTextEdited: field.edited()
        onAccepted: field.accepted()

        cursorDelegate: Rectangle {
            width: 2
            color: Theme.accent
            visible: input.cursorVisible
        }

        PlainText {
            anchors.fill: parent
            verticalAlignment: Text.AlignVCenter
            visible: input.text === "" && input.preeditText === ""
            text: field.placeholder
            color: Theme.faint
            font: input.font
            elide: Text.ElideRight
        }
    }

    Pressable { // only a tap begins to edit: a finger that slides on scrolls the page
        anchors.fill: parent
        visible: Input.touch && !input.activeFocus
        focusable: false
        quiet: true
        sound: ""
        slop: 12
        onClicked: {
            field.takeFocus()
            Qt.inputMethod.show()
        }
    }
}
