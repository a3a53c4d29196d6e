import QtQuick
import Vardel.Ui

// Edge styles of the job, and the name of the one that counts most: a tap on a style takes its name.
Row {
    id: row

    required property DetailsField detail

    spacing: 16

    TagField {
        id: field
        objectName: row.detail.objectName + ".styles"
        width: Math.floor((row.width - row.spacing) * 0.56)
        label: row.detail.label
        addText: Texts.of("Details_ChooseStyles")
        marked: name.text
        tags: row.detail.value.styles.map(id => row.detail.choices.find(style => style.id === id))
        onRemoved: id => row.detail.setPart("styles", row.detail.value.styles.filter(each => each !== id))
        onTapped: style => row.detail.setPart("primary", style.name)
        onAdding: beside => {
            flyout.beside = beside
            flyout.item ? flyout.open() : flyout.active = true
        }

        Loader {
            id: flyout

            property Item beside

            function open() {
                item.picked = row.detail.value.styles
                item.openBelow(beside)
            }
            active: false
            asynchronous: true
            onLoaded: open()
            sourceComponent: EdgeStyleCheckFlyout {
                styles: row.detail.choices
                onChanged: row.detail.setPart("styles", picked)
            }
        }
    }
    InputField {
        id: name
        objectName: row.detail.objectName + ".primary"
        width: row.width - field.width - row.spacing
        label: row.detail.nameLabel
        placeholder: row.detail.placeholder
        text: row.detail.value.primary
        maximumLength: row.detail.maxLength
        onEdited: row.detail.setPart("primary", text)
    }
}
