import QtQuick
import tavrel.launcher

// What the keys do on this page, at its foot. It answers "cancel" and "menu" itself, with the `run`
// of the last hint for them; "accept" belongs to the control that has the focus, and so its hint may
// name one that it speaks of, as `of`.
Row {
    id: bar

    property var hints: []

    function runOf(action) {
        const runs = hints.filter(hint => hint.action === action && hint.run)
        return runs.length > 0 ? runs[runs.length - 1].run : null
    }

    height: Theme.TOUCH_TARGET
    spacing: Theme.GAP_SM
    visible: hints.length > 0

    Repeater {
        model: bar.hints

        Gen2LauncherHint {
            required property var modelData

            action: modelData.action || ""
            label: modelData.label || ""
            keyed: !modelData.of || !Input.pageFocus || Input.pageFocus === modelData.of
            onClicked: if (modelData.run) modelData.run()
        }
    }

    Repeater {
        model: ["cancel", "menu"]

        ActionKey {
            required property string modelData

            action: modelData
            enabled: bar.runOf(modelData) !== null
            onPressed: {
                Sounds.play("click")
                bar.runOf(modelData)()
            }
        }
    }
}
