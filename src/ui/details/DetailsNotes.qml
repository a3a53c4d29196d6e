import Vardel.Ui

GrowingArea {
    required property DetailsField detail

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
