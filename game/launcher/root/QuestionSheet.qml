import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Shows a QuestionSheet of the program: sentences, buttons, and actions at its foot.
Gen2LauncherSheet {
    id: sheet

    required property var model

    title: model.title
    landing: model.careful ? closer : null
    dismissLabel: model.dismissal
    onClosed: model.closed = true

    component Choice: Gen2LauncherButton {
        required property int index
        required property var modelData
        signal chosen()

        Layout.fillWidth: true
        Layout.topMargin: modelData.apart ? Theme.GAP_LG : 0
        Layout.bottomMargin: Layout.topMargin
        text: modelData.label
        glyph: modelData.glyph
        variant: modelData.variant
        tip: modelData.tip
        onClicked: {
            if (!modelData.stays) {
                sheet.close()
            }
            chosen()
        }
    }

    Repeater {
        model: sheet.model.texts

        Body {
            required property var modelData

            Layout.fillWidth: true
            text: modelData.words
            color: modelData.faint ? Theme.faint : Theme.text
            font.pixelSize: modelData.faint ? Theme.FONT_SMALL : Theme.FONT_BODY
            horizontalAlignment: Text.AlignHCenter
            wrapMode: modelData.faint ? Text.WrapAnywhere : Text.Wrap
        }
    }

    Repeater {
        model: sheet.model.buttons
        Choice { onChosen: sheet.model.press(index) }
    }

    actions: Repeater {
        model: sheet.model.actions
        Choice { onChosen: sheet.model.act(index) }
    }
}
