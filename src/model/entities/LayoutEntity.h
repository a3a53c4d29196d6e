#pragma once

#include "model/elements/SlabElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/SlabProduct.h"
#include "model/entities/TypedEntity.h"

#include <QStringList>

namespace vardel {

enum class LayoutChange : int {
    CreateLayout,
    SlabAdd,
    SlabDelete,
    ShapeMove,
    ShapeMoveUndoRedo,
    SlabMove,
    Properties
};

// How the pieces of a job lie on slabs of stone.
class LayoutEntity : public TypedEntity
{
public:
    using Slab = std::shared_ptr<SlabElement>;
    using Shape = std::shared_ptr<SlabShapeElement>;

    LayoutEntity();
    // The copy has slabs and shapes of its own with the same identities, as a worker needs them.
    LayoutEntity(const LayoutEntity &other);
    LayoutEntity(LayoutEntity &&) noexcept = default;
    LayoutEntity &operator=(const LayoutEntity &other) { return *this = LayoutEntity(other); }
    LayoutEntity &operator=(LayoutEntity &&) noexcept = default;

    std::vector<Slab> slabs;
    std::vector<Shape> unassignedSlabShapes; // that lie on no slab yet
    std::vector<SlabProduct> slabProducts; // of which slabs can be made
    bool willManufacturer = false;

    bool hasSlabs() const; // that are not deleted
    bool isEmpty() const { return !hasSlabs() && unassignedSlabShapes.empty(); }
    bool addSlab(const Slab &slab); // false when it is there already
    bool deleteSlab(QUuid slabUuid);
    void resetSlabLayouts(); // without slabs and shapes; the products stay
    void removeAllShapesForJobDrawing(QUuid drawingId); // and the slabs that are empty then
    void removeEmptySlabs();
    void markUnreadable() { _isReadable = false; } // its stored text then stays as it is
    void finalizeSlabLoading(); // without what is deleted; after the lists were changed directly
    void purgeSlabsAndShapes();
    void purgeUnassignedShapes();
    Shape findShape(QUuid uuid) const; // on a slab or not; null: none
    Slab findSlabForShape(const SlabShapeElement &shape) const; // null: on none
    bool isJobDrawingReferencedBySlabShape(QUuid drawingId) const; // by one that lies on a slab
    void updateSlabShapesDrawingId(QUuid oldId, QUuid newId);

    bool addSlabProduct(const SlabProduct &product); // false when its uuid is there already
    bool removeSlabProduct(const SlabProduct &product); // the one with its uuid
    const SlabProduct *findSlabProductByUuid(const QString &uuid) const; // null: none
    const SlabProduct *findSlabProductByDescription(const QString &description) const;

    // The products of the slabs, as of the last buildProductUuids(): a new layout is made for the same ones.
    const QStringList &uniqueProductUuids() const { return _productUuids; }
    void buildProductUuids();
    void processProduct(LayoutChange change);
    bool isSlabProductUsed(const QString &uuid) const { return _productUuids.contains(uuid); }
    void purgeUnusedSlabProducts();

protected:
    void fields(FieldArchive &ar) override;
    void read(const Json &json) override;

private:
    QStringList _productUuids;
};

} // namespace vardel
