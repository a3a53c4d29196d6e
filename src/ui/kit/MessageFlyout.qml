import QtQuick

// Says beside a field what is wrong with it.
Flyout {
    id: flyout

    property string title
    property string message

    padding: 16
    contentWidth: 288

    Column {
        width: flyout.availableWidth
        spacing: 4

        TextLabel {
            width: parent.width
            text: flyout.title
            strong: true
        }
        TextLabel {
            width: parent.width
            text: flyout.message
            size: Theme.noteSize
            color: Theme.ink2
            wrapMode: Text.Wrap
            elide: Text.ElideNone
        }
    }
}
