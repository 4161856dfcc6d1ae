import QtQuick

// Every text of the launcher. Names of mods, saves and sources come from strangers: what looks like
// markup in them is shown as it stands.
Text {
    textFormat: Text.PlainText
}
