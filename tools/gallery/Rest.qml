import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What the other pages of the gallery lack: title bar, tabs, rows, small buttons, long texts, stencils, facts.
AppWindow {
    id: gallery

    width: 1300
    height: 1000
    visible: true
    title: "Gallery"

    TitleBar {
        width: parent.width
        title: "A-104 - Miller kitchen"
        menus: TitleMenus {
            FlyoutMenu {
                title: "File"
                MenuEntry { text: "Save page"; icon.name: "image"; shortcut: "Ctrl+S" }
                MenuLine {}
                FlyoutMenu { title: "Labels"; icon: "qr_code_2"; MenuEntry { text: "Countertop" } }
            }
            FlyoutMenu { title: "Laser"; enabled: false }
        }
        notes: [
            TitleNote { icon.name: "cloud_done"; iconColor: Theme.titleOk; text: "Saved" },
            TitleNote { icon.name: "notifications"; badge: 3 },
            TitleNote { icon.name: "cloud_off"; iconColor: Theme.titleWarn; text: "Offline"; ringed: true }
        ]
    }
    Column {
        x: 16; y: 64; width: 600
        spacing: 16

        SegmentTabs { width: 600; model: ["Job info", "Checklist", "Material", "Notes"]; mistakes: [0, 2]; unavailable: [3] }
        SegmentTabs { width: 600; model: ["Templating", "Nesting"]; activeFocusOnTab: false; Component.onCompleted: forceActiveFocus() }
        Row {
            spacing: 12
            IconButton { icon.name: "more_vert"; text: "More" }
            IconButton { icon.name: "more_vert"; text: "More"; down: true }
            IconButton { icon.name: "more_vert"; text: "More"; enabled: false }
            IconButton { id: ringed; icon.name: "more_vert"; text: "More"; ringed: true }
            BusyRing { anchors.verticalCenter: parent.verticalCenter }
            Repeater {
                model: ["J Moss", "L Ortiz", "R Adeyemi"]
                Avatar { required property string modelData; anchors.verticalCenter: parent.verticalCenter; name: modelData }
            }
        }
        HintTip { parent: ringed; text: "More"; delay: 0; closePolicy: T.Popup.NoAutoClose; visible: true }
        Item { width: 1; height: 24 }
        Row {
            spacing: 12
            InputArea { width: 192; label: "Notes"; text: "The wall bows out by a finger's width in the middle. Bring the long level, and scribe the splash on site." }
            InputArea { width: 192; label: "Steps"; placeholder: "What you did"; error: "Say a little more" }
            InputArea { width: 192; label: "Notes"; text: "None"; enabled: false }
        }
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
    StencilPicker { x: 16; y: 840 }
    Column {
        x: 660; y: 64; width: 300
        spacing: 4

        ListRow { width: 300; text: "Sinks"; icon.name: "folder"; strong: false }
        ListRow { width: 300; text: "Sink 30 x 16"; note: "Undermount"; icon.name: "star"; chosen: true }
        ListRow { width: 300; text: "Sink 33 x 22"; note: "Drop-in"; icon.name: "star_border"; ringed: true }
        ListRow { width: 300; text: "Farm sink"; note: "Apron front"; icon.name: "star_border"; enabled: false }
        TickBox { text: "With measured points"; checked: true }
        RadioChoice { text: "This month"; checked: true }
        RadioChoice { text: "This year"; enabled: false }
        Swatch { size: 28; stored: "#FF00FF00" }
    }
    Flyout { // as a SizeFlyout shows what the user keeps
        x: 980; y: 64
        padding: 8
        contentWidth: 280
        contentHeight: 108
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true

        FavoriteList {
            anchors.fill: parent
            rows: [{text: '24" x 18"'}, {text: '33" x 22"'}]
        }
    }
    MessagePrompt {
        anchors.centerIn: null
        x: 660; y: 580
        modal: false; visible: true
        title: "Store the changes?"
        message: "The page was changed here and elsewhere."
        details: "Kitchen (P1)"
        secondaryText: "Don't save"
        confirmText: "Save"
    }
}
