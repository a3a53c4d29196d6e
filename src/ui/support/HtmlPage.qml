import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// A page of text that comes with the program, written in simple HTML. It scrolls by finger, wheel and keys.
Flickable {
    id: page

    property string name

    objectName: "htmlPage"

    implicitHeight: 440
    contentWidth: width
    contentHeight: text.height
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    activeFocusOnTab: true
    T.ScrollBar.vertical: SlimScrollBar {}
    onNameChanged: contentY = 0

    function _scroll(by) { contentY = Math.max(0, Math.min(contentHeight - height, contentY + by)) }
    Keys.onUpPressed: _scroll(-60)
    Keys.onDownPressed: _scroll(60)
    Keys.onPressed: event => {
        event.accepted = event.key === Qt.Key_PageUp || event.key === Qt.Key_PageDown
        if (event.accepted)
            _scroll(event.key === Qt.Key_PageUp ? 60 - height : height - 60)
    }

    Text {
        id: text
        width: page.width - 16
        text: "<style>a { color: " + Theme.accentInk + " }</style>" + Texts.page(page.name)
        textFormat: Text.RichText
        wrapMode: Text.Wrap
        color: Theme.ink
        font.family: "Open Sans"
        font.pixelSize: Theme.bodySize
        onLinkActivated: link => Qt.openUrlExternally(link)
    }
    Rectangle { // the keyboard's focus
        y: page.contentY
        width: page.width
        height: page.height
        visible: page.activeFocus
        radius: Theme.fieldRadius
        color: "transparent"
        border.width: 3
        border.color: Theme.accent
    }
}
