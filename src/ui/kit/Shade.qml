import QtQuick

// Lies under whatever is open over a page and takes all that misses it. Each finger counts by itself: a thumb that
// rests here holds up none of the others, as it would under a modal popup.
Rectangle {
    id: shade

    property bool isDialog: false // leaves the window's title bar free

    color: isDialog ? Theme.scrim : "transparent"

    Item {
        y: shade.isDialog ? Theme.titleBarHeight : 0
        width: parent.width
        height: parent.height - y

        Shield { acceptedButtons: Qt.AllButtons }
        MultiPointTouchArea {
            anchors.fill: parent
            mouseEnabled: false
        }
    }
}
