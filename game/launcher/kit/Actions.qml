import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Buttons side by side, on as many lines as they need.
Flow {
    // Whether nothing else in here lies straight below an item. What does not lie in here may: the
    // search for the next focus would go on to that, however far.
    function endsWith(item) {
        for (let i = 0; i < children.length; ++i) {
            const other = children[i]
            if (other.visible && other.y > item.y && other.x < item.x + item.width
                    && item.x < other.x + other.width) {
                return false
            }
        }
        return true
    }

    Layout.fillWidth: true
    spacing: Theme.GAP_SM
}
