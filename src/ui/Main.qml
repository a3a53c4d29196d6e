import QtQuick
import QtQuick.Controls

ApplicationWindow {
    visible: true
    width: 1600
    height: 1000
    title: "Vardel"
}
