import Vardel.Ui

// Lets the user pick the photos to delete.
PickPicturesDialog { confirmKind: PushButton.Danger }
