import QtQuick
import Vardel.Ui

// A number and the unit that it is in.
Row {
    id: row

    required property DetailsField detail

    spacing: 8

    NumberField {
        width: row.width - unit.width - row.spacing
        label: row.detail.label
        decimals: 2
        value: row.detail.value
        error: row.detail.error
        onEdited: value => row.detail.value = value
        onClosed: row.detail.check()
    }
    TextLabel {
        id: unit
        y: 24
        height: 48
        text: row.detail.choices[0].name
    }
}
