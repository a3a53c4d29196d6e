import QtQuick
import Vardel.Ui

// The menu of the settings, the same on every page.
FlyoutMenu {
    id: menu

    objectName: "menuSettings"
    title: Texts.of("Settings_Title")

    Repeater {
        model: !menu.wasOpened ? [] : [
            {text: "Settings_Page_general", icon: "settings", dialog: "SettingsDialog"},
            {text: "Settings_Page_layout", icon: "space_dashboard", dialog: "SettingsDialog", page: "layout"},
            {text: "Settings_Page_photos", icon: "photo_camera", dialog: "SettingsDialog", page: "photos"},
            {text: "Settings_All", icon: "tune", dialog: "SettingsDialog", page: "general"}
        ]

        MenuEntry {
            required property var modelData

            objectName: "open" + modelData.dialog + (modelData.page ?? "")
            text: Texts.of(modelData.text)
            icon.name: modelData.icon
            enabled: modelData.dialog !== ""
            onTriggered: Shell.showDialog(modelData.dialog, modelData.page ?? "")
        }
    }
}
