import QtQuick
import Vardel.Ui

// What a drop-in looks like.
Rectangle {
    property alias image: picture.image

    radius: Theme.tileRadius
    color: Theme.canvas
    border.color: Theme.line

    PagePicture {
        id: picture
        anchors.fill: parent
        anchors.margins: 24
    }
}
