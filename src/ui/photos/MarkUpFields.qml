import QtQuick
import Vardel.Ui

// What sets the tool in use while a photo is marked up.
Row {
    id: fields

    required property MarkUpModel model

    readonly property var _settings: model.settings
    readonly property int _mode: _settings.markupMode
    readonly property bool _draws: _mode === MarkUpModel.Pen || _mode === MarkUpModel.Highlight

    visible: model.isRunning
    spacing: 8

    component InkField: MarkUpSizeField {
        id: ink
        property int mode

        visible: fields._mode === mode
        settings: fields._settings
        unit: " " + Texts.of("PhotoMarkupPenSizeUnit")
    }
    component SideField: MarkUpSizeField {
        visible: fields._mode === MarkUpModel.Stencil
        settings: fields._settings
        unit: " " + Texts.of("PhotoMarkupStencilSizeUnit")
        from: 50
        to: 2000
    }

    InkField {
        mode: MarkUpModel.Pen
        caption: Texts.of("PhotoMarkUpMode_Pen")
        colorKey: "markupPenColor"
        sizeKey: "markupPenSize"
        from: 1
        to: 12
        preview: PenPreview { penColor: fields._settings.markupPenColor; penSize: fields._settings.markupPenSize }
    }
    InkField {
        mode: MarkUpModel.Highlight
        caption: Texts.of("PhotoMarkUpMode_Highlight")
        colorKey: "markupHighlightColor"
        sizeKey: "markupHighlightSize"
        from: 12
        to: 36
        preview: PenPreview {
            opacity: 0.4 // as on photos
            penColor: fields._settings.markupHighlightColor
            penSize: fields._settings.markupHighlightSize
        }
    }
    InkField {
        mode: MarkUpModel.Text
        caption: Texts.of("PhotoMarkUpMode_Text")
        colorKey: "markupTextColor"
        sizeKey: "markupTextSize"
        from: 4
        to: 36
        preview: Text {
            text: Texts.of("PhotoMarkup_Sample")
            color: fields._settings.markupTextColor
            font { family: "Open Sans"; weight: Font.DemiBold; pixelSize: fields._settings.markupTextSize }
        }
    }
    InkField {
        mode: MarkUpModel.Arrow
        caption: Texts.of("PhotoMarkUpMode_Arrow")
        colorKey: "markupArrowColor"
        sizeKey: "markupArrowSize"
        from: 4
        to: 20
        preview: Item {
            implicitWidth: 160
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width
                height: fields._settings.markupArrowSize
                radius: height / 2
                color: fields._settings.markupArrowColor
            }
        }
    }
    ValueField {
        id: stencil
        objectName: "markupStencilName"
        visible: fields._mode === MarkUpModel.Stencil
        width: 172
        caption: Texts.of("PhotoMarkUpMode_Stencil")
        text: (Stencils.all.find(each => each.name === fields._settings.markupStencilName) ?? Stencils.all[0]).text
        icon.name: "expand_more"
        open: pictures.visible
        onClicked: pictures.openBelow(stencil)

        Flyout {
            id: pictures
            parent: stencil
            contentWidth: picker.width
            contentHeight: picker.height

            StencilPicker {
                id: picker
                onPicked: name => {
                    pictures.close()
                    fields._settings.markupStencilName = name
                }
                Binding { target: picker; property: "selected"; value: fields._settings.markupStencilName }
            }
        }
    }
    SideField { caption: Texts.of("PhotoMarkup_Width"); sizeKey: "markupStencilWidth" }
    SideField { caption: Texts.of("PhotoMarkup_Height"); sizeKey: "markupStencilHeight" }
    Toggle {
        objectName: "markupShapeDetection"
        visible: fields._draws
        height: 56
        leftPadding: 8
        rightPadding: 8
        text: Texts.of("PhotoMarkup_Shapes")
        checked: fields._settings.markupShapeDetection
        onToggled: fields._settings.markupShapeDetection = checked
    }
    Toggle {
        objectName: "markupSinglePhotoView"
        height: 56
        leftPadding: 8
        rightPadding: 8
        text: Texts.of("PhotoMarkup_TwoColumns")
        checked: !fields._settings.markupSinglePhotoView
        onToggled: fields._settings.markupSinglePhotoView = !checked
    }
}
