import QtQuick
import QtQuick.Templates as T
import Vardel.Ui

// Which jobs the list shows. Closing stores the choice, Escape leaves it as it was.
DialogCard {
    id: dialog

    required property JobFilters model
    property int _dates

    title: Texts.of("JobFilter_Title")
    width: Math.min(1080, room.width)
    scrolls: false // each column does
    implicitHeight: 676
    cancelText: ""
    confirmText: Texts.of("Button_Close")
    onConfirmed: {
        model.save({
            dates: _dates, firstDay: firstDay.date, lastDay: lastDay.date, statuses: statuses.chosen(), people: people.chosen()
        })
        close()
    }
    Component.onCompleted: {
        _dates = model.dates
        firstDay.date = model.firstDay
        lastDay.date = model.lastDay
        statuses.entries = [...model.statuses] // as they are now, whatever comes while the user chooses
        people.entries = [...model.people]
    }

    leftButtons: PushButton {
        objectName: "resetFilters"
        kind: PushButton.Quiet
        icon.name: "restart_alt"
        text: Texts.of("JobFilter_Reset")
        onClicked: {
            dialog._dates = dialog.model.dateChoices[0].id
            statuses.choose(() => true)
            people.choose(person => person.isMe)
        }
    }

    component FilterColumn: Item {
        id: filterColumn

        property string title
        default property alias rows: rows.data
        property alias view: view

        height: parent.height

        TextLabel {
            text: filterColumn.title
            size: Theme.fieldSize
            strong: true
            color: Theme.ink2
        }
        Flickable {
            id: view
            x: -8
            y: 24
            width: parent.width + 26
            height: parent.height - y
            leftMargin: 8
            contentWidth: filterColumn.width
            contentHeight: rows.height
            interactive: contentHeight > height
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            T.ScrollBar.vertical: SlimScrollBar {}

            Column {
                id: rows
                width: parent.width
            }
        }
    }
    component Choices: FilterColumn {
        id: choices

        property var entries: []
        property Component mark: null

        function chosen() { return entries.map((entry, i) => ({id: entry.id, isChosen: boxes.itemAt(i).checked})) }
        function choose(isWanted) {
            for (let i = 0; i < boxes.count; ++i)
                boxes.itemAt(i).checked = isWanted(entries[i])
            all.checked = entries.every(isWanted)
        }

        TickBox {
            id: all
            objectName: "all" + choices.objectName
            text: Texts.of("JobFilter_All")
            checked: choices.entries.every(entry => entry.isChosen)
            onToggled: choices.choose(() => checked)
        }
        Repeater {
            id: boxes
            model: choices.entries

            TickBox {
                id: box

                required property var modelData

                objectName: "filter:" + modelData.name
                width: parent.width
                checked: modelData.isChosen
                Accessible.name: modelData.name
                onToggled: all.checked = false

                Rectangle {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: !!box.modelData.color
                    width: 12
                    height: 12
                    radius: 3
                    color: box.modelData.color ?? "transparent"
                }
                Avatar {
                    visible: !box.modelData.color
                    name: box.modelData.name
                }
                TextLabel {
                    anchors.verticalCenter: parent.verticalCenter
                    width: Math.min(implicitWidth, box.width - (box.modelData.color ? 62 : 120))
                    text: box.modelData.name
                }
                TextLabel {
                    anchors.verticalCenter: parent.verticalCenter
                    visible: box.modelData.isMe ?? false
                    text: Texts.of("JobFilter_Me")
                    size: Theme.noteSize
                    color: Theme.ink2
                }
            }
        }
    }
    component Divider: Rectangle {
        width: 1
        height: parent.height
        color: Theme.hair
    }

    Row {
        width: parent.width
        height: parent.height
        spacing: 32

        FilterColumn {
            id: dates

            readonly property var choices: dialog.model.dateChoices
            readonly property bool isRange: dialog._dates === choices[choices.length - 1].id

            title: Texts.of("JobFilter_Dates")
            width: 212
            view.onContentHeightChanged: if (isRange) view.contentY = Math.max(0, view.contentHeight - view.height)

            Repeater {
                model: dates.choices

                RadioChoice {
                    required property var modelData

                    objectName: "dates" + modelData.id
                    width: parent.width
                    text: modelData.name
                    checked: dialog._dates === modelData.id
                    onToggled: dialog._dates = modelData.id
                }
            }
            DateField {
                id: firstDay
                objectName: "firstDay"
                width: parent.width
                visible: dates.isRange
                label: Texts.of("JobFilter_First")
                onPicked: day => date = day
            }
            Item {
                width: 1
                height: 8
                visible: dates.isRange
            }
            DateField {
                id: lastDay
                objectName: "lastDay"
                width: parent.width
                visible: dates.isRange
                label: Texts.of("JobFilter_Last")
                onPicked: day => date = day
            }
        }
        Divider {}
        Choices {
            id: statuses
            objectName: "Statuses"
            title: Texts.of("JobFilter_Statuses")
            width: (parent.width - dates.width - 130) * 0.48
        }
        Divider {}
        Choices {
            id: people
            objectName: "People"
            title: Texts.of("JobFilter_People")
            width: parent.width - dates.width - 130 - statuses.width
        }
    }
}
