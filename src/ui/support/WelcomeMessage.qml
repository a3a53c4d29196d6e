import Vardel.Ui

TextDialog {
    name: "WelcomeMessage"
    height: Math.min(376, room.height)
    onOpened: seen.value = true

    Setting { id: seen; group: "General"; key: "ShowNotWelcomeMessage" }
}
