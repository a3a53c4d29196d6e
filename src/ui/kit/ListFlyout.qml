import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Choices by name: one, which closes the flyout, or several, headed by a row that takes all or none.
Flyout {
    id: flyout

    property var names: []
    property var chosen: [] // their indexes, in the order in which they were taken
    property bool several: false

    signal picked // by the user

    function _take(index) {
        if (!several) {
            chosen = [index]
            close()
        } else if (index < 0) {
            chosen = chosen.length ? [] : names.map((name, at) => at)
        } else {
            chosen = chosen.includes(index) ? chosen.filter(at => at !== index) : chosen.concat(index)
        }
        picked()
    }

    padding: 6
    onAboutToShow: list.currentIndex = -1
    contentWidth: Math.min(480, names.reduce((most, name) => Math.max(most, 56 + letters.advanceWidth(name)), 240))
    contentHeight: Math.min(list.count * 48 + (several ? 48 : 0), 8 * 48)

    FontMetrics { id: letters; font { family: "Open Sans"; pixelSize: Theme.bodySize; weight: Font.DemiBold } }
    ListView {
        id: list
        objectName: "choices"
        anchors.fill: parent
        model: flyout.names
        focus: true
        activeFocusOnTab: true // one stop: the arrows go from row to row
        currentIndex: -1
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: SlimScrollBar {}

        header: ListRow {
            objectName: "chooseAll"
            width: list.width
            height: flyout.several ? 48 : 0
            visible: flyout.several
            text: Texts.of(flyout.chosen.length ? "Pages_Clear" : "Pages_SelectAll")
            onClicked: flyout._take(-1)
        }
        delegate: ListRow {
            required property int index
            required property string modelData

            objectName: "choice" + index
            width: list.width - (list.contentHeight > list.height ? 10 : 0) // beside the scroll bar
            height: 48
            strong: false
            focusPolicy: Qt.NoFocus
            text: modelData
            chosen: flyout.chosen.includes(index)
            onClicked: flyout._take(index)
        }
    }
}
