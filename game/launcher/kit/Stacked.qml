import QtQuick.Layouts
import tavrel.launcher

// A control under a word that says what it is for.
ColumnLayout {
    property alias text: tag.text

    spacing: Theme.GAP_XS

    Tag { id: tag }
}
