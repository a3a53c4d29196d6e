// The degrees to turn something by, dragged from the middle to either side.
ValueSlider {
    from: -90
    to: 90
    origin: 0
}
