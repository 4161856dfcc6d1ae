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
        widest: 900

        RowLayout {
            spacing: Theme.GAP_SM

            Field {
                id: entry
                Layout.fillWidth: true
                placeholder: "owner/repo or https://..."
                onAccepted: page.follow()
            }
            Gen2LauncherButton {
                text: "Follow"
                glyph: "plus"
                variant: Theme.PRIMARY
                onClicked: page.follow()
            }
        }

        Muted {
            Layout.fillWidth: true
            Layout.leftMargin: 4
            visible: text !== ""
            text: page.mods.status
            color: page.tone
        }

        Repeater {
            model: page.mods.sources.length

            Gen2LauncherCard {
                id: source

                required property int index
                readonly property var about: page.mods.sources[index]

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
                        glyph: "refresh"
                        tip: "Read this source again"
                        onClicked: page.mods.read(source.about.feed)
                    }
                    Gen2LauncherButton {
                        visible: !source.about.own
                        glyph: "trash"
                        variant: Theme.DANGER
                        tip: "Stop following this source"
                        onClicked: page.mods.unfollow(source.about.feed)
                    }
                }
            }
        }

        BottomSpace {}
    }
}
