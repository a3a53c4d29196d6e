#pragma once

#include "ui/designer/DrawingCanvas.h"
#include "ui/home/conflicts/ConflictComparison.h"

#include <QPointer>

namespace vardel {

// Shows one version of a drawing or layout. It is moved and zoomed together with the other version beside it.
class ConflictPreview : public DrawingCanvas
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(vardel::ConflictPicture picture READ picture WRITE setPicture NOTIFY pictureChanged)
    Q_PROPERTY(vardel::ConflictPreview *partner READ partner WRITE setPartner NOTIFY partnerChanged)
    Q_PROPERTY(bool isFitted READ isFitted NOTIFY viewChanged)
public:
    explicit ConflictPreview(QQuickItem *parent = nullptr);

    const ConflictPicture &picture() const { return _picture; }
    void setPicture(const ConflictPicture &picture);
    ConflictPreview *partner() const { return _partner; }
    void setPartner(ConflictPreview *partner);
    bool isFitted() const { return _isFitted; }

    Q_INVOKABLE void bestFit(); // of both

signals:
    void pictureChanged();
    void partnerChanged();

protected:
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void viewMovedByHand() override; // the partner follows
    const EdgeStyleSetEntity *edgeStyles() const override { return _picture.styles.get(); }

private:
    ConflictPicture _picture;
    QPointer<ConflictPreview> _partner;
    bool _isFitted = true;
};

} // namespace vardel
