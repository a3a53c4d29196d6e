#pragma once

#include "exchange/PrintLabel.h"
#include "model/entities/LayoutEntity.h"
#include "ui/designer/PicturePicker.h"

#include <QImage>

namespace vardel {

class LayoutContext;

// The slabs of a layout that hold pieces for such labels, and those pieces that lie on none. Of each slab
// with pieces there is a remnant. All are picked at first.
class SlabPicker : public PicturePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each question has its own")
public:
    SlabPicker(const LayoutContext &layout, PrintSlabLabelSize labels);

    QList<QUuid> picked() const; // the slabs, in the order in which they were picked
    bool isUnassignedPicked() const; // the pieces that lie on no slab
    // As for the last labels. Changes nothing when there were slabs and none of them is shown any more.
    void pick(const QList<QUuid> &slabs, bool withUnassigned);

    int rowCount(const QModelIndex &parent = {}) const override;

protected:
    QVariant valueOf(int row, int role) const override;

private:
    struct Row {
        LayoutEntity::Slab slab; // null: the pieces that lie on none
        int pieces = 0;
        QImage picture;
    };
    void paint(std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark);

    std::vector<Row> _rows;
};

} // namespace vardel
