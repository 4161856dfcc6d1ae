import QtQuick
import tavrel.launcher

// What the keys do on this page, at its foot. It answers "cancel" and "menu" itself, with the `run`
// of the last hint for them; "accept" belongs to the control that has the focus, and so its hint may
// name one that it speaks of, as `of`.
Row {
    id: bar

    property var hints: []
    property bool playKeys: false // it also tells with which keys one plays
    property real room: Infinity  // the widest it may be

    function runOf(action) {
        const runs = hints.filter(hint => hint.action === action && hint.run)
        return runs.length > 0 ? runs[runs.length - 1].run : null
    }

    height: Theme.TOUCH_TARGET
    spacing: Theme.GAP_SM
    visible: hints.length > 0
    scale: Math.min(1, room / width) // keys may have long names
    layer.enabled: scale < 1
    layer.smooth: true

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

    Loader {
        active: bar.playKeys && Input.playKeys.length > 0
        visible: active
        sourceComponent: PlayKeys { worded: bar.room > 600 }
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
