import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Edge styles and colours to choose, and lists that put one style in the place of another.
AppWindow {
    id: gallery

    width: 1300
    height: 1000
    visible: true
    title: "Gallery"

    readonly property var styles: [
        { id: 1, name: "Backsplash", color: "#FFFF0400" }, { id: 2, name: "Unfinished", color: "#FFFF3F00" },
        { id: 3, name: "Appliance", color: "#FFFFFF00" }, { id: 4, name: "Eased And Polished", color: "#FF00FF00" },
        { id: 7, name: "Demi Bullnose", color: "#FF008160" }, { id: 17, name: "Cut Out - No Offset", color: "#FF810000" }]

    component Rows: ListModel {
        ListElement { styleOf: 21; name: "Pencil polish"; color: "#FF1F9E3A"; styleId: 4; styleName: ""; included: true }
        ListElement { styleOf: 22; name: "Raw, against the wall"; color: "#FFD93025"; styleId: 2; styleName: ""; included: true }
        ListElement { styleOf: 23; name: "No longer offered here"; color: "#FF7A1F1F"; styleId: 14; styleName: "Black"; included: true }
        ListElement { styleOf: 24; name: "Notes"; color: "#FF8E99A3"; styleId: 1; styleName: ""; included: false }
    }

    StyleMapList {
        x: 16; y: 16; width: 712
        model: Rows {}
        choices: gallery.styles
        heading: "Layer"
        leftOut: "Not imported"
    }
    StyleMapList {
        x: 16; y: 290; width: 712
        model: Rows { Component.onCompleted: remove(3) }
        choices: gallery.styles
        keeps: true
    }
    EdgeStyleGrid {
        x: 760; y: 16
        styles: gallery.styles
        picked: [4]
        onChosen: id => picked = [id]
    }
    EdgeStyleCheckFlyout {
        x: 760; y: 230
        modal: false; closePolicy: T.Popup.NoAutoClose; visible: true
        title: "Finished edges"
        styles: gallery.styles
        picked: [3, 7]
    }
    ColorPicker { id: colors; x: 16; y: 540; selected: "#FE2712" }
    Repeater {
        model: [2, 6, 12, 24]
        PenPreview {
            required property int modelData
            required property int index
            x: 290; y: 550 + index * 50
            penSize: modelData
            penColor: colors.selected
        }
    }
}
