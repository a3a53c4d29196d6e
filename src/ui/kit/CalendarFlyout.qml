import QtQuick
import Vardel.Ui

// A month whose days can be chosen; that closes it. The arrow keys go from day to day, Page Up and Page Down from
// month to month.
Flyout {
    id: flyout

    property date date // the chosen one; an invalid one is none

    signal picked(date day) // at noon

    readonly property var _locale: Qt.locale("en_US")
    property date _day: new Date() // the one that the keys have reached; its month is shown
    property bool _byKeys: false

    // At noon: where summer time begins at midnight, that day has none.
    function _dayAt(year, month, day) { return new Date(year, month, day, 12) }
    function _reach(months, days) {
        const year = _day.getFullYear(), month = _day.getMonth() + months
        _day = _dayAt(year, month, Math.min(_day.getDate(), _dayAt(year, month + 1, 0).getDate()) + days)
    }
    function _isSame(a, b) { return a.toDateString() === b.toDateString() }
    function _pick(day) {
        close()
        picked(day)
    }

    padding: 8
    contentWidth: 7 * 48
    contentHeight: 48 + 28 + 6 * 48
    onAboutToShow: {
        _day = isNaN(date) ? new Date() : date
        _byKeys = false
    }

    TextLabel {
        objectName: "month"
        x: 12
        width: parent.width - 112
        height: 48
        text: flyout._day.toLocaleDateString(flyout._locale, "MMMM yyyy")
        strong: true
    }
    Row {
        anchors.right: parent.right

        IconButton {
            objectName: "earlierMonth"
            icon.name: "chevron_left"
            text: Texts.of("Calendar_Earlier")
            onClicked: flyout._reach(-1, 0)
        }
        IconButton {
            objectName: "laterMonth"
            icon.name: "chevron_right"
            text: Texts.of("Calendar_Later")
            onClicked: flyout._reach(1, 0)
        }
    }
    Repeater {
        model: 7

        TextLabel {
            x: index * 48
            y: 48
            width: 48
            height: 28
            horizontalAlignment: Text.AlignHCenter
            text: flyout._locale.dayName((flyout._locale.firstDayOfWeek + index) % 7, Locale.ShortFormat)
            size: Theme.labelSize
            color: Theme.ink2
        }
    }
    FocusScope {
        id: days

        readonly property date first: {
            const year = flyout._day.getFullYear(), month = flyout._day.getMonth()
            return flyout._dayAt(year, month, 1 - (flyout._dayAt(year, month, 1).getDay() - flyout._locale.firstDayOfWeek + 7) % 7)
        }

        objectName: "days"
        y: 76
        width: parent.width
        height: 6 * 48
        focus: true
        activeFocusOnTab: true
        Accessible.name: flyout._day.toLocaleDateString(flyout._locale, "MMMM d, yyyy")
        Keys.onPressed: event => {
            const steps = {
                [Qt.Key_Left]: [0, -1], [Qt.Key_Right]: [0, 1], [Qt.Key_Up]: [0, -7], [Qt.Key_Down]: [0, 7],
                [Qt.Key_PageUp]: [-1, 0], [Qt.Key_PageDown]: [1, 0]
            }
            const step = steps[event.key]
            const takes = [Qt.Key_Return, Qt.Key_Enter, Qt.Key_Space].includes(event.key)
            event.accepted = !!step || takes
            if (step) {
                flyout._byKeys = true
                flyout._reach(...step)
            } else if (takes && !event.isAutoRepeat) {
                flyout._pick(flyout._dayAt(flyout._day.getFullYear(), flyout._day.getMonth(), flyout._day.getDate()))
            }
        }

        Repeater {
            model: 42

            BaseButton {
                id: day

                required property int index
                readonly property date date: flyout._dayAt(days.first.getFullYear(), days.first.getMonth(), days.first.getDate() + index)
                readonly property bool chosen: flyout._isSame(date, flyout.date)
                readonly property bool today: flyout._isSame(date, new Date())

                objectName: "day" + (date.getMonth() === flyout._day.getMonth() ? date.getDate() : "Outside" + index)
                x: index % 7 * 48
                y: Math.floor(index / 7) * 48
                width: 48
                height: 48
                focusPolicy: Qt.NoFocus
                ringed: flyout._byKeys && days.activeFocus && flyout._isSame(date, flyout._day)
                text: date.getDate()
                onClicked: flyout._pick(date)

                background: Item {
                    Rectangle {
                        anchors.fill: parent
                        anchors.margins: 3
                        radius: Theme.fieldRadius
                        color: day.down ? Theme.press : day.chosen ? Theme.soft : day.hovered ? Theme.hover : "transparent"
                        border.width: day.ringed ? 3 : day.chosen ? 2 : day.today ? 1 : 0
                        border.color: day.ringed || day.chosen ? Theme.accent : Theme.edge
                    }
                }
                contentItem: TextLabel {
                    horizontalAlignment: Text.AlignHCenter
                    text: day.text
                    strong: day.chosen || day.today
                    color: day.chosen ? Theme.accentInk : day.date.getMonth() === flyout._day.getMonth() ? Theme.ink : Theme.off
                }
            }
        }
    }
}
