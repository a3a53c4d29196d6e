import QtQuick

// A line of text in the theme's ink. Give it a width, and what does not fit ends in an ellipsis.
Text {
    property int size: Theme.bodySize
    property bool strong: false

    color: enabled ? Theme.ink : Theme.off
    font.family: "Open Sans"
    font.pixelSize: size
    font.weight: strong ? Font.DemiBold : Font.Normal
    textFormat: Text.PlainText
    elide: Text.ElideRight
    verticalAlignment: Text.AlignVCenter
}
