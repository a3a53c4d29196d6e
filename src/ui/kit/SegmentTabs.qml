import QtQuick

// Tabs in a trough; the current one is raised. Left and Right change it.
FocusScope {
    id: tabs

    property var model: [] // texts
    property int currentIndex: 0
    property bool onBar: false // else on a dialog
    property var mistakes: [] // indices of tabs that hold a mistake
    property var unavailable: [] // indices of tabs that cannot be chosen

    signal chosen(int index) // by the user

    readonly property bool visualFocus: activeFocus // a click never brings it
    readonly property color _trough: Theme.dark && !onBar ? Theme.bar : Theme.barHi

    implicitWidth: model.length * 124 + 8
    implicitHeight: 48
    activeFocusOnTab: true
    Accessible.role: Accessible.PageTabList

    function choose(index) {
        if (index < 0 || index >= model.length || index === currentIndex || unavailable.includes(index))
            return
        currentIndex = index
        chosen(index)
    }
    Keys.onLeftPressed: choose(currentIndex - 1)
    Keys.onRightPressed: choose(currentIndex + 1)

    Rectangle {
        anchors.fill: parent
        radius: Theme.tileRadius
        color: tabs._trough

        FocusRing { shown: tabs.visualFocus; controlRadius: parent.radius }
    }
    Repeater {
        model: tabs.model

        BaseButton {
            id: tab

            required property int index
            required property string modelData
            readonly property bool current: index === tabs.currentIndex

            objectName: "tab" + index
            x: 4 + index * width
            width: (tabs.width - 8) / tabs.model.length
            height: tabs.height
            enabled: !tabs.unavailable.includes(index)
            focusPolicy: Qt.NoFocus
            text: modelData
            Accessible.role: Accessible.PageTab
            onClicked: tabs.choose(index)

            background: Item {
                Rectangle {
                    anchors.fill: parent
                    anchors.topMargin: 4
                    anchors.bottomMargin: 4
                    visible: tab.current || tab.down || (tab.hovered && tab.enabled)
                    radius: Theme.fieldRadius
                    color: tab.current ? Theme.panel : tab.down ? Theme.press : Theme.between(tabs._trough, tabs.onBar ? Theme.bar : Theme.panel)
                    border.width: tab.current ? 1 : 0
                    border.color: Theme.lift
                }
            }
            contentItem: Item {
                readonly property bool wrong: tabs.mistakes.includes(tab.index)

                TextLabel {
                    id: name
                    anchors.verticalCenter: parent.verticalCenter
                    x: Math.max(4, (parent.width - width - (parent.wrong ? 26 : 0)) / 2)
                    width: Math.min(implicitWidth, parent.width - 8 - (parent.wrong ? 18 : 0))
                    text: tab.text
                    strong: tab.current
                    color: !tab.enabled ? Theme.off : tab.current ? Theme.ink : Theme.ink2
                }
                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    x: Math.min(name.x + name.width + 8, parent.width - 22) // closer where the tab is narrow
                    visible: parent.wrong
                    name: "error"
                    size: 18
                    color: Theme.err
                }
            }
        }
    }
}
