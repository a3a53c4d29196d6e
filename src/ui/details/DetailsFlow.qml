import QtQuick
import Vardel.Ui

// Fields side by side, each as wide as it needs, in rows that fill the width. Panels come last.
Flow {
    id: flow

    property var fields: [] // of DetailsField
    readonly property var _fields: fields.filter(field => !field.isPanel).concat(fields.filter(field => field.isPanel))

    // Of each field: its width, and how much lower it stands to be in line with fields below their labels
    readonly property var _places: {
        const places = []
        let row = []
        const least = field => Math.min(field.width, width)
        const taken = fields => fields.reduce((sum, field) => sum + least(field) + spacing, 0)
        const close = () => {
            const growing = row.filter(field => !field.isBeside)
            const share = (width + spacing - taken(row)) / growing.reduce((sum, field) => sum + least(field), 0)
            for (const field of row)
                places.push({
                    width: Math.floor(least(field) * (field.isBeside ? 1 : 1 + share)),
                    drop: field.isBeside && growing.length ? 24 : 0
                })
            row = []
        }
        for (const field of _fields) {
            const isFirstPanel = field.isPanel && row.length > 0 && !row[0].isPanel
            if (isFirstPanel || (row.length && taken(row) + least(field) > width))
                close()
            row.push(field)
        }
        close()
        return places
    }

    spacing: 16

    Repeater {
        model: flow._fields

        Item {
            id: place

            required property int index
            required property DetailsField modelData

            width: flow._places[index]?.width ?? 0
            height: look.y + look.height

            Loader {
                id: look
                objectName: place.modelData.objectName
                y: flow._places[place.index]?.drop ?? 0
                width: parent.width
                Component.onCompleted: setSource(place.modelData.look + ".qml", { detail: place.modelData })
            }
        }
    }
}
