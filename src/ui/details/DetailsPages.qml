import QtQuick
import Vardel.Ui

// Pages of the job
TagField {
    id: field

    required property DetailsField detail

    objectName: detail.objectName + ".pages"
    label: detail.label
    addText: Texts.of("Details_ChoosePages")
    tags: detail.value.map(id => detail.choices.find(page => page.id === id)).filter(page => page)
    onRemoved: id => detail.value = detail.value.filter(each => each !== id)
    onAdding: beside => {
        flyout.beside = beside
        flyout.item ? flyout.open() : flyout.active = true
    }

    Loader {
        id: flyout

        property Item beside

        function open() {
            item.model.show(field.detail)
            item.openBelow(beside)
        }
        active: false
        asynchronous: true
        onLoaded: open()
        sourceComponent: PickPagesFlyout { model: DetailsPagePicker {} }
    }
}
