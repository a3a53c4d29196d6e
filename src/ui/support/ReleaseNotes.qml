TextDialog { name: "ReleaseNotes" }
