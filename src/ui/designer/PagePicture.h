#pragma once

#include <QImage>
#include <QQuickPaintedItem>

namespace vardel {

// Shows a picture that the program made, as large as it fits.
class PagePicture : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QImage image READ image WRITE setImage NOTIFY imageChanged)
public:
    using QQuickPaintedItem::QQuickPaintedItem;

    const QImage &image() const { return _image; }
    void setImage(const QImage &image);
    void paint(QPainter *painter) override;

signals:
    void imageChanged();

private:
    QImage _image;
};

} // namespace vardel
