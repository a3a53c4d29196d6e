#pragma once

#include "session/Designer.h"
#include "ui/designer/PicturePicker.h"

namespace vardel {

// Those to begin with where each piece is wanted once; all when there are only others.
DrawingList withOwnPieces(DrawingList pages);

// Pages of the open job of which the user picks some.
class PagePicker : public PicturePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each question has its own")
public:
    explicit PagePicker(const DrawingList &pages = {}, bool arePicked = false);

    void setPages(const DrawingList &pages); // of which none is picked yet
    const DrawingList &pages() const { return _pages; }
    DrawingList picked() const; // in the order in which they were picked
    void pick(const DrawingList &pages); // those that are shown

    int rowCount(const QModelIndex &parent = {}) const override;

protected:
    QVariant valueOf(int row, int role) const override;

private:
    void update(DrawingContext *page) { updateRow(_pages, page); }

    DrawingList _pages;
};

} // namespace vardel
