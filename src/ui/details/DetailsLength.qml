import QtQuick
import Vardel.Ui

// A length; some have a side on which it lies, some a unit of their own.
Row {
    id: row

    required property DetailsField detail
    readonly property var _value: detail.value

    spacing: 8

    Loader {
        id: sign
        width: active ? 150 : 0
        active: row.detail.hasSign
        visible: active
        sourceComponent: ChoiceField {
            objectName: row.detail.objectName + ".sign"
            label: Texts.of("Details_SignOf").arg(row.detail.label)
            model: [Texts.of("Details_Negative"), Texts.of("Details_Flush"), Texts.of("Details_Positive")]
            currentIndex: row._value.sign + 1
            onActivated: index => {
                row.detail.setPart("sign", index - 1)
                if (index === 1)
                    row.detail.setPart("length", 0)
            }
        }
    }
    NumberField {
        width: row.width - (sign.active ? sign.width + 8 : 0) - (unit.active ? unit.width + 8 : 0)
        enabled: row._value.sign !== 0
        label: row.detail.label
        kind: KeypadModel.Length
        value: row._value.length
        unitType: row.detail.hasUnit ? row._value.unit : -1
        showsUnit: !row.detail.hasUnit
        favorites: row.detail.favoritesKey ? kept : null
        error: row.detail.error
        onEdited: value => row.detail.setPart("length", value)
        onUnitPicked: type => row.detail.setPart("unit", type)
        onClosed: row.detail.check()
    }
    Loader {
        id: unit
        width: active ? 110 : 0
        active: row.detail.hasUnit
        visible: active
        sourceComponent: ChoiceField {
            readonly property var _types: [0, 1, 3]

            objectName: row.detail.objectName + ".unit"
            label: Texts.of("Details_Unit")
            model: [Texts.of("Details_Inches"), Texts.of("Details_Centimetres"), Texts.of("Details_Millimetres")]
            currentIndex: _types.indexOf(row._value.unit)
            onActivated: index => row.detail.setPart("unit", _types[index])
        }
    }
    Favorites {
        id: kept
        key: row.detail.favoritesKey
        form: row.detail.hasUnit ? Favorites.OwnUnits : Favorites.Lengths
    }
}
