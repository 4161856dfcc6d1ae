import QtQuick

// One of the pages of a Gen2LauncherShell, which shows it and fills its own room with it.
Item {
    property string name
    property string label  // of its tab
    property string glyph
    property var hints: [] // for the bar at the foot: { action, label, run, of } each
    property bool playKeys: false // the bar also tells with which keys one plays
    property Item landing  // takes the focus when the page is opened; without one the first control
    property bool fades: true // it runs on under that bar, and fades out there
    property bool compact  // told by the shell: little width
}
