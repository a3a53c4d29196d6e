#pragma once

namespace vardel {

// GNOME tells the sizes of screens in pixels unless it has fractional scales, and Qt before 6.5 takes them
// for points: a tablet at 200 % seems to have twice its width and height. To be called after each start of
// Qt.
void correctScreens();

} // namespace vardel
