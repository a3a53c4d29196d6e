import QtQuick
import Vardel.Ui

// A number or a length in a dialog, typed on a keypad: label above, the reason below when it is wrong.
//     NumberField { label: "Thickness"; kind: KeypadModel.Length; value: part.thickness; onEdited: value => ... }
// A favourite that was kept in another unit changes that of the field: follow `unitPicked` when it is bound.
LabelledField {
    id: labelled

    property alias kind: number.kind
    property alias decimals: number.decimals // 0: whole numbers
    property alias highest: number.highest
    property alias unitType: number.unitType // of this field alone; -1: the user's
    property alias showsUnit: number.showsUnit
    property alias value: number.value // lengths in centimetres
    property Favorites favorites: null
    property string caption: label // of the keypad
    readonly property alias text: number.valueText

    signal edited(real value) // by the user
    signal unitPicked(int unitType)
    signal closed // the keypad

    KeypadModel {
        id: number
        onTyped: value => labelled.edited(value)
        onUnitPicked: unitType => labelled.unitPicked(unitType)
    }
    Loader { // takes a moment to make, from the press on, and most fields are never opened
        id: flyout
        active: false
        asynchronous: true
        sourceComponent: KeypadFlyout {
            keypad: number
            caption: labelled.caption
            hasFavorites: labelled.favorites !== null
            favorites: labelled.favorites?.rows ?? []
            onStarred: value => labelled.favorites.addLength(value, labelled.unitType)
            onUnstarred: index => labelled.favorites.remove(index)
            onClosed: labelled.closed()
        }
    }

    field: BaseButton {
        id: button

        parent: labelled
        focus: true
        implicitHeight: 48
        takesReturn: false // it belongs to the dialog around
        openKeypad: clicked
        text: number.valueText
        Accessible.name: labelled.caption + " " + text
        onPressed: flyout.active = true
        onActiveFocusChanged: flyout.active = true
        onClicked: {
            flyout.active = true
            flyout.asynchronous = false // it is wanted at once
            flyout.item.openBelow(button)
        }

        background: FieldFrame {
            open: flyout.item?.visible ?? false
            wrong: labelled.error !== ""
            color: !button.enabled ? Theme.alt : button.down ? Theme.press : Theme.panel

            FocusRing { shown: button.ringed }
        }
        contentItem: Item {
            TextLabel {
                x: 12
                width: parent.width - 48
                height: parent.height
                text: button.text
            }
            Icon {
                anchors.right: parent.right
                anchors.rightMargin: 10
                anchors.verticalCenter: parent.verticalCenter
                name: "dialpad"
                size: 22
                color: button.enabled ? Theme.ink2 : Theme.off
            }
        }
    }
}
