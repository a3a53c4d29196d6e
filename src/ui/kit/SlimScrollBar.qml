import QtQuick
import QtQuick.Templates as T

// Shows where a long list stands. Use: ScrollBar.vertical: SlimScrollBar {}
T.ScrollBar {
    id: bar

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    padding: 3
    minimumSize: 0.08
    visible: size < 1

    contentItem: Rectangle {
        implicitWidth: 6
        implicitHeight: 6
        radius: 3
        color: bar.pressed ? Theme.ink2 : Theme.off
        opacity: 0.85
    }
}
