import QtQuick
import Vardel.Ui

// Height and width, and the sizes that the user keeps.
Row {
    id: row

    required property DetailsField detail

    function _set(part, value) { detail.setPart(part, value) }

    spacing: 8

    NumberField {
        id: high
        objectName: row.detail.objectName + ".height"
        width: Math.floor((row.width - 64) / 2)
        label: Texts.of("Details_HeightOf").arg(row.detail.label)
        kind: KeypadModel.Length
        value: row.detail.value.height
        error: row.detail.error
        onEdited: value => row._set("height", value)
        onClosed: row.detail.check()
    }
    NumberField {
        objectName: row.detail.objectName + ".width"
        width: high.width
        label: Texts.of("Details_Width")
        kind: KeypadModel.Length
        value: row.detail.value.width
        error: row.detail.error ? " " : ""
        onEdited: value => row._set("width", value)
        onClosed: row.detail.check()
    }
    IconButton {
        id: star
        objectName: row.detail.objectName + ".sizes"
        y: 24
        icon.name: "star_border"
        text: Texts.of("Details_Sizes")
        onClicked: {
            kept.addSize(row.detail.value.width, row.detail.value.height)
            flyout.item ? flyout.item.openBelow(star) : flyout.active = true
        }

        Loader {
            id: flyout
            active: false
            asynchronous: true
            onLoaded: item.openBelow(star)
            sourceComponent: SizeFlyout {
                favorites: kept
                onChosen: (width, height) => {
                    row._set("width", width)
                    row._set("height", height)
                }
                onClosed: row.detail.check()
            }
        }
    }
    Favorites {
        id: kept
        key: row.detail.favoritesKey
        form: Favorites.Sizes
    }
}
