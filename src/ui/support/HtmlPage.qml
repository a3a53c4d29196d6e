import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// A page of text that comes with the program, written in simple HTML. It scrolls by finger, wheel and keys.
Item {
    id: page

    property string name
    property alias scrolled: view.contentY

    objectName: "htmlPage"
    implicitHeight: text.height
    activeFocusOnTab: true
    onNameChanged: view.contentY = 0

    function _scroll(by) { view.contentY = Math.max(0, Math.min(view.contentHeight - height, view.contentY + by)) }
    Keys.onUpPressed: _scroll(-60)
    Keys.onDownPressed: _scroll(60)
    Keys.onPressed: event => {
        event.accepted = event.key === Qt.Key_PageUp || event.key === Qt.Key_PageDown
        if (event.accepted)
            _scroll(event.key === Qt.Key_PageUp ? 60 - height : height - 60)
    }

    FocusRing {
        anchors.margins: -8
        shown: page.activeFocus
    }
    Flickable {
        id: view
        anchors.fill: parent
        contentWidth: width
        contentHeight: text.height
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: SlimScrollBar {}

        Text {
            id: text
            width: view.width - 16
            text: "<style>a { color: " + Theme.accentInk + " } b, h3 { font-weight: 600 }</style>"
                + Texts.page(page.name).replace(/{(\w+)Email}/g, (all, about) => Shell.supportEmail(about))
            textFormat: Text.RichText
            wrapMode: Text.Wrap
            color: Theme.ink
            font.family: "Open Sans"
            font.pixelSize: Theme.bodySize
            onLinkActivated: link => Qt.openUrlExternally(link)

            MouseArea { // only for its cursor: that of a HoverHandler stays as it was when the mouse came
                anchors.fill: parent
                acceptedButtons: Qt.NoButton
                cursorShape: text.hoveredLink ? Qt.PointingHandCursor : Qt.ArrowCursor
            }
        }
    }
}
