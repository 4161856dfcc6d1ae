import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// One setting with a short list of values. Left and right step it. A press opens the list of its
// choices, or with `cycles` goes on to the next one.
//
// `index` comes from outside; `current` is what the user has made of it, told by picked().
Pressable {
    id: row

    enum Look { Choice, Switch, Level }

    property string glyph
    property bool marked: true // false: the glyph's place stays empty
    property string label
    property var choices: []
    property int index: 0
    property bool cycles: look !== SettingRow.Choice
    property int look: SettingRow.Choice
    property bool steps: true // by left and right; no, where others stand beside it
    readonly property int current: held
    readonly property bool tight: width < 150 // words come before the glyph
    readonly property string value: choices.length > 0 ? String(choices[held]) : ""

    property int held: 0

    signal picked(int index)

    function step(way) {
        const next = Math.max(0, Math.min(choices.length - 1, held + way))
        if (next !== held && choices.length > 0) {
            set(next)
            Sounds.play("hover")
        }
    }

    function set(next) {
        held = Math.max(0, Math.min(choices.length - 1, next))
        picked(held)
    }

    function follow() {
        held = Math.max(0, Math.min(choices.length - 1, index))
    }

    onIndexChanged: follow()
    onChoicesChanged: follow()
    Component.onCompleted: follow()

    Layout.fillWidth: true
    Layout.fillHeight: true // beside a taller one
    implicitWidth: content.implicitWidth + 36
    implicitHeight: Math.max(content.implicitHeight + 24, Theme.TOUCH_TARGET + 12)

    onDirected: press => {
        if (press.x !== 0 && steps) {
            step(press.x)
            press.used = true
        }
    }
    onClicked: {
        if (choices.length < 2) {
            return
        }
        if (cycles) {
            set((held + 1) % choices.length)
        } else {
            Sheets.open(list, row)
        }
    }

    Component {
        id: list

        Gen2LauncherSheet {
            id: sheet

            title: row.label
            gap: Theme.GAP_SM
            landing: entries.count > 0 ? entries.itemAt(row.held) : null

            Repeater {
                id: entries

                model: row.choices

                Gen2LauncherButton {
                    required property int index
                    required property var modelData

                    Layout.fillWidth: true
                    text: String(modelData)
                    glyph: active ? "check" : ""
                    active: index === row.held
                    onClicked: {
                        sheet.close()
                        row.set(index)
                    }
                }
            }
        }
    }

    Box {
        anchors.fill: parent
        fill: row.lit ? Theme.blend(Theme.panel, Theme.accent, 0.08) : Theme.panel
        border: row.lit ? Theme.accentWash(0.5) : Theme.line
    }

    FocusRing { around: Theme.RADIUS_MD }

    RowLayout {
        id: content

        anchors.fill: parent
        anchors.leftMargin: row.tight ? 10 : 18
        anchors.rightMargin: anchors.leftMargin
        spacing: Theme.GAP_MD

        VellLauncherIcon {
            visible: glyph !== "" && !row.tight
            glyph: row.glyph
            side: 22
            opacity: row.marked ? 1 : 0
        }

        ColumnLayout {
            Layout.fillWidth: true
            spacing: 2

            Tag {
                Layout.fillWidth: true
                text: row.label
                wrapMode: Text.Wrap
                maximumLineCount: row.look === SettingRow.Switch ? 2 : 1
                color: row.look === SettingRow.Switch ? Theme.text : Theme.muted
                font.pixelSize: row.look === SettingRow.Switch ? Theme.FONT_BODY : Theme.FONT_SMALL
            }

            Title {
                Layout.fillWidth: true
                visible: row.look !== SettingRow.Switch
                text: row.value
                color: row.lit ? Theme.accentInk : Theme.text
            }

            ProgressBar {
                Layout.fillWidth: true
                Layout.topMargin: 4
                visible: row.look === SettingRow.Level
                implicitHeight: 4
                value: 100 * row.held / Math.max(1, row.choices.length - 1)

                // The bar can be pressed and dragged. A finger that scrolls the page changes nothing.
                MouseArea {
                    id: grip

                    property point start // in the window, where the page may move under the finger
                    property bool dragged

                    function follow(x) {
                        const at = Math.round(x / width * (row.choices.length - 1))
                        const next = Math.max(0, Math.min(row.choices.length - 1, at))
                        if (next !== row.held) {
                            row.set(next)
                        }
                    }

                    anchors.fill: parent
                    anchors.topMargin: -12
                    anchors.bottomMargin: -14
                    cursorShape: Qt.PointingHandCursor
                    onPressed: event => {
                        start = mapToItem(null, event.x, event.y)
                        dragged = false
                        row.takeFocus()
                    }
                    onDoubleClicked: {} // a finger that comes back at once stays
                    onPositionChanged: event => {
                        dragged = dragged || Math.abs(mapToItem(null, event.x, event.y).x - start.x) > 4
                        if (dragged) {
                            follow(event.x)
                        }
                    }
                    onReleased: event => {
                        if (Math.abs(mapToItem(null, event.x, event.y).y - start.y) < 12) {
                            follow(event.x)
                        }
                    }
                }
            }
        }

        VellLauncherIcon {
            glyph: row.look === SettingRow.Choice && row.choices.length > 1 ? "chevron" : ""
            side: 20
        }

        Gen2LauncherToggle {
            Layout.preferredHeight: 28
            visible: row.look === SettingRow.Switch
            enabled: false // the row takes every press
            on: row.held === 1
        }
    }
}
