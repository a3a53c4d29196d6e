import QtQuick
import Vardel.Ui

// The page shown. A tap opens the pages of the job.
BaseButton {
    id: selector

    required property TemplatingPageModel page

    objectName: "pageSelector"
    anchors.fill: parent
    text: page.pageName
    Accessible.role: Accessible.ButtonMenu
    onClicked: flyout.openBelow(selector)

    background: FieldFrame {
        open: flyout.visible
        color: selector.down ? Theme.press : selector.hovered ? Theme.between(Theme.panel, Theme.press) : Theme.panel

        FocusRing { shown: selector.ringed }
    }
    contentItem: Item {
        Rectangle {
            x: 6
            y: 8
            width: 58
            height: parent.height - 16
            radius: 5
            color: Theme.canvas

            PagePicture {
                anchors.fill: parent
                anchors.margins: 2
                image: selector.page.thumbnail
            }
        }
        TextLabel {
            x: 76
            y: Math.round(parent.height / 2) - 21
            width: parent.width - x - 40
            text: selector.text
            strong: true
        }
        TextLabel {
            x: 76
            y: Math.round(parent.height / 2) + 1
            width: parent.width - x - 40
            text: selector.page.pageNote
            size: Theme.fieldSize
            color: Theme.ink2
        }
        Icon {
            anchors.right: parent.right
            anchors.rightMargin: 8
            anchors.verticalCenter: parent.verticalCenter
            name: flyout.visible ? "expand_less" : "expand_more"
            color: Theme.ink2
        }
    }

    PageFlyout {
        id: flyout
        parent: selector
        page: selector.page
    }
}
