import QtQuick

// Shows one of its LazyParts: the current one, once it is there.
Item {
    property int current: 0
    property Item shown: null
    property bool isLive: false // parts are made between frames; before, with what they belong to
    property bool isLeaving: false // soon the parts go
    property bool isCleared: false // the parts have gone

    implicitHeight: shown ? shown.height : 0
    Component.onCompleted: isLive = true
}
