import QtQuick
import Vardel.Ui

// The keypad of the command bar. There is one for all inputs: it takes longer to make than to open.
KeypadFlyout {
    id: flyout

    required property Item within // in line with it, the tools at its sides stay whole
    required property rect free // beside it, between the tools on the canvas: there where it is wide enough
    property CommandInput input: null
    readonly property rect _area: free.width < implicitWidth ? Qt.rect(within.x, within.y, within.width, within.height) : free

    function edit(input, field) {
        flyout.input = input
        openBelow(field)
    }

    leftMargin: within.parent.mapToItem(null, _area.x, 0).x
    rightMargin: Math.max(0, within.Window.width - leftMargin - Math.max(_area.width, implicitWidth))

    caption: input?.caption ?? ""
    hasFavorites: input?.hasFavorites ?? false
    favorites: input?.favorites ?? []
    keypad: KeypadModel {
        kind: ({ length: KeypadModel.Length, angle: KeypadModel.Angle })[flyout.input?.kind] ?? KeypadModel.Number
        highest: flyout.input?.highest ?? 0
        value: flyout.input?.value ?? 0
        onTyped: value => flyout.input?.change(value)
    }
    onStarred: value => input.star(value)
    onUnstarred: index => input.unstar(index)
}
