import QtQuick
import QtQuick.Templates as T

// Parts the entries of a FlyoutMenu.
T.MenuSeparator {
    implicitWidth: 100
    implicitHeight: 1
    leftPadding: 9
    rightPadding: 9
    contentItem: Rectangle { color: Theme.line }
}
