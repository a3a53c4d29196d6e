/*
 * Lists the slabs of a layout that have pieces for a kind of label, and lets the user pick among
 * them. The constructor fills the rows, picks them all and starts the painting of thumbnails,
 * which arrive one after another. A row without a slab stands for the unassigned pieces; picked()
 * leaves it out and isUnassignedPicked() reports it.
 */
#include "ui/designer/SlabPicker.h"

#include "core/TextOf.h"
#include "render/Thumbnail.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"

#include <QPointer>

namespace vardel {

SlabPicker::SlabPicker(const LayoutContext &layout, PrintSlabLabelSize labels)
{
    const bool areRemnants = labels == PrintSlabLabelSize::Size3x4Remnant;
    const bool isForBacksplashes = labels == PrintSlabLabelSize::Size3x4;
    // Remnant labels count every piece, the others only their own kind. A slab with 3 countertop
    // and 2 backsplash pieces counts 5 for remnants, 2 for Size3x4 and 3 otherwise.
    const auto count = [=](const std::vector<LayoutEntity::Shape> &shapes) {
        return int(std::ranges::count_if(shapes, [=](const LayoutEntity::Shape &shape) {
            return areRemnants || shape->isBacksplashShape == isForBacksplashes;
        }));
    };
    for (const auto &slab : layout.entity.slabs)
        if (const int pieces = slab->isDeleted ? 0 : count(slab->shapes))
            _rows.push_back({slab, pieces, {}});
    if (const int pieces = areRemnants ? 0 : count(layout.entity.unassignedSlabShapes))
        _rows.push_back({nullptr, pieces, {}});
    // Needs the rows to be complete, since allRows() counts them.
    pickRows(allRows());
    paint(layout.job.edgeStyleSet, layout.job.session.settings.general.get<bool>("themeMode"));
}

void SlabPicker::paint(std::shared_ptr<const EdgeStyleSetEntity> styles, bool isDark)
{
    start("slab pictures", [self = QPointer(this), styles, isDark]() -> QCoro::Task<> {
        for (std::size_t i = 0; self && i < self->_rows.size(); ++i) {
            const Row &row = self->_rows[i];
            QImage picture;
            if (row.slab) {
                // The worker gets a copy of its own, so the slab may change while it is being
                // painted.
                const auto copy = std::make_shared<const SlabElement>(*row.slab);
                picture = co_await onWorker(&paintSlabThumbnail, copy, styles, isDark);
            } else {
                picture = co_await onWorker(&paintUnassignedShapesThumbnail, row.pieces, isDark);
            }
            if (!self)
                co_return;
            // Looked up again through self, as the picker may have gone during the wait.
            self->_rows[i].picture = picture;
            emit self->dataChanged(self->index(int(i)), self->index(int(i)), {Thumbnail});
        }
    });
}

QList<QUuid> SlabPicker::picked() const
{
    QList<QUuid> slabs;
    for (const int row : pickedRows())
        if (_rows[row].slab)
            slabs << _rows[row].slab->uuid;
    return slabs;
}

bool SlabPicker::isUnassignedPicked() const
{
    return std::ranges::any_of(pickedRows(), [this](int row) { return !_rows[row].slab; });
}

void SlabPicker::pick(const QList<QUuid> &slabs, bool withUnassigned)
{
    const auto isPicked = [&](int row) { return _rows[row].slab && slabs.contains(_rows[row].slab->uuid); };
    std::vector<int> rows = allRows();
    // If none of the wanted slabs is listed, the present choice stays, even if the unassigned
    // pieces were wanted.
    if (!slabs.isEmpty() && std::ranges::none_of(rows, isPicked))
        return;
    // With rows A, B and unassigned, asking for B and the unassigned leaves rows 1 and 2. If
    // nothing is left, the former choice stays.
    std::erase_if(rows, [&](int row) { return !(_rows[row].slab ? isPicked(row) : withUnassigned); });
    if (!rows.empty())
        pickRows(std::move(rows));
}

int SlabPicker::rowCount(const QModelIndex &) const
{
    return int(_rows.size());
}

QVariant SlabPicker::valueOf(int row, int role) const
{
    const auto &[slab, pieces, picture] = _rows.at(row);
    switch (role) {
    case ItemId:
        return slab ? slab->uuid.toString() : QString();
    case Name:
        return slab ? textOf("SlabSelection_SlabName").arg(slab->slabSequence)
                    : textOf("SlabSelection_UnassignedShapes");
    case Thumbnail:
        return picture;
    case Marks:
        return QStringList();
    default:
        return {};
    }
}

} // namespace vardel
