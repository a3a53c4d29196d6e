import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The keypads, the fields that open them, and what else takes a number.
AppWindow {
    id: gallery

    width: 1600
    height: 1000
    visible: true
    title: "Gallery"

    Favorites { id: lengths; key: "uxFloatFavorites" }
    Favorites { id: ownUnits; key: "thickness"; form: Favorites.OwnUnits }
    Favorites { id: sizes; key: "uxSizeFavorites"; form: Favorites.Sizes }
    Component.onCompleted: {
        for (const length of [5.08, 10.16, 25.4, 64.77, 66.04])
            lengths.addLength(length)
        ownUnits.addLength(3, 3)
        ownUnits.addLength(3.81, 0)
        sizes.addSize(100, 50)
        sizes.addSize(60, 80)
        sizeFlyout.openBelow(sizeStar)
    }

    KeypadModel { id: length; kind: KeypadModel.Length; value: 64.77 }
    KeypadModel { id: angle; kind: KeypadModel.Angle; value: 270 }
    KeypadModel { id: size; decimals: 0; highest: 100; value: 18 }

    KeypadFlyout {
        x: 16; y: 16
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        keypad: length; caption: "Length"
        hasFavorites: true; favorites: lengths.rows
        onStarred: value => lengths.addLength(value)
        onUnstarred: index => lengths.remove(index)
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

        NumberField { label: "Height"; kind: KeypadModel.Length; value: 41.91; favorites: lengths }
        Row {
            spacing: 8

            NumberField {
                label: "Thickness, in its own unit"
                kind: KeypadModel.Length
                value: 2
                unitType: unit.currentValue
                showsUnit: false
                favorites: ownUnits
                onUnitPicked: type => unit.currentIndex = unit.indexOfValue(type)
            }
            ChoiceField {
                id: unit
                y: 24; width: 160
                textRole: "name"; valueRole: "type"; currentIndex: 1
                model: [{ name: "Inches", type: 0 }, { name: "Centimeters", type: 1 }, { name: "Millimeters", type: 3 }]
            }
        }
        NumberField { label: "Quantity"; decimals: 0; value: 0; error: "At least 1" }
        NumberField { label: "Spread"; kind: KeypadModel.Length; enabled: false }
        DateField { label: "Template date"; date: new Date(2026, 11, 22); onPicked: day => date = day }
    }
    Column {
        x: 1270; y: 16
        spacing: 12

        Row {
            spacing: 8

            NumberField { id: high; width: 120; label: "Height"; kind: KeypadModel.Length; value: 50 }
            NumberField { id: wide; width: 120; label: "Width"; kind: KeypadModel.Length; value: 100 }
            IconButton {
                id: sizeStar
                y: 24
                icon.name: "star_border"
                text: "Favorite sizes"
                onClicked: {
                    sizes.addSize(wide.value, high.value)
                    sizeFlyout.openBelow(sizeStar)
                }
            }
        }
        Item { width: 1; height: 150 }
        ValueSlider { id: pen; from: 1; to: 12; value: 4 }
        PenPreview { penSize: pen.value }
        ValueSlider { from: 1; to: 12; value: 4; enabled: false }
        TurnSlider { value: 30 }
        TurnSlider { value: -30; enabled: false }
    }
    SizeFlyout {
        id: sizeFlyout
        modal: false; closePolicy: T.Popup.NoAutoClose
        favorites: sizes
        onChosen: (width, height) => { wide.value = width; high.value = height }
    }
}
