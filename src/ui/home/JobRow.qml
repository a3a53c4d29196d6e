import QtQuick
import Vardel.Ui

// One job of the list. Its name has the room that the other columns leave.
Item {
    id: row

    required property int index
    required property string jobId
    required property string name
    required property string reference
    required property string updatedBy
    required property date updatedAt
    required property string status
    required property color statusColor
    required property int pageCount
    required property bool isDirty
    required property bool isInConflict

    required property var columns // left edges: see JobTable
    required property bool narrow
    required property date now
    property bool current: false // reached by keyboard
    readonly property bool wraps: columns.reference < 300 // its name, onto a second line

    signal opened
    signal menuWanted(Item by, var at) // below it, or at a place in it

    function openMenu() { menuWanted(more, null) }

    objectName: "job:" + name
    height: 64

    BaseButton {
        id: ground
        objectName: "jobRow" + row.index
        anchors.fill: parent
        focusPolicy: Qt.NoFocus
        Accessible.name: row.name
        onClicked: if (hold.isTap) row.opened()

        background: Rectangle {
            anchors.fill: parent
            anchors.margins: 3
            radius: Theme.fieldRadius
            color: parent.down ? Theme.press : parent.hovered ? Theme.hover : "transparent"
            border.width: row.current ? 3 : 0
            border.color: Theme.accent
        }
        Item { // with handlers of its own, the button would take right clicks for taps
            anchors.fill: parent

            Hold {
                id: hold
                button: ground
                onHeld: row.menuWanted(ground, point.position)
            }
            RightTap { onClicked: row.menuWanted(ground, point.pressPosition) }
        }
    }
    Row {
        id: names
        x: 24
        height: parent.height
        spacing: 12

        TextLabel {
            width: Math.min(implicitWidth, row.columns.reference - 48 - (notUploaded.visible ? 36 : 0) - (conflict.visible ? conflict.width + 12 : 0))
            height: parent.height
            text: row.name
            size: Theme.nameSize
            strong: true
            wrapMode: row.wraps ? Text.Wrap : Text.NoWrap
            maximumLineCount: 2
        }
        Icon {
            id: notUploaded
            anchors.verticalCenter: parent.verticalCenter
            visible: row.isDirty && !row.isInConflict
            name: "cloud_upload"
            size: 20
            color: Theme.ink2
        }
        Rectangle {
            id: conflict
            anchors.verticalCenter: parent.verticalCenter
            visible: row.isInConflict
            width: row.wraps ? 34 : 106
            height: 28
            radius: 6
            color: Theme.warnSoft

            Icon {
                x: row.wraps ? 8 : 16
                anchors.verticalCenter: parent.verticalCenter
                name: "sync_problem"
                size: 18
                color: Theme.warn
            }
            TextLabel {
                x: 39
                height: parent.height
                visible: !row.wraps
                text: Texts.of("Home_Conflict")
                size: Theme.fieldSize
                strong: true
                color: Theme.warn
            }
        }
    }
    TextLabel {
        x: row.columns.reference
        width: row.columns.updatedBy - x - 16
        height: parent.height
        text: row.reference
    }
    Avatar {
        id: avatar
        x: row.columns.updatedBy
        anchors.verticalCenter: parent.verticalCenter
        visible: name !== "" && x < row.columns.updated
        name: row.updatedBy
    }
    TextLabel {
        x: avatar.x + 42
        width: row.columns.updated - x - 16
        height: parent.height
        visible: !row.narrow
        text: row.updatedBy
    }
    TextLabel {
        x: row.columns.updated
        width: row.columns.status - x - 16
        height: parent.height
        text: Texts.ago(row.updatedAt, row.now)
    }
    StatusTag {
        x: row.columns.status
        width: Math.min(implicitWidth, row.columns.pages - x)
        anchors.verticalCenter: parent.verticalCenter
        visible: text !== ""
        text: row.status
        status: row.statusColor
    }
    TextLabel {
        x: row.columns.pages
        width: row.columns.end - x
        height: parent.height
        horizontalAlignment: Text.AlignRight
        text: row.pageCount
    }
    IconButton {
        id: more
        objectName: "jobMenu" + row.index
        x: parent.width - width - 19
        anchors.verticalCenter: parent.verticalCenter
        focusPolicy: Qt.NoFocus
        icon.name: "more_vert"
        text: Texts.of("Home_Menu_Row")
        onClicked: row.openMenu()
    }
    Rectangle {
        x: 1
        y: parent.height
        width: parent.width - 1
        height: 1
        color: Theme.hair
    }
}
