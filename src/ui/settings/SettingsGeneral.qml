import QtQuick
import Vardel.Ui

// Units, theme, sounds and how new jobs are called.
Column {
    id: page

    readonly property var _steps: unit.value === 0 ? [8, 16, 32] : [0, 1, 2, 3]

    // A settings file written elsewhere may hold a step that is not offered.
    function _offer() {
        if (!_steps.includes(step.value))
            step.value = unit.value === 0 ? 16 : Math.max(0, Math.min(3, Math.round(step.value) || 0))
    }
    function _takeDecimals() { // fractions have none
        decimals.value = [undefined, 1, 2, 0][unit.value]
    }
    Component.onCompleted: {
        _offer()
        unit.valueChanged.connect(_takeDecimals)
    }

    Setting { id: unit; group: "General"; key: "uomMode" }
    Setting { id: decimals; group: "General"; key: "uoMDecimalPlaces" }
    Setting {
        id: step
        group: "General"
        key: unit.value === 0 ? "uomFractionalDenominator" : "uoMDecimalPlaces"
        onValueChanged: Qt.callLater(page._offer)
    }

    SettingChoice {
        group: "General"
        key: "uomMode"
        text: Texts.of("Settings_Lengths")
        model: [0, 2, 1, 3].map(id => ({name: Texts.of("UnitOfMeasurementType_" + id), value: id}))
    }
    SettingLine {
        text: Texts.of(unit.value === 0 ? "Settings_SmallestStep" : "Settings_Decimals")

        SegmentTabs {
            objectName: "smallestStep"
            width: 264
            model: page._steps.map(value => unit.value === 0 ? "1/" + value + '"' : Number(0).toLocaleString(Qt.locale(), "f", value))
            currentIndex: page._steps.indexOf(step.value)
            onChosen: index => {
                step.value = page._steps[index]
                currentIndex = Qt.binding(() => page._steps.indexOf(step.value))
            }
        }
    }
    SettingSwitch {
        group: "General"
        key: "themeMode"
        text: Texts.of("Settings_Dark")
    }
    SettingSwitch {
        group: "General"
        key: "audioEnabled"
        text: Texts.of("Settings_Sounds")
        note: Texts.of("Settings_SoundsNote")
    }
    SettingSwitch {
        group: "General"
        key: "hardwareDeviceNotConnectedWarningEnabled"
        text: Texts.of("Settings_LaserWarning")
    }
    SettingSwitch {
        group: "Designer"
        key: "uxVisualHelpersMode"
        text: Texts.of("Settings_Guides")
    }
    Row {
        width: parent.width
        topPadding: 16
        spacing: 16

        Repeater {
            model: ["jobPrefixName", "jobPrefixReference"]

            InputField {
                id: field

                required property string modelData

                objectName: modelData
                width: (page.width - 16) / 2
                label: Texts.of("Settings_" + modelData)
                placeholder: Texts.of("Settings_NoPrefix")
                text: prefix.value ?? ""
                onEdited: prefix.value = text

                Setting { id: prefix; group: "Company"; key: field.modelData }
            }
        }
    }
}
