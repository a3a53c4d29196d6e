import QtMultimedia
import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Takes photos: the live picture, the page that the next ones belong to, and those taken so far.
DialogCard {
    id: dialog

    required property PhotoCapture model

    title: Texts.of("CapturePhotosDialogTitle")
    note: [model.camera.cameraName, model.camera.resolution].filter(text => text).join(" · ")
    width: room.width
    height: room.height
    scrolls: false
    cancelText: ""
    confirmText: Texts.of("Command_Done")
    confirmKind: PushButton.Normal // the main one takes the photo
    confirmEnabled: model.canClose
    cancelEnabled: model.canClose
    onConfirmed: close()
    onOpened: model.camera.picture = output.videoSink

    Item {
        width: parent.width
        height: dialog.middleRoom

        Item {
            id: stage
            width: parent.width - side.width - 16
            height: parent.height

            Rectangle {
                anchors.fill: parent
                radius: Theme.tileRadius
                color: Theme.alt
            }
            VideoOutput {
                id: output
                objectName: "cameraPicture"
                anchors.fill: parent
                fillMode: VideoOutput.PreserveAspectFit
                visible: !dialog.model.title

                SequentialAnimation {
                    id: flash
                    NumberAnimation { target: output; property: "opacity"; from: 1; to: 0.5; duration: 250 }
                    NumberAnimation { target: output; property: "opacity"; from: 0.5; to: 1; duration: 250 }
                }
                Connections {
                    target: dialog.model
                    function onShot() { flash.restart() }
                }
            }
            Column {
                objectName: "cameraInfo"
                anchors.centerIn: parent
                width: Math.min(440, parent.width - 32)
                visible: dialog.model.title !== ""
                spacing: 12

                BusyRing {
                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: dialog.model.isBusy
                    size: 40
                }
                Icon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: !dialog.model.isBusy
                    name: "no_photography"
                    size: 48
                    color: Theme.ink2
                }
                TextLabel {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    text: dialog.model.title
                    size: Theme.nameSize
                    strong: true
                    wrapMode: Text.Wrap
                }
                TextLabel {
                    width: parent.width
                    horizontalAlignment: Text.AlignHCenter
                    visible: text
                    text: dialog.model.hint
                    color: Theme.ink2
                    wrapMode: Text.Wrap
                    elide: Text.ElideNone
                }
            }
            Rectangle { // over the picture: why a shot was not taken
                objectName: "shotFailure"
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 16 }
                width: failure.implicitWidth + 24
                height: 40
                visible: !dialog.model.title && dialog.model.hint
                radius: Theme.fieldRadius
                color: Theme.panel

                TextLabel {
                    id: failure
                    anchors.centerIn: parent
                    text: dialog.model.hint
                    color: Theme.err
                }
            }
        }
        Item {
            id: side
            anchors.right: parent.right
            width: Math.min(264, parent.width * 0.3)
            height: parent.height

            PhotoPageField {
                id: pageField
                width: parent.width
                model: dialog.model.page
            }
            ListView {
                objectName: "takenPhotos"
                anchors { top: pageField.bottom; topMargin: 16; bottom: shutter.top; bottomMargin: 16 }
                width: parent.width + 12 // for the scroll bar
                spacing: 8
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                model: dialog.model.photos
                onCountChanged: Qt.callLater(positionViewAtEnd)
                T.ScrollBar.vertical: SlimScrollBar {}

                delegate: Rectangle {
                    required property var modelData

                    width: ListView.view.width - 12
                    height: width * 3 / 4
                    radius: Theme.fieldRadius
                    color: Theme.alt

                    PagePicture {
                        anchors.fill: parent
                        image: parent.modelData
                        radius: parent.radius
                    }
                }
            }
            PushButton {
                id: shutter
                objectName: "takePhoto"
                anchors.bottom: parent.bottom
                width: parent.width
                height: 64
                visible: !dialog.model.title
                enabled: dialog.model.canShoot
                kind: PushButton.Primary
                icon.name: "photo_camera"
                text: Texts.of("Camera_Take")
                onClicked: dialog.model.shoot()
            }
        }
    }
}
