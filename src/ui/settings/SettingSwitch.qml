import QtQuick
import Vardel.Ui

// A setting that is on or off.
SettingLine {
    id: line

    required property string group
    required property string key

    Setting {
        id: setting
        group: line.group
        key: line.key
    }
    Toggle {
        objectName: line.key
        checked: Number(setting.value) > 0 // some are stored as 0 and 1
        Accessible.name: line.text
        onToggled: setting.value = typeof setting.value === "number" ? (checked ? 1 : 0) : checked
    }
}
