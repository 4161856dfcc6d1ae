import QtQuick
import QtQuick.Layouts
import tavrel.launcher

// Where a problem is reported, and the details that help whoever reads of it.
Gen2LauncherSheet {
    id: sheet

    required property QtObject about // an AboutModel

    title: "Report a bug"
    maxWidth: 480
    onClosed: about.forgetReport()

    Muted {
        Layout.fillWidth: true
        text: "Say which cartridge, where you were and what you did. A screenshot settles most of it."
    }

    LinkButton {
        Layout.fillWidth: true
        about: sheet.about
        address: sheet.about.issues
        text: "Open an issue on GitHub"
        glyph: "github"
        variant: Theme.PRIMARY
        onClicked: sheet.close()
    }

    Muted {
        Layout.fillWidth: true
        visible: sheet.about.issues !== ""
        text: "For anyone who already uses an issue tracker."
    }

    LinkButton {
        Layout.fillWidth: true
        about: sheet.about
        address: sheet.about.chat
        text: "Tell us on Discord"
        glyph: "discord"
        onClicked: sheet.close()
    }

    Muted {
        Layout.fillWidth: true
        visible: sheet.about.chat !== ""
        text: "For everyone else. Ask in the chat and someone will write it up."
    }

    Caption {
        Layout.fillWidth: true
        text: "Attach the details"
    }

    Muted {
        Layout.fillWidth: true
        text: "A report file holds this build, your machine, your settings, the mods you have installed and the last few session logs. No save data and nothing else from your computer."
    }

    GridLayout {
        columns: sheet.width < 460 ? 1 : 2
        columnSpacing: Theme.GAP_SM
        rowSpacing: Theme.GAP_SM

        Gen2LauncherButton {
            Layout.fillWidth: true
            text: "Save a report file"
            glyph: "save"
            onClicked: sheet.about.saveReport()
        }

        Gen2LauncherButton {
            Layout.fillWidth: true
            text: "Copy the details"
            onClicked: sheet.about.copyDetails()
        }
    }

    Muted {
        Layout.fillWidth: true
        visible: text !== ""
        text: sheet.about.report
        onTextChanged: text => { if (text !== "") sheet.showEnd() }
        color: Theme[sheet.about.reportTone]
        wrapMode: Text.WrapAnywhere
    }
}
