import QtQuick
import Vardel.Ui

// Turns the page while the command for that runs. Each time the slider is let go the page stays as it lies, and the
// slider begins anew.
Card {
    id: card

    required property TemplatingPageModel page

    objectName: "turnPage"
    height: 52
    visible: page.isTurning
    onVisibleChanged: slider.value = 0

    Shield {}
    TurnSlider {
        id: slider
        objectName: "turnSlider"
        x: 12
        y: 2
        width: degrees.x - x - 4
        Accessible.name: Texts.of("RotatePageCommand")
        onMoved: card.page.turn(value)
        onPressedChanged: {
            if (pressed)
                return
            card.page.endTurn()
            value = 0
        }
    }
    TextLabel {
        id: degrees
        objectName: "turnDegrees"
        x: parent.width - width - 14
        width: 52
        height: parent.height
        horizontalAlignment: Text.AlignRight
        text: slider.value + "°"
        strong: true
    }
}
