import QtQuick
import QtQuick.Layouts
import tavrel.launcher

ColumnLayout {
    id: page

    spacing: Theme.GAP_LG
    Layout.fillWidth: true

    component Group: ColumnLayout {
        property alias title: caption.text
        Layout.fillWidth: true
        spacing: Theme.GAP_SM
        Caption { id: caption }
    }

    Title { text: "Controls"; size: Theme.FONT_DISPLAY }

    Group {
        title: "Buttons"
        Repeater {
            model: [true, false]
            Actions {
                id: line
                required property bool modelData
                Repeater {
                    model: [
                        { label: "Primary", glyph: "play", variant: Theme.PRIMARY },
                        { label: "Neutral", glyph: "download", variant: Theme.NEUTRAL },
                        { label: "Quiet", glyph: "folder", variant: Theme.QUIET },
                        { label: "Danger", glyph: "trash", variant: Theme.DANGER }
                    ]
                    Gen2LauncherButton {
                        required property var modelData
                        text: modelData.label
                        glyph: modelData.glyph
                        variant: modelData.variant
                        enabled: line.modelData
                    }
                }
                Gen2LauncherButton { glyph: "refresh"; variant: Theme.QUIET; side: 42; tip: "Read again"; enabled: line.modelData }
                Gen2LauncherButton { glyph: "plus"; variant: Theme.PRIMARY; side: 42; tip: "Add"; enabled: line.modelData }
            }
        }
    }

    Group {
        title: "Current choice"
        Actions {
            Gen2LauncherButton { text: "Quiet"; variant: Theme.QUIET; active: true }
            Gen2LauncherButton { text: "Neutral"; active: true }
            Row {
                spacing: Theme.GAP_XS
                Repeater {
                    model: ["Video", "Sound", "Game"]
                    Gen2LauncherButton {
                        required property int index
                        required property string modelData
                        text: modelData
                        variant: Theme.SEGMENT
                        active: index === 1
                    }
                }
            }
        }
    }

    Group {
        title: "Settings"
        GridLayout {
            Layout.fillWidth: true
            columns: page.width > 640 ? 2 : 1
            columnSpacing: Theme.GAP_MD
            rowSpacing: Theme.GAP_MD
            SettingRow { glyph: "display"; label: "Window"; choices: ["Windowed", "Fullscreen", "Borderless"] }
            LevelRow { glyph: "volume"; label: "Music"; level: 7 }
            SwitchRow { glyph: "sparkle"; label: "Smooth scrolling"; on: true }
            SwitchRow { glyph: "text"; label: "Menu descriptions" }
        }
    }

    Group {
        title: "Cards"
        GridLayout {
            Layout.fillWidth: true
            columns: page.width > 640 ? 3 : 1
            columnSpacing: Theme.GAP_LG
            rowSpacing: Theme.GAP_LG
            Repeater {
                model: [
                    { name: "Plain", kind: Gen2LauncherCard.Plain },
                    { name: "Well", kind: Gen2LauncherCard.Well },
                    { name: "Selected", kind: Gen2LauncherCard.Selected },
                    { name: "Floating", kind: Gen2LauncherCard.Floating }
                ]
                Gen2LauncherCard {
                    required property var modelData
                    kind: modelData.kind
                    gap: Theme.GAP_XS
                    Layout.fillWidth: true
                    Title { text: modelData.name }
                    Muted { Layout.fillWidth: true; text: "A card takes the width that it is given and grows with what stands in it." }
                }
            }
            Gen2LauncherCard {
                kind: Gen2LauncherCard.Chip
                Layout.fillWidth: true
                RowLayout {
                    Body { text: "Chip"; color: Theme.onSurface; Layout.fillWidth: true }
                    Gen2LauncherButton { glyph: "close"; variant: Theme.ON_CHIP; side: 42 }
                }
            }
        }
    }

    Group {
        title: "Fields"
        Actions {
            Field { placeholder: "Slot name (optional)" }
            NumberField { value: 12 }
            ModIcon {}
        }
    }

    Group {
        title: "Glyphs"
        Actions {
            Repeater {
                model: ["about", "back", "bug", "check", "chevron", "close", "discord", "display",
                    "download", "folder", "gallery", "github", "mods", "pad", "palette", "play",
                    "plus", "power", "refresh", "refresh_all", "restart", "save", "settings",
                    "shelf", "sparkle", "speed", "text", "touch", "trash", "volume", "warning"]
                VellLauncherIcon {
                    required property string modelData
                    glyph: modelData
                    color: Theme.text
                }
            }
        }
    }
}
