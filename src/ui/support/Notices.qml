import QtQuick
import Vardel.Ui

// What the makers of the program tell its users just now.
DialogCard {
    id: dialog

    title: Texts.of("Notices_Title")
    cancelText: Texts.of("Button_Close")
    width: Math.min(760, room.width)

    readonly property var _icons: ({Maintenance: "build", Urgent: "error", Software: "system_update_alt"}) // by type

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

                    Icon {
                        objectName: "noticeIcon" + notice.index
                        name: dialog._icons[notice.modelData.type] ?? "info"
                        color: notice.modelData.type === "Urgent" ? Theme.err : Theme.ink2
                    }
                    TextLabel {
                        id: title
                        x: 36
                        width: parent.width - x - time.width - 16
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
                    x: 36
                    width: parent.width - x
                    text: notice.modelData.text
                    wrapMode: Text.Wrap
                    elide: Text.ElideNone
                }
            }
        }
    }
}
