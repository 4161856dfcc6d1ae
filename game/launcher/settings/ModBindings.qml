import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// The controls that mods have brought, if there are any.
ColumnLayout {
    id: part

    required property QtObject settings
    readonly property bool absent: !settings.controls.some(control => control.mod)

    spacing: Theme.GAP_MD

    Muted {
        Layout.fillWidth: true
        text: "Mods add their own controls. These are bound the same way."
    }

    BindingList {
        Layout.fillWidth: true
        settings: part.settings
        mods: true
    }

    SwitchRow {
        glyph: "touch"
        label: "Mod buttons on screen"
        on: part.settings.modButtonsShown
        onSwitched: on => part.settings.modButtonsShown = on
    }

    Muted {
        Layout.fillWidth: true
        text: "Off by default so a mod cannot cover the screen. Switch them on and arrange them beside A and B."
    }
}
