import QtQuick
import Vardel.Ui

// Every control in its states.
Window {
    id: gallery

    width: 800
    height: 1000
    visible: true
    color: Theme.canvas
    title: "Gallery"

    component Heading: TextLabel {
        size: Theme.labelSize
        strong: true
        color: Theme.ink2
    }
    component Ground: Rectangle {
        width: 86
        height: 70
        radius: 12
        color: Theme.bar
    }
    component Column5: Item {
        id: states
        property string label
        default property alias cells: holder.data
        width: gallery.width

        Heading { x: 16; anchors.verticalCenter: parent.verticalCenter; text: states.label }
        Item { id: holder; x: 72; height: parent.height }
    }

    Repeater {
        model: ["Normal", "Pressed", "Checked", "Disabled", "Focused"]
        Heading { x: 72 + index * 98; y: 10; text: modelData }
    }
    Column5 {
        label: "Tile"; y: 32; height: 70
        Repeater {
            model: 5
            Ground {
                x: index * 98
                Tile {
                    x: 3; y: 3
                    icon.name: "radius"; text: "Fillet"
                    down: index === 1; chosen: index === 2; enabled: index !== 3; ringed: index === 4
                }
            }
        }
    }
    Ground { x: 268; y: 110; Tile { x: 3; y: 3; icon.name: "line"; text: "Running"; running: true } }
    Ground { x: 268; y: 188; Tile { x: 3; y: 3; icon.name: "bolt"; text: "Toggle"; checkable: true; checked: true } }
    Repeater {
        model: [["Primary", "Create", PushButton.Primary], ["Normal", "Cancel", PushButton.Normal], ["Danger", "Delete", PushButton.Danger]]
        Column5 {
            id: row
            required property int index
            required property var modelData
            label: modelData[0]; y: 106 + index * 56; height: 48
            Repeater {
                model: [0, 1, 3, 4]
                PushButton {
                    required property int modelData
                    x: modelData * 98; width: 86
                    text: row.modelData[1]; kind: row.modelData[2]
                    down: modelData === 1; enabled: modelData !== 3; ringed: modelData === 4
                }
            }
        }
    }
    Column5 {
        label: "Key"; y: 274; height: 52
        Repeater {
            model: 5
            KeyButton {
                x: index * 98; width: 86; height: 52
                text: index === 2 ? "" : "7"; icon.name: index === 2 ? "keyboard_return" : ""
                kind: index === 2 ? KeyButton.Enter : KeyButton.Digit
                down: index === 1; enabled: index !== 3; ringed: index === 4
            }
        }
    }
    Column5 {
        label: "Choice"; y: 332; height: 48
        Repeater {
            model: 5
            Item {
                x: index * 98
                TickBox { down: index === 1; checked: index > 1; enabled: index !== 3; ringed: index === 4 }
                RadioChoice { x: 44; down: index === 1; checked: index > 1; enabled: index !== 3; ringed: index === 4 }
            }
        }
    }
    Column5 {
        label: "Switch"; y: 374; height: 48
        Repeater {
            model: [0, 2, 3, 4]
            Toggle { x: modelData * 98; checked: modelData === 2 || modelData === 4; enabled: modelData !== 3; ringed: modelData === 4 }
        }
    }

    AngleDial { x: 676 - 104; y: 110 - 104; size: 208; degrees: 45; onPicked: angle => degrees = angle }
    Heading { x: 572; y: 239; text: "Error" }
    TickBox { x: 626; y: 223; wrong: true }
    RadioChoice { x: 670; y: 223; wrong: true }
    TextLabel { x: 572; y: 286; text: "Sending pages, 3 of 5"; size: Theme.fieldSize }
    ProgressTrack { x: 572; y: 314; width: 208; value: 0.6 }
    PushButton { x: 572; y: 346; text: "Sync"; icon.name: "sync" }
    PushButton { x: 687; y: 346; text: "Help"; kind: PushButton.Quiet }

    Repeater {
        model: 4
        Item {
            x: 16 + index * 194; y: 424
            InputField {
                width: 182
                text: index === 2 ? "" : "Miller kitchen"; placeholder: "Name"
                error: index === 2 ? " " : ""; enabled: index !== 3
                Component.onCompleted: if (index === 1) input.forceActiveFocus()
            }
            ValueField {
                y: 56; width: 182
                caption: "Length"; text: index === 2 ? "1200 in" : "25 1/2 in"
                error: index === 2 ? "Length, at most 999 in" : ""; open: index === 1; enabled: index !== 3
            }
            ChoiceField {
                y: 120; width: 182
                model: ["Templated", "Approved"]; currentIndex: index === 2 ? -1 : 0; placeholder: "Choose a status"
                error: index === 2 ? " " : ""; enabled: index !== 3
                Component.onCompleted: if (index === 1) combo.down = true
            }
        }
    }
    SegmentTabs { x: 16; y: 604; width: 344; model: ["Templating", "Nesting", "Photos"] }
    StatusTag { x: 376; y: 612; text: "Templated"; status: "#2F7FE0" }
    StatusTag { x: 502; y: 612; text: "To template"; status: "#D98200" }
    StatusTag { x: 639; y: 612; text: "On hold"; status: "#7A858F" }

    Card {
        x: 20; y: 670; width: 200; height: 312
        Column {
            x: 4; y: 6; width: parent.width - 8
            MenuEntry { width: parent.width; text: "Edit"; icon.name: "edit" }
            MenuEntry { width: parent.width; text: "Duplicate"; icon.name: "content_copy"; down: true }
            MenuEntry { width: parent.width; text: "Export"; icon.name: "file_download"; enabled: false }
            MenuLine { width: parent.width }
            MenuEntry { width: parent.width; text: "Dimensions"; checkable: true; checked: true }
            MenuEntry { width: parent.width; text: "Angles"; checkable: true }
            MenuLine { width: parent.width }
            MenuEntry { width: parent.width; text: "Delete"; icon.name: "delete"; danger: true }
        }
    }
    ToastCard { x: 240; y: 670; width: 270; kind: Toasts.Success; title: "Page saved"; synopsis: "Kitchen.dxf" }
    ToastCard { x: 240; y: 753; width: 270; kind: Toasts.Information; title: "Laser found"; synopsis: "Truck 2 laser" }
    ToastCard { x: 240; y: 835; width: 270; kind: Toasts.Warning; title: "Open shape"; synopsis: "Gap of 1/8 in" }
    ToastCard { x: 240; y: 918; width: 270; kind: Toasts.Error; title: "Not saved"; synopsis: "Disk is full" }

    Rectangle {
        x: 530; y: 670; width: 250; height: 156
        radius: Theme.dialogRadius; color: Theme.panel; border.color: Theme.lift
        TextLabel { x: 18; y: 15; text: "Delete job?"; size: Theme.titleSize; strong: true }
        TextLabel { x: 18; y: 54; text: "Miller kitchen, 3 pages"; size: Theme.noteSize; color: Theme.ink2 }
        PushButton { x: 17; y: 90; width: 92; text: "Cancel" }
        PushButton { x: 120; y: 90; width: 112; text: "Delete"; kind: PushButton.Danger }
    }
    Card {
        x: 530; y: 836; width: 250; height: 148; floating: false
        Repeater {
            model: [["L Ortiz", "Okafor island"], ["J Moss", "Hartley bath"], ["R Adeyemi", "Petrov kitchen"]]
            ListRow {
                x: 4; y: 4 + index * 47; width: 242; height: 46
                text: modelData[1]; down: index === 1; chosen: index === 2
                leading: Avatar { name: modelData[0] }
            }
        }
    }
}
