import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Which build this is, where to go with a problem, and which dumps it takes.
Gen2LauncherPage {
    id: page

    required property QtObject about // an AboutModel

    hints: [
        { action: "menu", label: "Report a problem", run: () => page.openReportSheet() }
    ]

    function openReportSheet() {
        Sheets.open(sheet, page, { about: about })
    }

    Component {
        id: sheet
        ReportSheet {}
    }

    ColumnLayout {
        anchors.fill: parent
        anchors.topMargin: 8
        spacing: Theme.GAP_XS

        Title {
            Layout.fillWidth: true
            Layout.maximumWidth: Theme.PAGE_WIDTH
            Layout.alignment: Qt.AlignHCenter
            Layout.leftMargin: 8
            Layout.rightMargin: 8
            text: "About"
            size: Theme.FONT_DISPLAY
        }

        Gen2LauncherScroll {
            Layout.fillWidth: true
            Layout.fillHeight: true
            widest: Theme.PAGE_WIDTH

            AboutCard {
                caption: "This build"

                Body { text: page.about.build }

                Muted {
                    Layout.fillWidth: true
                    text: "tavrel plays three handheld role-playing cartridges of the second generation, and three of the first, with code of its own. "
                          + "It ships no game data: everything it plays is decoded from a cartridge you own and dumped yourself."
                }

                Gen2LauncherButton {
                    visible: page.about.repository !== ""
                    text: "Check for updates"
                    glyph: "restart"
                    onClicked: page.about.checkForUpdates()
                }

                Muted {
                    Layout.fillWidth: true
                    visible: text !== ""
                    text: page.about.update
                    color: page.about.updateTone === "accent" ? Theme.accentInk
                                                               : Theme[page.about.updateTone]
                }
            }

            AboutCard {
                caption: "Something wrong?"

                Muted {
                    Layout.fillWidth: true
                    visible: page.about.issues !== "" && page.about.chat !== ""
                    text: "Report it where it will be read. The tracker wants a repeatable case; the chat will help you work out what you are looking at."
                }

                Gen2LauncherButton {
                    text: "Report a bug"
                    glyph: "bug"
                    variant: Theme.PRIMARY
                    onClicked: page.openReportSheet()
                }
            }

            AboutCard {
                caption: "The project"
                visible: page.about.repository !== "" || page.about.chat !== ""

                Actions {
                    LinkButton {
                        about: page.about
                        address: page.about.repository
                        text: "GitHub"
                        glyph: "github"
                    }

                    LinkButton {
                        about: page.about
                        address: page.about.chat
                        text: "Discord"
                        glyph: "discord"
                    }
                }
            }

            AboutCard {
                caption: "Cartridges this build accepts"

                Muted {
                    Layout.fillWidth: true
                    text: "A dump is matched by its SHA-1 hash, never by its filename."
                          + (page.about.cartridges.every(cartridge => cartridge.known) ? ""
                             : " Where things lie in it is read from a file of facts in your data folder. "
                               + "None come with tavrel for real cartridges.")
                }

                Repeater {
                    model: page.about.cartridges

                    GridLayout {
                        id: line

                        required property var modelData

                        Layout.fillWidth: true
                        columns: page.compact ? 2 : 3
                        columnSpacing: Theme.GAP_MD
                        rowSpacing: 2

                        Body {
                            Layout.preferredWidth: 84
                            text: line.modelData.title
                        }

                        Tag {
                            Layout.preferredWidth: 180
                            Layout.fillWidth: page.compact
                            text: line.modelData.revision
                        }

                        PlainText {
                            Layout.fillWidth: true
                            Layout.columnSpan: page.compact ? 2 : 1
                            text: line.modelData.sha1
                            color: Theme.faint
                            font.pixelSize: Theme.FONT_SMALL
                            wrapMode: Text.WrapAnywhere
                        }
                    }
                }
            }

            BottomSpace {}
        }
    }
}
