import QtQuick
import Vardel.Ui

// Fields side by side, each as wide as it needs, in rows that fill the width. Panels come last.
Flow {
    id: flow

    property var fields: [] // of DetailsField
    readonly property var _fields: fields.filter(field => !field.isPanel).concat(fields.filter(field => field.isPanel))

    readonly property var _least: _fields.map(field => field.width)

    // Of each field: its width, and how much lower it stands to be in line with fields below their labels
    readonly property var _places: {
        const places = []
        for (let first = 0, end = 0; width > 0 && first < _fields.length; first = end) {
            let taken = 0, growing = 0
            const hasPanels = _fields[first].isPanel
            while (end < _fields.length && _fields[end].isPanel === hasPanels) {
                const least = Math.min(_least[end], width)
                if (end > first && taken + spacing + least > width)
                    break
                taken += least + (end > first ? spacing : 0)
                growing += _fields[end].isBeside ? 0 : least
                ++end
            }
            for (let i = first; i < end; ++i) {
                const least = Math.min(_least[i], width)
                places.push(_fields[i].isBeside ? { width: least, drop: growing ? 24 : 0 }
                                                : { width: Math.floor(least * (1 + (width - taken) / growing)), drop: 0 })
            }
        }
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
                Component.onCompleted: setSource(place.modelData.look + ".qml", { detail: place.modelData, width: width })
            }
        }
    }
}
