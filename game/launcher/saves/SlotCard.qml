import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One save slot among the others.
Pressable {
    id: slot

    required property var about // an entry of SlotsModel.cards
    property bool selected: false
    readonly property Item begin: slot // as a pane presents it
    readonly property real headHeight: height

    implicitHeight: 74

    Box {
        anchors.fill: parent
        fill: slot.selected ? Theme.accentWash(0.1)
            : slot.lit ? Theme.blend(Theme.panel, Theme.accent, 0.08) : Theme.panel
        border: slot.selected ? Theme.accent : slot.lit ? Theme.accentWash(0.5) : Theme.line
        borderWidth: slot.selected ? 2 : 1
    }

    FocusRing { around: Theme.RADIUS_MD }

    ColumnLayout {
        anchors.fill: parent
        anchors.margins: 14
        anchors.topMargin: words.lineCount > 1 ? 8 : 14
        anchors.bottomMargin: anchors.topMargin
        spacing: 2

        RowLayout {
            Title {
                Layout.fillWidth: true
                text: slot.about.title || ""
                size: Theme.FONT_BODY
            }
            Tag {
                text: slot.about.state || ""
                color: Theme[slot.about.tone || "muted"]
            }
        }
        Tag {
            id: words

            Layout.fillWidth: true
            text: slot.about.words || ""
            wrapMode: Text.Wrap
            maximumLineCount: 2
        }
    }
}
