import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Buttons side by side, on as many lines as they need.
Flow {
    Layout.fillWidth: true
    spacing: Theme.GAP_SM
}
