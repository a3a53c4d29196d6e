#pragma once

class QPainter;
class QTransform;

namespace vardel {

class DrawingLook;
struct DisplayList;

// Writes the texts of a display list, other than the titles of slabs, where each finds room.
void paintLabels(
    QPainter &painter, const DisplayList &list, const DrawingLook &look, const QTransform &pageToDevice);

} // namespace vardel
