import QtQuick
import Vardel.Ui

// Title bars with their notes, small buttons, texts of several lines, stencils and grouped photos.
AppWindow {
    id: gallery

    width: 1600
    height: 1000
    visible: true
    title: "Gallery"

    component Notes: TitleBar {
        id: bar
        property bool isOnline: true

        width: gallery.width
        title: "A-104 – Miller kitchen"
        menus: TitleMenus {
            FlyoutMenu { title: "File"; MenuEntry { text: "Open" } }
            FlyoutMenu { title: "View"; MenuEntry { text: "Angles"; checkable: true } }
        }
        notes: [
            TitleNote { enabled: false; icon.name: "filter_list"; text: "38 of 140 jobs" },
            TitleNote { icon.name: "sync"; text: bar.isOnline ? "Synced 4 min ago" : "Not synced"; down: !bar.isOnline },
            TitleNote {
                enabled: false
                icon.name: bar.isOnline ? "cloud_done" : "cloud_off"
                iconColor: bar.isOnline ? Theme.titleOk : Theme.titleWarn
                text: bar.isOnline ? "Online" : "Offline"
            },
            TitleNote { icon.name: "notifications"; badge: bar.isOnline ? 2 : 0; ringed: !bar.isOnline }
        ]
    }

    Notes {}
    Notes { y: 56; isOnline: false }
    Notes { y: 112; width: 700 }

    Row {
        x: 16; y: 180
        spacing: 12

        Repeater {
            model: 4
            IconButton { required property int index; icon.name: "more_vert"; down: index === 1; enabled: index !== 2; ringed: index === 3 }
        }
        FoldButton { id: folds }
        FoldButton { checked: true }
        FoldButton { enabled: false }
        BusyRing { anchors.verticalCenter: parent.verticalCenter; size: 24 }
        Swatch { anchors.verticalCenter: parent.verticalCenter; stored: "#FF008160" }
        Swatch { anchors.verticalCenter: parent.verticalCenter; stored: "#FFFF0400"; size: 28 }
    }
    Row {
        x: 16; y: 250
        spacing: 16

        InputArea { width: 260; label: "Notes"; text: "Outlet stays where it is.\nScribe along the back wall." }
        InputArea { width: 260; label: "Notes"; placeholder: "What the shop should know"; error: "Too long" }
        InputArea { width: 260; label: "Notes"; text: "Only to read"; enabled: false }
        InputField { width: 260; label: "Search"; clearable: true; text: "Miller"; icon: "search" }
    }
    StencilPicker { x: 16; y: 410; selected: "Flag" }
    GroupedPictures {
        x: 16; y: 540; width: 760; height: 450
        model: samples.photos
        several: true
        onChosen: index => samples.photos.toggle(index)
    }
    Row {
        x: 1000; y: 740
        spacing: 10

        Repeater {
            model: 3
            PictureTile {
                required property int index
                text: "Unit 301"; marks: ["error"]
                down: index === 0; enabled: index !== 1; ringed: index === 2
            }
        }
    }
    HintTip { parent: folds; visible: true; delay: 0; text: "Show more" }
    MessagePrompt {
        anchors.centerIn: null
        x: 1000; y: 540
        modal: false; visible: true
        title: "Reshoot?"; message: "The points differ by 1/8 in."
        confirmText: "Reshoot"; secondaryText: "Keep"
    }
}
