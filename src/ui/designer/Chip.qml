import QtQuick

// A floating button on the canvas; the default children draw into it.
BaseButton {
    id: chip

    default property alias inside: face.data

    implicitHeight: 52

    background: Card {
        radius: Theme.tileRadius
        color: chip.down ? Theme.press : chip.hovered && chip.enabled ? Theme.between(Theme.panel, Theme.press) : Theme.panel

        FocusRing { shown: chip.ringed; controlRadius: Theme.tileRadius }
    }
    contentItem: Item { id: face }
}
