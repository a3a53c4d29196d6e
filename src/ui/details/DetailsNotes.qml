import QtQuick
import Vardel.Ui

// One line high, and more as it fills
InputArea {
    required property DetailsField detail

    implicitHeight: 24 + Math.max(48, Math.min(input.contentHeight + 24, 136)) + (error ? 24 : 0)
    label: detail.label
    placeholder: detail.placeholder
    text: detail.value
    error: detail.error
    onEdited: {
        const tooMuch = text.length - detail.maxLength
        if (tooMuch > 0)
            input.remove(input.cursorPosition - tooMuch, input.cursorPosition)
        detail.value = text
    }
    onEditingFinished: detail.check()
}
