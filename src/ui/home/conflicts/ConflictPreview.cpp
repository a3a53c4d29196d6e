/*
 * Shows a conflict picture in a canvas and keeps the views of two canvases equal once the user
 * moves either. A new picture or size fits this view alone, while bestFit(), a double click and
 * movements by hand end in viewMovedByHand(), which copies the viewport to the partner.
 */
#include "ui/home/conflicts/ConflictPreview.h"

#include "model/entities/EdgeStyleSetEntity.h"

namespace vardel {

ConflictPreview::ConflictPreview(QQuickItem *parent)
    : DrawingCanvas(parent)
{
}

void ConflictPreview::setPicture(const ConflictPicture &picture)
{
    _picture = picture;
    updateLook();
    viewport().setSource(picture.area);
    viewport().applyBestFit();
    _isFitted = true;
    show(Diagram, picture.list);
    viewMoved();
    emit pictureChanged();
}

void ConflictPreview::setPartner(ConflictPreview *partner)
{
    if (partner == _partner)
        return;
    _partner = partner;
    emit partnerChanged();
}

void ConflictPreview::geometryChange(const QRectF &now, const QRectF &before)
{
    DrawingCanvas::geometryChange(now, before);
    if (now.size() == before.size() || now.isEmpty())
        return;
    constexpr float kAbove = 12, kBeside = 52; // room for what is written around a drawing
    viewport().setTarget(
        Rect(kAbove, kBeside, float(now.height()) - kAbove, float(now.width()) - kBeside), true);
    _isFitted = true;
    viewMoved();
}

void ConflictPreview::bestFit()
{
    viewport().applyBestFit();
    viewMovedByHand();
}

void ConflictPreview::viewMovedByHand()
{
    // Both get viewMoved() and not viewMovedByHand(), or two previews that are partners of each
    // other would call each other without end.
    for (ConflictPreview *preview : {this, _partner.data()}) {
        if (!preview)
            continue;
        preview->viewport() = viewport();
        preview->_isFitted = viewport().isFitted();
        preview->viewMoved();
    }
}

void ConflictPreview::mouseDoubleClickEvent(QMouseEvent *)
{
    bestFit();
}

} // namespace vardel
