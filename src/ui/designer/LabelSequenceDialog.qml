import QtQuick
import Vardel.Ui

// Prefix, next number and total of numbered labels, typed or taken from the pieces on the page.
DialogCard {
    id: dialog

    required property CommandInput input

    title: Texts.of("Sequence_Title")
    confirmText: Texts.of("Command_Done")
    confirmEnabled: !sequence.isCounting && sequence.isValid(current.text, total.text)
    onAboutToShow: {
        sequence.begin(input)
        prefix.input.forceActiveFocus()
        prefix.selectAll()
    }
    onConfirmed: {
        sequence.store(prefix.text, current.text, total.text)
        close()
    }

    LabelSequence {
        id: sequence
        onFilled: (before, next, last) => {
            prefix.text = before
            current.text = next
            total.text = last
        }
        onCounted: (pageName, pieces) => {
            if (pageName)
                prefix.text = pageName
            current.text = 1
            total.text = pieces
        }
    }
    leftButtons: PushButton {
        objectName: "countPieces"
        kind: PushButton.Quiet
        enabled: !sequence.isCounting
        icon.name: "pin"
        text: Texts.of("Sequence_Fill")
        onClicked: sequence.countPieces()
    }

    Column {
        width: parent.width
        spacing: 16

        InputField {
            id: prefix
            objectName: "sequencePrefix"
            width: parent.width
            label: Texts.of("Sequence_Prefix")
        }
        Row {
            spacing: 16

            InputField {
                id: current
                objectName: "sequenceCurrent"
                width: (dialog.availableWidth - 16) / 2
                inputMethodHints: Qt.ImhDigitsOnly
                label: Texts.of("Sequence_Current")
            }
            InputField {
                id: total
                objectName: "sequenceTotal"
                width: current.width
                inputMethodHints: Qt.ImhDigitsOnly
                label: Texts.of("Sequence_Total")
            }
        }
    }
}
