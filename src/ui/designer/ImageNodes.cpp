/*
 * Keeps one scene graph node per place under a common root, so that images lying on each other are
 * drawn in the order of their places. show() creates, refills or removes the node of a place,
 * while move() only gives it another rectangle. Both index the same vector without a range check.
 */
#include "ui/designer/ImageNodes.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <algorithm>
#include <utility>

namespace vardel {

void ImageNodes::show(int place, const QImage &image, const QRectF &rect, QSGNode &root, QQuickWindow &window)
{
    QSGImageNode *&node = _nodes[place];
    if (image.isNull()) {
        if (node) {
            root.removeChildNode(node);
            delete std::exchange(node, nullptr);
        }
        return;
    }
    const bool isNew = !node;
    if (isNew) {
        node = window.createImageNode();
        // createTextureFromImage() leaves the texture to its caller, so the node is made to own
        // it.
        node->setOwnsTexture(true);
        node->setFiltering(QSGTexture::Linear);
    }
    node->setTexture(window.createTextureFromImage(image));
    node->setRect(rect);
    if (!isNew)
        return;
    // Last: the software renderer reads the texture at once.
    const auto above
        = std::find_if(_nodes.begin() + place + 1, _nodes.end(), [](const auto *other) { return other; });
    // Siblings are drawn in child order, so a new node goes before the next higher one that
    // exists: with nodes at 0 and 3, place 1 is put before 3.
    above == _nodes.end() ? root.appendChildNode(node) : root.insertChildNodeBefore(node, *above);
}

void ImageNodes::move(int place, const QRectF &rect)
{
    if (_nodes[place])
        _nodes[place]->setRect(rect);
}

} // namespace vardel
