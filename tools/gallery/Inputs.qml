import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The keypads, and the fields that open them.
AppWindow {
    id: gallery

    width: 1300
    height: 1000
    visible: true
    title: "Gallery"

    readonly property var lengths: [5.08, 10.16, 25.4, 64.77, 66.04].map(value => ({ text: length.textOf(value), value: value }))

    KeypadModel { id: length; kind: KeypadModel.Length; value: 64.77 }
    KeypadModel { id: angle; kind: KeypadModel.Angle; value: 270 }
    KeypadModel { id: size; decimals: 0; highest: 100; value: 18 }

    KeypadFlyout {
        x: 16; y: 16
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        keypad: length; caption: "Length"
        hasFavorites: true; favorites: gallery.lengths
    }
    KeypadFlyout {
        x: 700; y: 16
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        keypad: size; caption: "Text size"
    }
    KeypadFlyout {
        x: 16; y: 480
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        keypad: angle; caption: "Angle"
    }
    Column {
        x: 860; y: 500
        spacing: 16

        NumberField { label: "Height"; kind: KeypadModel.Length; value: 41.91 }
        NumberField { label: "Quantity"; decimals: 0; value: 0; error: "At least 1" }
        NumberField { label: "Spread"; kind: KeypadModel.Length; enabled: false }
        TurnSlider { value: 30 }
        InputField { label: "Search"; clearable: true; text: "Miller"; icon: "search" }
    }
}
