import QtQuick
import Vardel.Ui

// Where the bars of the designers lie.
Flow {
    id: page

    topPadding: 12
    spacing: 24

    Repeater {
        model: [
            {key: "uxQuickActionsLocation", choices: [
                {value: 0, text: "left", place: Qt.rect(4, 14, 8, 26)},
                {value: 1, text: "right", place: Qt.rect(61, 14, 8, 26)}]},
            {key: "uxActionBarLocation", choices: [
                {value: 0, text: "left", place: Qt.rect(1, 8, 10, 45)},
                {value: 1, text: "right", place: Qt.rect(73, 8, 10, 45)}]},
            {key: "uxActionBarSize", choices: [
                {value: 0, text: "wide", place: Qt.rect(63, 8, 20, 45)},
                {value: 1, text: "narrow", place: Qt.rect(73, 8, 10, 45)}]},
            {key: "uxCommandBarLocation", choices: [
                {value: 2, text: "top", place: Qt.rect(4, 11, 65, 8)},
                {value: 3, text: "bottom", place: Qt.rect(4, 43, 65, 8)}]},
            {key: "uxCommandBarJustification", choices: [
                {value: 0, text: "left", place: Qt.rect(7, 14, 24, 4), strip: Qt.rect(4, 11, 65, 10)},
                {value: 1, text: "right", place: Qt.rect(42, 14, 24, 4), strip: Qt.rect(4, 11, 65, 10)}]},
            {key: "uxPreviewPopupLocation", choices: [
                {value: 4, text: "topLeft", place: Qt.rect(4, 13, 18, 14)},
                {value: 6, text: "topRight", place: Qt.rect(51, 13, 18, 14)},
                {value: 5, text: "bottomLeft", place: Qt.rect(4, 36, 18, 14)},
                {value: 7, text: "bottomRight", place: Qt.rect(51, 36, 18, 14)}]}
        ]

        Column {
            id: group

            required property var modelData

            spacing: 6

            Setting { id: setting; group: "Designer"; key: group.modelData.key }
            TextLabel {
                text: Texts.of("Settings_" + group.modelData.key)
                size: Theme.fieldSize
                strong: true
            }
            Row {
                spacing: 8

                Repeater {
                    model: group.modelData.choices

                    PlaceTile {
                        required property var modelData

                        objectName: group.modelData.key + modelData.value
                        text: Texts.of("Settings_Place_" + modelData.text)
                        place: modelData.place
                        strip: modelData.strip ?? Qt.rect(0, 0, 0, 0)
                        chosen: setting.value === modelData.value
                        onClicked: setting.value = modelData.value
                    }
                }
            }
        }
    }
}
