import QtQuick
import Vardel.Ui

// Tells or asks one thing and closes with the answer.
DialogCard {
    id: prompt

    enum Answer { None, Primary, Secondary }
    property string message
    property string details
    property string secondaryText
    property bool isDangerous: false

    signal answered(int answer)

    function _answer(answer) {
        close()
        answered(answer)
    }
    confirmKind: isDangerous ? PushButton.Danger : PushButton.Primary
    onConfirmed: _answer(MessagePrompt.Primary)
    onCancelled: answered(MessagePrompt.None)

    moreButtons: PushButton {
        objectName: "secondary"
        visible: text !== ""
        text: prompt.secondaryText
        onClicked: prompt._answer(MessagePrompt.Secondary)
    }

    Column {
        width: parent.width
        spacing: 12

        TextLabel {
            objectName: "question"
            width: parent.width
            visible: text !== ""
            text: prompt.message
            wrapMode: Text.Wrap
            elide: Text.ElideNone
            color: Theme.ink2
        }
        TextLabel {
            width: parent.width
            visible: text !== ""
            text: prompt.details
            size: Theme.fieldSize
            wrapMode: Text.Wrap
            elide: Text.ElideNone
            color: Theme.ink2
        }
    }
}
