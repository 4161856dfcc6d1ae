import tavrel.launcher

// A setting that is a whole number. `format` turns one into words.
SettingRow {
    id: row

    property int from: 0
    property int to: 10
    property int level: from
    property var format: level => String(level)

    signal moved(int level)

    look: SettingRow.Level
    choices: Array.from({ length: to - from + 1 }, (_, i) => format(from + i))
    index: level - from
    onPicked: index => moved(index + from)
}
