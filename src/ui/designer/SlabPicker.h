#pragma once

#include "model/entities/LayoutEntity.h"
#include "ui/designer/PicturePicker.h"

#include <QImage>

namespace vardel {

class LayoutContext;

// The slabs of a layout that hold countertops, or backsplashes, and those of these pieces that lie on none.
// All are picked at first.
class SlabPicker : public PicturePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each question has its own")
public:
    using Slabs = std::vector<LayoutEntity::Slab>;

    SlabPicker(const LayoutContext &layout, bool isForBacksplashes);

    Slabs picked() const; // in the order in which they were picked
    bool isUnassignedPicked() const; // the pieces that lie on no slab
    void pick(const Slabs &slabs, bool withUnassigned); // changes nothing when none of them is shown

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
