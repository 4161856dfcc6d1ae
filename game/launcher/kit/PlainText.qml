import QtQuick

// Every text of the launcher. Names of mods, saves and sources come from strangers: what looks like
// markup in them is shown as it stands, and where a text has one line, it gets no more.
Text {
    textFormat: Text.PlainText
    maximumLineCount: elide !== Text.ElideNone && wrapMode === Text.NoWrap ? 1 : 10000
}
