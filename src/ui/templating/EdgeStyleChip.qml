import QtQuick
import Vardel.Ui

// The edge style that new edges get. A tap offers the others.
Chip {
    id: chip

    required property TemplatingPageModel page

    objectName: "edgeStyle"
    implicitWidth: 236
    visible: page.canTemplate
    Accessible.name: title.text + " " + page.edgeStyle.name
    onClicked: flyout.open()

    Swatch {
        x: 12
        anchors.verticalCenter: parent.verticalCenter
        size: 28
        stored: chip.page.edgeStyle.color
    }
    TextLabel {
        id: title
        x: 50
        y: 5
        text: Texts.of(chip.page.edgeStyle.isReference ? "Page_ReferenceStyle" : "Page_EdgeStyle")
        size: Theme.labelSize
        color: Theme.ink2
    }
    TextLabel {
        x: 50
        y: 24
        width: parent.width - x - 30
        text: chip.page.edgeStyle.name
        size: Theme.noteSize
        strong: true
    }
    Icon {
        anchors.right: parent.right
        anchors.rightMargin: 6
        anchors.verticalCenter: parent.verticalCenter
        name: flyout.visible ? "expand_less" : "expand_more"
        size: 20
        color: Theme.ink2
    }

    EdgeStyleFlyout {
        id: flyout
        parent: chip
        page: chip.page
    }
}
