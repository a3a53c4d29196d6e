import Vardel.Ui

TextDialog {
    name: "WelcomeMessage"
    onOpened: seen.value = true

    Setting { id: seen; group: "General"; key: "ShowNotWelcomeMessage" }
}
