import QtQuick
import QtQuick.Templates as T

// Names a thing under the resting mouse; touch never sees it.
T.ToolTip {
    id: tip

    x: parent ? (parent.width - width) / 2 : 0
    y: parent ? parent.height + 6 : 0
    implicitWidth: contentWidth + 24
    implicitHeight: contentHeight + 14
    margins: 8
    padding: 7
    leftPadding: 12
    rightPadding: 12
    delay: 700
    closePolicy: T.Popup.CloseOnEscape | T.Popup.CloseOnPressOutsideParent | T.Popup.CloseOnReleaseOutsideParent

    contentItem: TextLabel {
        text: tip.text
        size: Theme.fieldSize
        color: Theme.titleInk
    }
    background: Rectangle {
        radius: Theme.fieldRadius
        color: Theme.title
        border.width: Theme.dark ? 1 : 0
        border.color: Theme.lift
    }
    enter: Transition { NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.menuFade } }
}
