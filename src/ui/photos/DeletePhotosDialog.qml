import Vardel.Ui

// Lets the user pick the photos to delete.
PickPagesDialog { confirmKind: PushButton.Danger }
