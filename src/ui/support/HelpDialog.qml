import QtQuick
import Vardel.Ui

// How the program is used. It covers the page, so whoever does what it says closes it in between: it opens again where
// it was closed.
DialogCard {
    id: dialog

    readonly property var _pages: ["GettingStarted", "Dashboard", "Templating", "Layout", "Hardware"]

    title: Texts.of("Help_Title")
    cancelText: Texts.of("Button_Close")
    width: Math.min(1080, room.width)
    height: Math.min(732, room.height)
    scrolls: false
    onAboutToShow: {
        tabs.currentIndex = Dialogs.helpPlace.x
        html.scrolled = Dialogs.helpPlace.y
    }
    onAboutToHide: Dialogs.helpPlace = Qt.point(tabs.currentIndex, html.scrolled)

    top: SegmentTabs {
        id: tabs
        objectName: "helpTabs"
        width: dialog.availableWidth
        model: dialog._pages.map(name => Texts.of("Help_" + name))
    }
    leftButtons: PushButton {
        objectName: "support"
        kind: PushButton.Quiet
        icon.name: "support_agent"
        text: Texts.of("Support_Title")
        onClicked: {
            dialog.close()
            Dialogs.open("SupportDialog") // the log tells of the first dialog only
        }
    }

    HtmlPage {
        id: html
        anchors.fill: parent
        name: dialog._pages[tabs.currentIndex]
    }
}
