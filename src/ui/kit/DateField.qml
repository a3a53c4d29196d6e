import QtQuick

// A day, chosen on a calendar: label above, the reason below when it is wrong. C++ gives it a QDateTime; an invalid
// one shows the placeholder.
//     DateField { label: "From"; date: filter.from; onPicked: day => filter.from = day }
LabelledField {
    id: labelled

    property date date
    property string placeholder
    readonly property bool hasDate: !isNaN(date)
    readonly property string text: hasDate ? date.toLocaleDateString(Qt.locale("en_US"), "MMM d, yyyy") : ""

    signal picked(date day) // by the user: its noon, in local time

    Loader { // takes a moment to make, and most fields are never opened
        id: flyout
        active: false
        asynchronous: true
        onLoaded: item.openBelow(button)
        sourceComponent: CalendarFlyout {
            date: labelled.date
            onPicked: day => labelled.picked(day)
        }
    }

    field: BaseButton {
        id: button

        parent: labelled
        focus: true
        implicitHeight: 48
        takesReturn: false // it belongs to the dialog around
        text: labelled.text
        Accessible.name: labelled.label + " " + text
        onClicked: flyout.item ? flyout.item.openBelow(button) : flyout.active = true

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
                text: button.text || labelled.placeholder
                color: !button.enabled ? Theme.off : button.text ? Theme.ink : Theme.ink2
            }
            Icon {
                anchors.right: parent.right
                anchors.rightMargin: 10
                anchors.verticalCenter: parent.verticalCenter
                name: "event"
                size: 22
                color: button.enabled ? Theme.ink2 : Theme.off
            }
        }
    }
}
