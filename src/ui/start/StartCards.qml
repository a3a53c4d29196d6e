import QtQuick
import Vardel.Ui

// The cards and toasts of the start page.
FocusScope {
    id: cards

    required property StartPage page
    readonly property StartPageModel model: page.model
    readonly property real _belowName: page.corner.y + 350

    focus: true

    component Card: Loader { // made when it is needed first
        required property int card
        readonly property bool isWanted: cards.model.card === card

        function begin() { if (isWanted) active = true }

        x: cards.page.cardX
        active: false
        asynchronous: true
        focus: visible
        visible: isWanted && status === Loader.Ready
        onIsWantedChanged: begin()
        Component.onCompleted: begin()
    }
    Card {
        y: item ? Math.min(cards.page.isUpright ? cards._belowName : (parent.height - item.height) / 2, item.highest) : 0
        card: StartPageModel.SignInCard
        sourceComponent: SignInCard { model: cards.model }
    }
    Card {
        y: cards.page.isUpright ? cards._belowName : cards.page.corner.y + 31
        card: StartPageModel.ErrorCard
        sourceComponent: StartErrorCard { model: cards.model }
    }
    ToastStack {
        x: cards.page.isUpright ? cards.page.cardX : Math.min(cards.page.versionX, cards.page.cardX - width - 16)
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 24
        toasts: cards.model.toasts
    }
}
