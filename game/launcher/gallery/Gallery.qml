import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// All controls of the launcher, to look at, and how a screen is put together from them.
Gen2LauncherShell {
    id: gallery

    Gen2LauncherPage {
        name: "controls"
        label: "Controls"
        glyph: "sparkle"
        hints: [
            { action: "accept", label: "Press" },
            { action: "menu", label: "Question", run: () => Sheets.open(question, gallery) }
        ]

        Gen2LauncherScroll {
            anchors.fill: parent
            gap: Theme.GAP_LG

            Controls {}
            BottomSpace {}
        }
    }

    Gen2LauncherPage {
        name: "messages"
        label: "Messages"
        glyph: "text"

        Gen2LauncherScroll {
            anchors.fill: parent

            Title { text: "Messages"; size: Theme.FONT_DISPLAY }
            Muted { text: "One message shows at a time, above the hints."; Layout.fillWidth: true }
            Actions {
                Repeater {
                    model: [
                        ["info", "Nothing has changed.", ""],
                        ["success", "Installed a cartridge.", "It stands on your shelf."],
                        ["busy", "Verifying cartridge...", "country.vkc"],
                        ["error", "That file was not read.", "It is shorter than any cartridge that is known. Try another one."]
                    ]
                    Gen2LauncherButton {
                        required property var modelData
                        text: modelData[0]
                        onClicked: {
                            gallery.model.toast.show_message(modelData[0], modelData[1], modelData[2])
                            gallery.model.toast.set_progress(modelData[0] === "busy", 40)
                        }
                    }
                }
            }
        }
    }

    Gen2LauncherPage {
        name: "sheets"
        label: "Sheets"
        glyph: "folder"

        Gen2LauncherScroll {
            anchors.fill: parent

            Title { text: "Sheets"; size: Theme.FONT_DISPLAY }
            Actions {
                Gen2LauncherButton { text: "Question"; onClicked: Sheets.open(question, gallery) }
                Gen2LauncherButton { text: "Long text"; onClicked: Sheets.open(story, gallery) }
            }
        }
    }

    Component {
        id: question

        Gen2LauncherSheet {
            title: "Replace the picture"

            Muted {
                Layout.fillWidth: true
                horizontalAlignment: Text.AlignHCenter
                text: "There is one already. It cannot be brought back."
            }
            actions: [
                Gen2LauncherButton { text: "Replace"; variant: Theme.PRIMARY },
                Gen2LauncherButton { text: "Delete"; glyph: "trash"; variant: Theme.DANGER }
            ]
        }
    }

    Component {
        id: story

        Gen2LauncherSheet {
            title: "A long text"

            Muted {
                Layout.fillWidth: true
                text: Array.from({ length: 40 }, (_, i) => "Line " + (i + 1) + " of a text that is higher than the sheet.").join("\n")
            }
        }
    }
}
