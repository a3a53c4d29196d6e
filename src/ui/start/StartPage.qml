import QtQuick
import Vardel.Ui

// A piece of a drawing with the program's name on it, what is going on, and a card when the user is needed.
Rectangle {
    id: page

    required property StartPageModel model
    required property bool isSeen
    readonly property alias versionX: version.x

    signal completed

    // Held upright it has no room for cards beside the name: they stand below it.
    readonly property bool isUpright: width < 852 && height > 870
    // The corner of the countertop that all else is placed by. It gives way when the window is small.
    readonly property real cardX: isUpright ? (width - 472) / 2 : Math.max(Math.min(width - 24 - 472, 356), width * 0.91 - 472) // clear of the name
    readonly property point corner: Qt.point(isUpright ? cardX - 144 : Math.max(-120, Math.min(233, cardX - 505)), Math.min(389, height - (isUpright ? 1050 : 480)))

    color: Theme.title
    clip: true

    Rectangle {
        y: page.corner.y - 293
        width: parent.width
        height: parent.height - y
        color: "#27323A"
    }
    Image {
        x: 5
        y: page.corner.y - 295
        width: page.width
        height: 4
        source: "qrc:/icons/dash.svg"
        fillMode: Image.Tile
        horizontalAlignment: Image.AlignLeft
    }
    Rectangle {
        x: page.corner.x + 181
        y: page.corner.y - 243
        width: 348
        height: 192
        radius: 32
        color: Theme.title
        border.width: 3
        border.color: "#4A5963"
    }
    Rectangle {
        x: page.corner.x - 2
        y: page.corner.y - 2
        width: page.width - x + 100
        height: page.height - y + 100
        radius: 72
        color: Theme.title
        border.width: 5
        border.color: "#5FA8F5"
    }

    MouseArea { // there is no title bar to move the window by
        id: handle
        property point at
        anchors.fill: parent
        onPressed: mouse => at = Qt.point(mouse.x, mouse.y)
        onPositionChanged: mouse => {
            if (Math.abs(mouse.x - at.x) + Math.abs(mouse.y - at.y) > 6)
                WindowPlace.drag(handle)
        }
    }

    Logo {
        x: page.corner.x + 144
        y: page.corner.y + 225
        size: 70
    }
    TextLabel {
        x: page.corner.x + 235
        y: page.corner.y + 203
        text: "Vardel"
        size: 72
        strong: true
        color: Theme.titleInk
    }
    TextLabel {
        id: version
        x: page.corner.x + 241
        y: page.corner.y + 305
        text: page.model.version
        color: Theme.titleInk2
    }
    Rectangle { // a label stuck on the name
        x: page.corner.x + 428
        y: page.corner.y + 180
        width: mark.implicitWidth + 28
        height: 36
        visible: mark.text !== ""
        radius: 4
        rotation: 6
        color: "#F2B84B"

        TextLabel {
            id: mark
            objectName: "cloudMark"
            anchors.centerIn: parent
            text: page.model.mark
            strong: true
            color: Theme.title
        }
    }
    TextLabel {
        x: version.x
        y: page.corner.y + 382
        text: page.model.progressText
        color: Theme.titleInk
    }
    Rectangle {
        id: track
        x: version.x
        y: page.corner.y + 415
        width: 420
        height: 8
        radius: 4
        visible: page.model.progressText !== ""
        color: Theme.titleHi
        Accessible.role: Accessible.ProgressBar

        Rectangle {
            id: part
            readonly property bool known: page.model.progress >= 0
            width: known ? Math.max(8, track.width * page.model.progress) : 160
            height: 8
            radius: 4
            color: "#5FA8F5"

            SequentialAnimation on x {
                running: track.visible && !part.known
                loops: Animation.Infinite
                NumberAnimation { from: 0; to: 260; duration: 900; easing.type: Easing.InOutSine }
                NumberAnimation { from: 260; to: 0; duration: 900; easing.type: Easing.InOutSine }
            }
        }
    }

    Loader { // what the user needs here comes after the first frame
        anchors.fill: parent
        active: page.isSeen
        asynchronous: true
        focus: true
        onLoaded: page.completed()
        Component.onCompleted: setSource("StartCards.qml", {page: page})
    }
}
