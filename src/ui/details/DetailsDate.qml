import Vardel.Ui

DateField {
    required property DetailsField detail

    label: detail.label
    date: detail.value
    onPicked: day => {
        const time = new Date(date) // stays the same on another day
        time.setFullYear(day.getFullYear(), day.getMonth(), day.getDate())
        detail.value = time.getDate() === day.getDate() ? time : day // summer time may skip it
    }
}
