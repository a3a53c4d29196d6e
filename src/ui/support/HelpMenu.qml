import QtQuick
import Vardel.Ui

// The menu of help and news, the same on every page.
FlyoutMenu {
    id: menu

    objectName: "menuHelp"
    title: Texts.of("Help_Title")

    Repeater {
        model: !menu.wasOpened ? [] : [
            {text: "Help_Report", icon: "bug_report", dialog: "ReportIssueView"},
            {text: "Support_Title", icon: "support_agent", dialog: "SupportDialog"},
            {text: "Help_Title", icon: "help_outline", dialog: "HelpDialog"},
            {text: "Update_Check", icon: "system_update_alt", dialog: "UpdateDialog"},
            {text: "ReleaseNotes_Title", icon: "new_releases", dialog: "ReleaseNotes"},
            {text: "About_Title", icon: "info", dialog: "AboutDialog"}
        ]

        MenuEntry {
            required property var modelData

            objectName: "open" + modelData.dialog + (modelData.page ?? "")
            text: Texts.of(modelData.text)
            icon.name: modelData.icon
            onTriggered: Shell.showDialog(modelData.dialog, modelData.page ?? "")
        }
    }
}
