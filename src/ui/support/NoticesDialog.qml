import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// What the makers of the program tell its users just now.
DialogCard {
    id: dialog

    title: Texts.of("Notices_Title")
    cancelText: Texts.of("Button_Close")
    width: Math.min(760, room.width)

    News { id: news }
    Column {
        width: parent.width

        TextLabel {
            objectName: "noNotices"
            visible: news.notices.length === 0
            text: Texts.of("ApplicationNoticeNoNotices")
            color: Theme.ink2
        }
        Repeater {
            model: news.notices

            Column {
                id: notice

                required property var modelData
                required property int index

                width: parent.width
                bottomPadding: 16
                spacing: 4

                Item {
                    width: parent.width
                    height: 13
                    visible: notice.index > 0

                    Rectangle { width: parent.width; height: 1; color: Theme.hair }
                }
                Item {
                    width: parent.width
                    height: title.height

                    TextLabel {
                        id: title
                        width: parent.width - time.width - 16
                        text: notice.modelData.title
                        strong: true
                        wrapMode: Text.Wrap
                        elide: Text.ElideNone
                    }
                    TextLabel {
                        id: time
                        anchors.right: parent.right
                        text: Texts.ago(notice.modelData.time)
                        size: Theme.fieldSize
                        color: Theme.ink2
                    }
                }
                TextLabel {
                    width: parent.width
                    text: notice.modelData.text
                    wrapMode: Text.Wrap
                    elide: Text.ElideNone
                }
            }
        }
    }
}
