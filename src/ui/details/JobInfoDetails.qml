import QtQuick
import Vardel.Ui

// The job itself and where it is at the left, who it is for at the right.
Row {
    id: page

    required property JobDetailsModel model

    readonly property var _info: model.info.fieldsOf("")
    readonly property real _half: (width - spacing) / 2

    spacing: 40

    Column {
        width: page._half
        spacing: 16

        Row {
            spacing: 16

            InputField {
                objectName: "detailsName"
                width: page._half - reference.width - 16
                label: Texts.of("JobDialog_Name")
                text: page.model.name
                error: page.model.isNamed ? "" : Texts.of("Details_NameRequired")
                onEdited: page.model.name = text
                onEditingFinished: page.model.checkName()
            }
            InputField {
                id: reference
                objectName: "detailsReference"
                width: 160
                label: Texts.of("JobDialog_Reference")
                text: page.model.reference
                error: page.model.isNamed ? "" : " "
                onEdited: page.model.reference = text
                onEditingFinished: page.model.checkName()
            }
        }
        GrowingArea {
            objectName: "detailsDescription"
            width: parent.width
            label: Texts.of("JobDialog_Description")
            text: page.model.description
            onEdited: page.model.description = text
        }
        DetailsFlow {
            width: parent.width
            fields: page._info.filter(field => field.look === "DetailsAddress")
        }
    }
    Column {
        width: page._half
        spacing: 16

        DetailsFlow { width: parent.width; fields: page.model.account.fieldsOf("") }
        DetailsFlow { width: parent.width; fields: page._info.filter(field => field.look !== "DetailsAddress") }
        TextLabel {
            height: 32
            text: page.model.customer.label
            strong: true
        }
        DetailsFlow { width: parent.width; fields: page.model.customer.fieldsOf("") }
    }
}
