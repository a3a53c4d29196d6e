import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// The stone of new slabs: one of those that the layout knows, or another one.
Row {
    id: fields

    required property SlabChoice model
    default property alias options: own.data // below the fields

    objectName: "slabFields"
    spacing: 24

    Favorites { id: sizes; key: "slabSize" }
    ListView {
        id: list
        objectName: "slabProducts"
        width: 200
        height: Math.max(180, column.height)
        visible: count > 0
        model: fields.model.products
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}

        delegate: ListRow {
            id: row

            required property var modelData
            required property int index

            objectName: "slabProduct" + (index + 1)
            width: list.width
            height: 56
            text: modelData.name
            note: modelData.size
            chosen: modelData.chosen
            ticked: false
            onClicked: fields.model.choose(modelData.id)
            trailing: IconButton {
                objectName: "removeProduct" + (row.index + 1)
                icon.name: "delete"
                text: Texts.of("SlabProductMessageBox_Title_RemoveSlab")
                onClicked: fields.model.remove(row.modelData.id)
            }
        }
    }
    Column {
        id: column
        width: parent.width - x
        spacing: 12

        readonly property real _half: (width - 12) / 2
        readonly property real _third: (width - 24) / 3

        Row {
            spacing: 12

            InputField {
                objectName: "slabName"
                width: column._half
                label: Texts.of("Slab_Name")
                placeholder: Texts.of("Slab_NameExample")
                text: fields.model.name
                onTextChanged: fields.model.name = text
                isFirst: true
            }
            ChoiceField {
                objectName: "slabMaterial"
                width: column._half
                label: Texts.of("Slab_Material")
                model: fields.model.materials
                currentIndex: fields.model.material
                onActivated: index => fields.model.material = index
            }
        }
        Row {
            spacing: 12

            ChoiceField {
                objectName: "slabThickness"
                width: column._third
                label: Texts.of("Slab_Thickness")
                model: fields.model.thicknesses
                currentIndex: fields.model.thickness
                onActivated: index => fields.model.thickness = index
            }
            NumberField {
                objectName: "slabWidth"
                width: column._third
                label: Texts.of("Slab_Width")
                kind: KeypadModel.Length
                favorites: sizes
                value: fields.model.width
                error: fields.model.widthError
                onEdited: value => fields.model.width = value
            }
            NumberField {
                objectName: "slabHeight"
                width: column._third
                label: Texts.of("Slab_Height")
                kind: KeypadModel.Length
                favorites: sizes
                value: fields.model.height
                error: fields.model.heightError
                onEdited: value => fields.model.height = value
            }
        }
        NumberField {
            objectName: "slabFreeThickness"
            width: column._third
            visible: fields.model.isThicknessFree
            label: Texts.of("Slab_ThicknessInCm")
            kind: KeypadModel.Length
            unitType: 1 // whatever the user's
            value: fields.model.freeThickness
            onEdited: value => fields.model.freeThickness = value
        }
        Column {
            id: own
            width: parent.width
        }
    }
}
