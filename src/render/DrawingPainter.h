#pragma once

class QPainter;
class QTransform;

namespace vardel {

class DrawingLook;
struct DisplayList;

// Paints a display list; pageToDevice maps page centimetres to the painter's pixels. Callable from any
// thread.
void paint(
    QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &pageToDevice);

} // namespace vardel
