import Vardel.Ui

// Shows and hides what belongs to the line that it stands in, while `checked`.
IconButton {
    checkable: true
    icon.name: checked ? "expand_less" : "expand_more"
    text: Texts.of(checked ? "Kit_ShowLess" : "Kit_ShowMore")
}
