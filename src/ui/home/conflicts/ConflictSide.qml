import QtQuick
import Vardel.Ui

// One version as a picture below a line that says whose it is.
Item {
    id: side

    required property string title
    required property var version
    property bool isPhoto: false
    property alias preview: preview

    Rectangle {
        anchors.fill: parent
        anchors.topMargin: 29
        radius: Theme.cardRadius
        color: Theme.canvas
    }
    ConflictPreview {
        id: preview
        objectName: "preview"
        anchors.fill: parent
        anchors.topMargin: 29
        visible: !side.isPhoto
        dark: Theme.dark
        picture: side.version.picture
    }
    PagePicture {
        anchors.fill: parent
        anchors.topMargin: 41
        anchors.margins: 12
        visible: side.isPhoto
        image: side.version.photo
        markUps: side.version.markUps
    }
    Rectangle { // what is drawn ends at the round corners
        anchors.fill: parent
        anchors.topMargin: 29 - border.width
        anchors.margins: -border.width
        radius: Theme.cardRadius + border.width
        color: "transparent"
        border.width: 6
        border.color: Theme.panel
    }
    Rectangle {
        anchors.fill: parent
        anchors.topMargin: 29
        radius: Theme.cardRadius
        color: "transparent"
        border.color: Theme.line
    }
    TextLabel {
        objectName: "versionDeleted"
        anchors.centerIn: preview
        visible: side.version.isDeleted
        text: Texts.of("Conflicts_Deleted")
        color: Theme.ink2
    }
    TextLabel {
        id: title
        height: 26
        text: side.title
        strong: true
    }
    TextLabel {
        x: title.width + 8
        width: parent.width - x
        height: 26
        text: side.version.note
        size: Theme.noteSize
        color: Theme.ink2
    }
    IconButton {
        anchors.right: parent.right
        anchors.bottom: parent.bottom
        anchors.margins: 4
        visible: preview.visible && !preview.isFitted
        focusPolicy: Qt.NoFocus
        icon.name: "fit_screen"
        text: Texts.of("Conflicts_Fit")
        onClicked: preview.bestFit()
    }
}
