import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The sources of mods that the user follows.
ColumnLayout {
    id: page

    required property QtObject mods
    required property color tone

    signal closed()

    function follow() {
        if (mods.follow(entry.text)) {
            entry.text = ""
        }
    }

    // To the next source, and never to what ends one.
    function go(press, from) {
        const next = press.y === 0 ? null : sources.itemAt(from + press.y)
        if (next) {
            next.begin.takeFocus()
            press.used = true
        }
    }

    // The cards are made anew then: not before the button's own press is over.
    function unfollow(feed, place) {
        mods.unfollow(feed)
        sources.itemAt(Math.min(place, sources.count - 1))?.begin.takeFocus()
    }

    spacing: Theme.GAP_XS

    ModHead {
        Layout.topMargin: 8
        title: "Sources"
        text: "A source lists mods hosted by their authors. Following one is trusting whoever publishes it."
        onClosed: page.closed()
    }

    Gen2LauncherScroll {
        Layout.fillWidth: true
        Layout.fillHeight: true
        widest: Theme.PAGE_WIDTH

        RowLayout {
            spacing: Theme.GAP_SM

            Field {
                id: entry
                Layout.fillWidth: true
                placeholder: "owner/repo or https://..."
                onAccepted: page.follow()
                onDirected: press => { if (press.y > 0) page.go(press, -1) }
            }
            Gen2LauncherButton {
                text: "Follow"
                glyph: "plus"
                variant: Theme.PRIMARY
                onClicked: page.follow()
                onDirected: press => { if (press.y > 0) page.go(press, -1) }
            }
        }

        Muted {
            Layout.fillWidth: true
            Layout.leftMargin: 4
            visible: text !== ""
            text: page.mods.status
            color: page.tone
            wrapMode: Text.WrapAtWordBoundaryOrAnywhere
            maximumLineCount: 4
            elide: Text.ElideRight
        }

        Repeater {
            id: sources

            model: page.mods.sources.length

            Gen2LauncherCard {
                id: source

                required property int index
                readonly property var about: page.mods.sources[index]
                readonly property alias begin: begin

                Layout.fillWidth: true
                padding: 14

                RowLayout {
                    spacing: Theme.GAP_SM

                    ColumnLayout {
                        Layout.fillWidth: true
                        spacing: 2

                        Body {
                            Layout.fillWidth: true
                            text: source.about.label
                            wrapMode: Text.Wrap
                        }
                        Tag {
                            Layout.fillWidth: true
                            text: source.about.line
                        }
                    }
                    Gen2LauncherButton {
                        id: begin
                        glyph: "refresh"
                        tip: "Read this source again"
                        onClicked: page.mods.read(source.about.feed)
                        onDirected: press => page.go(press, source.index)
                    }
                    Gen2LauncherButton {
                        visible: !source.about.own
                        glyph: "trash"
                        variant: Theme.DANGER
                        tip: "Stop following this source"
                        onClicked: Qt.callLater(page.unfollow, source.about.feed, source.index)
                        onDirected: press => page.go(press, source.index)
                    }
                }
            }
        }

        BottomSpace {}
    }
}
