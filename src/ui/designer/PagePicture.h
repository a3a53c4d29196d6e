#pragma once

#include "model/entities/MarkUp.h"

#include <QImage>
#include <QQuickItem>

namespace vardel {

// Shows a picture that the program made, as large as it fits. A worker brings it to this size; until then the
// former one stays.
class PagePicture : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QImage image READ image WRITE setImage NOTIFY imageChanged)
    Q_PROPERTY(
        vardel::SharedMarkUps markUps READ markUps WRITE setMarkUps RESET setMarkUps NOTIFY imageChanged)
    Q_PROPERTY(double radius MEMBER _radius NOTIFY imageChanged) // of its corners
public:
    explicit PagePicture(QQuickItem *parent = nullptr);

    const QImage &image() const { return _image; }
    void setImage(const QImage &image);
    const SharedMarkUps &markUps() const { return _markUps; } // what was drawn on it; may be null
    void setMarkUps(const SharedMarkUps &markUps = {});

signals:
    void imageChanged();

protected:
    void geometryChange(const QRectF &newGeometry, const QRectF &oldGeometry) override;
    void updatePolish() override;
    QSGNode *updatePaintNode(QSGNode *before, UpdatePaintNodeData *) override;

private:
    QImage _image, _fitted;
    SharedMarkUps _markUps;
    double _radius = 0;
    quint64 _requests = 0; // for a fitted picture; only the latest counts
};

} // namespace vardel
