import Vardel.Ui

ChoiceField {
    required property DetailsField detail

    label: detail.label
    placeholder: Texts.of("Details_Choose")
    model: detail.choices
    textRole: "name"
    currentIndex: model.findIndex(choice => choice.id === detail.value)
    onActivated: index => detail.value = model[index].id
}
