import QtQuick
import Vardel.Ui

// Everything that can be set. Each change counts at once, so there is nothing to confirm.
DialogCard {
    id: dialog

    property string page // the one to begin with; none: the first one, and nothing about synchronising

    readonly property var _pages: ["general", "layout", "sync", "hardware", "export", "photos", "support"]
        .filter(name => name === "sync" ? page !== "" : name !== "support" || ["Dev Cloud", "Local", "Alpha Cloud"].includes(Shell.cloudName))
    readonly property string _current: _pages[tabs.currentIndex]

    title: Texts.of("Settings_Title")
    cancelText: Texts.of("Button_Close")
    width: Math.min(760, room.width)
    height: Math.min(732, room.height) // on every page, so that nothing jumps
    Component.onCompleted: tabs.currentIndex = Math.max(0, _pages.indexOf(page))

    top: SegmentTabs {
        id: tabs
        objectName: "settingsTabs"
        width: dialog.availableWidth
        model: dialog._pages.map(name => Texts.of("Settings_Page_" + name))
        onCurrentIndexChanged: dialog.showTop()
    }

    Loader {
        width: parent.width
        sourceComponent: ({general: general, layout: layout, sync: sync, hardware: hardware, export: exporting, photos: photos, support: support})[dialog._current]
    }
    Component { id: general; SettingsGeneral {} }
    Component { id: layout; SettingsLayout {} }
    Component { id: sync; SettingsSync { onLeaving: dialog.close() } }
    Component { id: hardware; SettingsHardware {} }
    Component { id: photos; SettingsPhotos {} }
    Component {
        id: exporting

        Column {
            SettingSwitch {
                group: "DesignerLayout"
                key: "usePolyline"
                text: Texts.of("Settings_Polylines")
            }
            SettingChoice {
                last: true
                group: "DesignerLayout"
                key: "exportFileNameFormat"
                text: Texts.of("Settings_FileNames")
                note: Texts.of(value === 1 ? "Settings_FileByName" : "Settings_FileByReference")
                model: [{name: Texts.of("ExportFileNameFormatJobReference"), value: 0},
                        {name: Texts.of("ExportFileNameFormatJobName"), value: 1}]
            }
        }
    }
    Component {
        id: support

        SettingSwitch {
            last: true
            group: "Debug"
            key: "enhancedLogging"
            text: Texts.of("Settings_DetailedLog")
            note: Texts.of("Settings_DetailedLogNote")
        }
    }
}
