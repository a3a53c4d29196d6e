import QtQuick
import Vardel.Ui

// How the photos are listed, for the command bar.
Row {
    id: bar

    required property PhotosPageModel page

    spacing: 8

    Setting { id: order; group: "Photo"; key: "SortPhotosBy" }
    Setting { id: grouping; group: "Photo"; key: "GroupPhotosBy" }
    Setting { id: severalSetting; group: "Photo"; key: "MultiSelect" }

    ValueChoice {
        objectName: "sortPhotos"
        width: 176
        caption: Texts.of("SortPhotosBy")
        names: bar.page.orders
        index: order.value ?? 0
        onPicked: index => order.value = index
    }
    ValueChoice {
        objectName: "groupPhotos"
        width: 116
        caption: Texts.of("GroupPhotosBy")
        names: bar.page.groupings
        index: grouping.value ?? 0
        onPicked: index => grouping.value = index
    }
    TickBox {
        objectName: "severalPhotos"
        height: 56
        rightPadding: 8
        text: Texts.of("Photos_Several")
        checked: severalSetting.value ?? false
        onToggled: severalSetting.value = checked
    }
    SelectAllButton {
        objectName: "selectAllPhotos"
        height: 56
        leftPadding: 12
        rightPadding: 12
        enabled: severalSetting.value ?? false
        opacity: enabled ? 1 : 0 // keeps its room, so that nothing moves under the finger
        clears: bar.page.photos?.count > 0 && bar.page.photos.pickedCount === bar.page.photos.count
        onClicked: bar.page.selectAll()
    }
}
