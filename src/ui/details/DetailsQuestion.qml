import QtQuick
import Vardel.Ui

// A question beside the button that asks it.
Flyout {
    id: flyout

    property string title
    property string message
    property string cancelText: Texts.of("Button_Cancel")
    property string confirmText
    property int confirmKind: PushButton.Normal

    signal confirmed

    padding: 20
    contentWidth: 340

    Column {
        width: 340
        spacing: 12

        TextLabel {
            width: parent.width
            text: flyout.title
            size: Theme.nameSize
            strong: true
        }
        TextLabel {
            width: parent.width
            text: flyout.message
            wrapMode: Text.Wrap
            color: Theme.ink2
        }
        Row {
            anchors.right: parent.right
            spacing: 12

            PushButton {
                objectName: "questionCancel"
                focus: true
                text: flyout.cancelText
                onClicked: flyout.close()
            }
            PushButton {
                objectName: "questionConfirm"
                kind: flyout.confirmKind
                text: flyout.confirmText
                onClicked: {
                    flyout.close()
                    flyout.confirmed()
                }
            }
        }
    }
}
