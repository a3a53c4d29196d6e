import Vardel.Ui

NumberField {
    required property DetailsField detail

    label: detail.label
    decimals: 0
    value: detail.value
    error: detail.error
    onEdited: value => detail.value = value
    onClosed: detail.check()
}
