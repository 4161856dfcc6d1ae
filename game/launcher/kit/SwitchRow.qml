import tavrel.launcher

// A setting that is on or off.
SettingRow {
    property bool on: false

    signal switched(bool on)

    look: SettingRow.Switch
    choices: ["Off", "On"]
    index: on ? 1 : 0
    onPicked: index => switched(index === 1)
}
