import QtQuick
import Vardel.Ui

// What of the photos goes to the cloud, which camera takes them, and how much room they need here.
Column {
    id: page

    Cameras { id: cameras }
    LocalPhotosModel { id: local }
    Setting { id: camera; group: "Photo"; key: "DefaultCameraId" }
    Setting { id: encoding; group: "Photo"; key: "DefaultVideoEncoding" }

    SettingChoice {
        group: "Photo"
        key: "AssetSyncType"
        text: Texts.of("Settings_PhotoSync")
        model: ["None", "Thumbnails", "Originals", "OriginalsAndThumbnails"].map((name, index) => ({name: Texts.of("AssetSyncType_" + name), value: index}))
    }
    SettingLine {
        text: Texts.of("Settings_Camera")

        ChoiceField {
            objectName: "camera"
            width: 264
            enabled: count > 0
            placeholder: Texts.of(count > 0 ? "Settings_ChooseCamera" : "Settings_NoCamera")
            combo.Accessible.name: parent.parent.text
            model: cameras.all
            textRole: "name"
            currentIndex: cameras.all.findIndex(each => each.id === camera.value)
            onActivated: index => camera.value = cameras.all[index].id
        }
    }
    SettingLine {
        text: Texts.of("Settings_PictureSize")

        ChoiceField {
            readonly property var _offered: cameras.resolutions(camera.value ?? "")

            objectName: "pictureSize"
            width: 264
            enabled: count > 0
            combo.Accessible.name: parent.parent.text
            model: _offered
            textRole: "name"
            currentIndex: cameras.resolutionIndex(camera.value ?? "", encoding.value ?? {})
            onActivated: index => encoding.value = _offered[index].encoding
        }
    }
    SettingLine {
        last: true
        text: Texts.of("Settings_LocalPhotos")
        note: local.error || local.summary
        noteColor: local.error ? Theme.err : Theme.ink2

        PushButton {
            objectName: "deletePhotos"
            kind: PushButton.Danger
            enabled: local.canRemove
            text: Texts.of("Button_Delete")
            onClicked: ask.open()
        }
    }
    MessagePrompt {
        id: ask
        title: Texts.of("PhotoSettings_DeletePromptTitle")
        message: Texts.of("PhotoSettings_DeletePromptMessage")
        confirmKind: PushButton.Danger
        confirmText: Texts.of("Button_Delete")
        onAnswered: answer => { if (answer === MessagePrompt.Primary) local.remove() }
    }
}
