import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Tabs with mistakes, rows of lists, places on the screen, facts and what the user keeps.
AppWindow {
    id: gallery

    width: 1300
    height: 600
    visible: true
    title: "Gallery"

    Column {
        x: 16; y: 16; width: 600
        spacing: 16

        SegmentTabs { width: 600; model: ["Job info", "Checklist", "Material", "Notes"]; mistakes: [0, 2]; unavailable: [3] }
        SegmentTabs { width: 600; model: ["Templating", "Nesting"]; activeFocusOnTab: false; Component.onCompleted: forceActiveFocus() }
        Row {
            spacing: 12
            PlaceTile { text: "Left"; place: Qt.rect(4, 14, 8, 26) }
            PlaceTile { text: "Right"; place: Qt.rect(61, 14, 8, 26); chosen: true }
            PlaceTile { text: "Right"; place: Qt.rect(61, 14, 8, 26); ringed: true }
        }
        FactList {
            width: 600
            facts: [{name: "Model", value: "4.2"}, {name: "Serial number", value: "A123"}, {name: "Altitude index", value: "0.012°"}]
        }
    }
    Column {
        x: 660; y: 16; width: 300
        spacing: 4

        ListRow { width: 300; text: "Sinks"; icon.name: "folder"; strong: false }
        ListRow { width: 300; text: "Sink 30 x 16"; note: "Undermount"; icon.name: "star"; chosen: true }
        ListRow { width: 300; text: "Sink 33 x 22"; note: "Drop-in"; icon.name: "star_border"; ringed: true }
        ListRow { width: 300; text: "Farm sink"; note: "Apron front"; icon.name: "star_border"; enabled: false }
        TickBox { text: "Include measured points"; checked: true }
        RadioChoice { text: "This month"; checked: true }
        RadioChoice { text: "This year"; enabled: false }
        Swatch { size: 28; stored: "#FF00FF00" }
    }
    Flyout { // as a SizeFlyout shows what the user keeps
        x: 980; y: 16
        padding: 8
        contentWidth: 280
        contentHeight: 108
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true

        FavoriteList {
            anchors.fill: parent
            rows: [{text: '24" x 18"'}, {text: '33" x 22"'}]
        }
    }
}
