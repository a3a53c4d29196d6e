import QtQuick
import Vardel.Ui

// Fields side by side, each as wide as it needs, in rows that fill the width; two that need almost the same get halves.
// Panels come last.
Flow {
    id: flow

    property var fields: [] // of DetailsField
    readonly property var _fields: fields.filter(field => !field.isPanel).concat(fields.filter(field => field.isPanel))
    readonly property var _least: _fields.map(field => field.width)

    // Of each field: its width, how much lower it stands to be in line with fields below their labels, and its row
    readonly property var _places: {
        const places = []
        for (let first = 0, end = 0; width > 0 && first < _fields.length; first = end) {
            let taken = 0, growing = 0
            const hasPanels = _fields[first].isPanel
            const wrapsTicks = first > 0 && _fields[first - 1].isBeside && _fields[first].isBeside // fields stay clear of their rest
            while (end < _fields.length && _fields[end].isPanel === hasPanels) {
                const least = Math.min(_least[end], width)
                if (end > first && (taken + spacing + least > width || (wrapsTicks && !_fields[end].isBeside)))
                    break
                taken += least + (end > first ? spacing : 0)
                growing += _fields[end].isBeside ? 0 : least
                ++end
            }
            const half = Math.floor((width - spacing) / 2), pair = _least.slice(first, end)
            const isEven = end - first === 2 && growing === taken - spacing
                         && Math.max(...pair) < Math.min(half, 1.25 * Math.min(...pair))
            let left = Math.floor(width) - spacing * (end - first - 1), last = null
            for (let i = first; i < end; ++i) {
                const least = Math.min(_least[i], width), isBeside = _fields[i].isBeside
                places.push({
                    width: isBeside ? least : isEven ? half : Math.floor(least * (1 + (width - taken) / growing)),
                    drop: isBeside && growing ? 24 : 0,
                    first: first,
                    end: end
                })
                left -= places[i].width
                last = isBeside ? last : places[i]
            }
            if (last) // what rounding left over, so that all rows end in line
                last.width += left
        }
        return places
    }

    property bool _isMade: false
    function _heightOf(row) { // panels side by side are equally high
        let height = 0
        for (let i = row.first; _isMade && i < row.end; ++i)
            height = Math.max(height, repeater.itemAt(i)?.least ?? 0) // none while they go
        return height
    }

    spacing: 16
    Component.onCompleted: _isMade = true

    Repeater {
        id: repeater
        model: flow._fields

        Item {
            id: field

            required property int index
            required property DetailsField modelData
            readonly property var place: flow._places[index]
            readonly property real least: look.y + look.implicitHeight

            width: place?.width ?? 0
            height: place && modelData.isPanel ? Math.max(least, flow._heightOf(place)) : least

            Loader {
                id: look
                objectName: field.modelData.objectName
                y: field.place?.drop ?? 0
                width: parent.width
                height: parent.height - y
                Component.onCompleted: setSource(field.modelData.look + ".qml", { detail: field.modelData, width: width })
            }
        }
    }
}
