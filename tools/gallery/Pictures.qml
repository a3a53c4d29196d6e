import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What is chosen by its picture, and an assistant.
AppWindow {
    id: gallery

    width: 1600
    height: 1000
    visible: true
    title: "Gallery"

    PickPicturesDialog {
        anchors.centerIn: null
        x: 16; y: 16
        modal: false; visible: true
        model: samples.slabs
    }
    PickPagesFlyout {
        x: 650; y: 16
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        model: samples.pages
    }
    AssistantDialog {
        anchors.centerIn: null
        x: 16; y: 560
        modal: false; visible: true
        name: "Import"
        onFinished: at = 0

        AssistantStep {
            title: "Layers"
            isReady: include.checked
            TickBox { id: include; text: "COUNTER_EDGE"; checked: true }
        }
        AssistantStep {
            title: "Units"
            ChoiceField { width: parent.width; label: "Unit"; model: ["Inches", "Centimeters"] }
        }
    }
    Column {
        x: 1250; y: 16
        spacing: 16

        PhotoPageField { width: 300; model: samples.photoPage }
        PhotoPageField { width: 300; model: samples.photoPage; enabled: false }
        PictureField { width: 300; text: "Layout 1"; note: "For production" }
        AvatarStack { names: ["J Moss", "L Ortiz", "R Adeyemi", "Ada Stone"]; colors: ["", "#A7194B"] }
        PenPreview { penColor: "#A7194B"; penSize: 6 }
    }
    MessageFlyout {
        x: 650; y: 640
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        title: "Name missing"; message: "A job needs a name or a reference."
    }
    ListFlyout {
        x: 990; y: 640
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        several: true; names: ["To template", "Templated", "Approved"]; chosen: [1]
    }
    PictureGrid {
        x: 1250; y: 390; columns: 1
        model: samples.layouts
    }
}
