import Vardel.Ui

InputField {
    required property DetailsField detail

    label: detail.label
    placeholder: detail.placeholder
    text: detail.value
    maximumLength: detail.maxLength
    inputMethodHints: detail.inputHints
    error: detail.error
    onEdited: detail.value = text
    onEditingFinished: detail.check()
}
