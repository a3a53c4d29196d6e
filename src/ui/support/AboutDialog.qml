import QtQuick
import Vardel.Ui

// Which program this is, who works with it, and whom to write to.
DialogCard {
    id: dialog

    title: Texts.of("About_Title")
    cancelText: Texts.of("Button_Close")

    Column {
        width: parent.width
        spacing: 16

        Row {
            spacing: 16

            Image {
                source: "qrc:/desktop/vardel.svg"
                sourceSize: Qt.size(64, 64)
            }
            Column {
                anchors.verticalCenter: parent.verticalCenter

                TextLabel { text: "Vardel"; size: Theme.titleSize; strong: true }
                TextLabel { objectName: "aboutVersion"; text: Texts.of("BuildNumberFormat").arg(Qt.application.version); color: Theme.ink2 }
            }
        }
        Column {
            width: parent.width

            Repeater {
                model: [["About_User", Shell.userName], ["About_Company", Shell.companyName]]

                Row {
                    required property var modelData

                    TextLabel { width: 120; height: 48; text: Texts.of(parent.modelData[0]); color: Theme.ink2 }
                    TextLabel { height: 48; text: parent.modelData[1] }
                }
            }
            Repeater {
                model: ["Training", "Service", "Tech"]

                Item {
                    id: contact

                    required property string modelData
                    readonly property string _address: Shell.supportEmail(modelData)

                    width: parent.width
                    height: 48

                    TextLabel { width: 120; height: 48; text: Texts.of("About_" + contact.modelData); color: Theme.ink2 }
                    PushButton {
                        x: 100 // its text is in line with the others
                        kind: PushButton.Quiet
                        text: contact._address
                        onClicked: Qt.openUrlExternally("mailto:" + contact._address)
                    }
                }
            }
        }
        TextLabel {
            width: parent.width
            text: Texts.of("About_Legal")
            size: Theme.fieldSize
            color: Theme.ink2
            wrapMode: Text.Wrap
        }
    }
}
