import QtQuick
import Vardel.Ui

// A setting with one of several values. What the list does not offer is shown as no choice and stays stored.
SettingLine {
    id: line

    required property string group
    required property string key
    property var model // maps of name and value
    readonly property alias value: setting.value

    Setting {
        id: setting
        group: line.group
        key: line.key
    }
    ChoiceField {
        objectName: line.key
        width: 264
        combo.Accessible.name: line.text
        model: line.model
        textRole: "name"
        currentIndex: line.model.findIndex(choice => choice.value === setting.value)
        onActivated: index => setting.value = line.model[index].value
    }
}
