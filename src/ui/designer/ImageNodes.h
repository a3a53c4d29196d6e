#pragma once

#include <QRectF>
#include <vector>

class QImage;
class QQuickWindow;
class QSGImageNode;
class QSGNode;

namespace vardel {

// What an item shows of images that lie on each other, the first one below. For updatePaintNode() alone.
class ImageNodes
{
public:
    explicit ImageNodes(int count)
        : _nodes(count)
    {
    }

    void forget() { _nodes.assign(_nodes.size(), nullptr); } // they went with their window
    void show(int place, const QImage &image, const QRectF &rect, QSGNode &root, QQuickWindow &window);
    void move(int place, const QRectF &rect); // if there is an image

private:
    std::vector<QSGImageNode *> _nodes; // null where nothing is shown
};

} // namespace vardel
