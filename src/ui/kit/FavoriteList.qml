import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Values that the user keeps at hand; each can be chosen and removed. For the keyboard they are one stop: the arrows go from
// one to the next and to its button.
ListView {
    id: list

    property var rows: [] // of Favorites
    property var _texts: []
    property int _added: -1
    property real _place: 0
    property bool _hasKeys: false // were used since it opened

    signal chosen(var row)
    signal removed(int index)

    implicitWidth: 183
    implicitHeight: Math.max(contentHeight, 54)
    // A new one comes into sight; when one goes, the others stay where they are.
    onRowsChanged: {
        const added = rows.findIndex(row => !_texts.includes(row.text))
        if (added >= 0)
            _added = _texts.length > 0 ? added : 0
        else if (_added < 0)
            _place = contentY
        _texts = rows.map(row => row.text) // a list of C++ itself would change with its owner
        const current = currentIndex
        model = rows
        currentIndex = Math.min(current, rows.length - 1) // not the first again
        Qt.callLater(_settle)
    }
    function showFirst() {
        _added = 0
        Qt.callLater(_settle)
    }
    function _settle() {
        forceLayout()
        if (_added >= 0)
            positionViewAtIndex(_added, ListView.Contain)
        else
            contentY = Math.max(0, Math.min(_place, contentHeight - height))
        _added = -1
    }
    onVisibleChanged: {
        _hasKeys = false
        currentIndex = 0
        if (currentItem)
            currentItem.focus = visible
    }
    Keys.onPressed: event => {
        _hasKeys = true
        event.accepted = false
    }
    activeFocusOnTab: true
    keyNavigationEnabled: true
    highlightMoveDuration: 0
    clip: interactive
    interactive: contentHeight > height
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: SlimScrollBar {}

    TextLabel {
        x: 7
        y: 8
        width: parent.width - 14
        visible: list.rows.length === 0
        text: Texts.of("Keypad_NoFavorites")
        size: Theme.fieldSize
        color: Theme.ink2
        wrapMode: Text.Wrap
    }
    delegate: BaseButton {
        id: favorite

        required property int index
        required property var modelData

        objectName: "favorite" + index
        width: list.width - (list.interactive ? 6 : 0) // beside the scroll bar
        height: 54
        focusPolicy: Qt.NoFocus
        ringed: visualFocus || (activeFocus && list._hasKeys)
        text: modelData.text
        Keys.onRightPressed: remove.forceActiveFocus(Qt.TabFocusReason)
        onClicked: list.chosen(modelData)

        background: Item {
            Rectangle {
                anchors.fill: parent
                anchors.margins: 2
                radius: Theme.fieldRadius
                color: favorite.down ? Theme.press : favorite.hovered ? Theme.hover : "transparent"
                border.width: favorite.ringed ? 3 : 0
                border.color: Theme.accent
            }
            Rectangle {
                x: 7
                y: 53
                width: parent.width - 14
                height: 1
                visible: favorite.index < list.count - 1
                color: Theme.line
            }
        }
        contentItem: Item {
            TextLabel {
                x: 7
                width: parent.width - 56
                height: parent.height
                text: favorite.text
                size: Theme.nameSize
                strong: true
            }
            IconButton {
                id: remove
                objectName: "removeFavorite" + favorite.index
                anchors.right: parent.right
                anchors.rightMargin: 4 // for its focus ring
                anchors.verticalCenter: parent.verticalCenter
                icon.name: "close"
                icon.width: 20
                focusPolicy: Qt.NoFocus
                Keys.onLeftPressed: favorite.forceActiveFocus(Qt.TabFocusReason)
                Accessible.name: Texts.of("Keypad_RemoveFavorite").arg(favorite.text)
                onClicked: list.removed(favorite.index)
            }
        }
    }
}
