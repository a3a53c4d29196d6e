import QtQuick

// The program's mark, for dark grounds.
Image {
    property int size: 16

    width: size
    height: Math.round(size * 0.88)
    source: "qrc:/icons/logo.svg"
    sourceSize: Qt.size(width, height)
}
