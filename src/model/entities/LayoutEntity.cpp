/*
 * Keeps the slabs of a layout, the shapes placed on them and the shapes still unplaced, and stores
 * them together with the slab products. Slabs and shapes are held by shared pointer, so a change
 * made through a found one shows in the layout, while copying the entity makes new ones. The list
 * of product uuids is derived from the slabs and not stored: reading rebuilds it, but addSlab,
 * deleteSlab and the other removals of slabs leave it as it was until buildProductUuids or
 * processProduct runs.
 */
#include "model/entities/LayoutEntity.h"

#include "model/FieldArchive.h"

namespace vardel {

namespace {

// What the copy of a shape or slab leaves out, since it may go its own way.
void complete(SlabShapeElement &copy, const SlabShapeElement &shape)
{
    shape.completeCopy(copy);
}

void complete(SlabElement &copy, const SlabElement &slab)
{
    copy.name = slab.name;
    copy.edgeStyle = slab.edgeStyle;
    // Pairs shapes by index, so the copied slab must already hold as many shapes as its source, in
    // the same order.
    for (std::size_t i = 0; i < slab.shapes.size(); ++i)
        slab.shapes[i]->completeCopy(*copy.shapes[i]);
}

template <class Kind>
std::vector<std::shared_ptr<Kind>> copiesOf(const std::vector<std::shared_ptr<Kind>> &elements)
{
    std::vector<std::shared_ptr<Kind>> copies;
    for (const auto &element : elements) {
        // Each element is dereferenced, so the lists must not hold null pointers.
        copies.push_back(std::make_shared<Kind>(*element));
        complete(*copies.back(), *element);
    }
    return copies;
}

constexpr auto isDeletedElement = [](const ElementPtr &element) { return element->isDeleted; };

} // namespace

LayoutEntity::LayoutEntity()
    : TypedEntity(EntityType::Layout)
{
}

LayoutEntity::LayoutEntity(const LayoutEntity &other)
    : TypedEntity(other)
    , slabs(copiesOf(other.slabs))
    , unassignedSlabShapes(copiesOf(other.unassignedSlabShapes))
    , slabProducts(other.slabProducts)
    , willManufacturer(other.willManufacturer)
    , _productUuids(other._productUuids)
{
}

void LayoutEntity::fields(FieldArchive &ar)
{
    ar("slabs", slabs);
    ar("unassignedSlabShapes", unassignedSlabShapes);
    ar("slabProducts", slabProducts);
    ar("willManufacturer", willManufacturer);
}

void LayoutEntity::read(const Json &json)
{
    slabs.clear(); // what is read has identities of its own
    unassignedSlabShapes.clear();
    TypedEntity::read(json);
    // Comes last, since it works on the lists as just read.
    finalizeSlabLoading();
}

bool LayoutEntity::hasSlabs() const
{
    // Without slabs all_of is true, so the result is false, just as when each slab is marked
    // deleted.
    return !std::ranges::all_of(slabs, isDeletedElement);
}

bool LayoutEntity::addSlab(const Slab &slab)
{
    // Compares pointers, not uuids: a second object with the uuid of a slab in the list is still
    // added.
    if (!slab || std::find(slabs.begin(), slabs.end(), slab) != slabs.end())
        return false;
    slabs.push_back(slab);
    return true;
}

bool LayoutEntity::deleteSlab(QUuid slabUuid)
{
    return std::erase_if(slabs, [=](const Slab &slab) { return slab->uuid == slabUuid; }) > 0;
}

void LayoutEntity::resetSlabLayouts()
{
    slabs.clear();
    unassignedSlabShapes.clear();
}

void LayoutEntity::removeAllShapesForJobDrawing(QUuid drawingId)
{
    const auto isOfDrawing = [=](const Shape &shape) { return shape->jobDrawingUuid == drawingId; };
    for (const Slab &slab : slabs)
        std::erase_if(slab->shapes, isOfDrawing);
    std::erase_if(unassignedSlabShapes, isOfDrawing);
    // Slabs that were empty beforehand go too, not just those emptied here.
    removeEmptySlabs();
}

void LayoutEntity::removeEmptySlabs()
{
    std::erase_if(slabs, [](const Slab &slab) { return slab->shapes.empty(); });
}

void LayoutEntity::finalizeSlabLoading()
{
    // Purging comes before the uuids are built; otherwise a product that only a deleted slab has
    // would still count as used.
    purgeSlabsAndShapes();
    purgeUnassignedShapes();
    buildProductUuids();
}

void LayoutEntity::purgeSlabsAndShapes()
{
    std::erase_if(slabs, isDeletedElement);
    for (const Slab &slab : slabs)
        std::erase_if(slab->shapes, isDeletedElement);
}

void LayoutEntity::purgeUnassignedShapes()
{
    std::erase_if(unassignedSlabShapes, isDeletedElement);
}

LayoutEntity::Shape LayoutEntity::findShape(QUuid uuid) const
{
    const auto findIn = [=](const std::vector<Shape> &shapes) {
        const auto found
            = std::find_if(shapes.begin(), shapes.end(), [=](const Shape &s) { return s->uuid == uuid; });
        return found == shapes.end() ? nullptr : *found;
    };
    // Slabs are searched first, so if a uuid occurs twice the placed shape wins over the
    // unassigned one.
    for (const Slab &slab : slabs)
        if (Shape shape = findIn(slab->shapes))
            return shape;
    return findIn(unassignedSlabShapes);
}

LayoutEntity::Slab LayoutEntity::findSlabForShape(const SlabShapeElement &shape) const
{
    // Matches by uuid, so a copy of a shape finds the slab as well.
    for (const Slab &slab : slabs)
        for (const Shape &placed : slab->shapes)
            if (placed->uuid == shape.uuid)
                return slab;
    return {};
}

bool LayoutEntity::isJobDrawingReferencedBySlabShape(QUuid drawingId) const
{
    return std::any_of(slabs.begin(), slabs.end(), [=](const Slab &slab) {
        return std::any_of(slab->shapes.begin(), slab->shapes.end(), [=](const Shape &shape) {
            return shape->jobDrawingUuid == drawingId;
        });
    });
}

void LayoutEntity::updateSlabShapesDrawingId(QUuid oldId, QUuid newId)
{
    const auto update = [=](const std::vector<Shape> &shapes) {
        for (const Shape &shape : shapes)
            if (shape->jobDrawingUuid == oldId)
                shape->jobDrawingUuid = newId;
    };
    for (const Slab &slab : slabs)
        update(slab->shapes);
    update(unassignedSlabShapes);
}

bool LayoutEntity::addSlabProduct(const SlabProduct &product)
{
    if (findSlabProductByUuid(product.productUuid))
        return false;
    // May move the products in memory, so pointers got earlier from the find methods must not be
    // used afterwards.
    slabProducts.push_back(product);
    buildProductUuids();
    return true;
}

bool LayoutEntity::removeSlabProduct(const SlabProduct &product)
{
    if (!std::erase_if(
            slabProducts, [&](const SlabProduct &p) { return p.productUuid == product.productUuid; }))
        return false;
    buildProductUuids();
    return true;
}

const SlabProduct *LayoutEntity::findSlabProductByUuid(const QString &uuid) const
{
    for (const SlabProduct &product : slabProducts)
        if (product.productUuid == uuid)
            return &product;
    return nullptr;
}

const SlabProduct *LayoutEntity::findSlabProductByDescription(const QString &description) const
{
    for (const SlabProduct &product : slabProducts)
        if (product.description == description)
            return &product;
    return nullptr;
}

void LayoutEntity::buildProductUuids()
{
    // Keeps the order in which products first occur: slabs of the products A, B, A give the list
    // A, B.
    _productUuids.clear();
    for (const Slab &slab : slabs)
        if (!_productUuids.contains(slab->productUuid))
            _productUuids << slab->productUuid;
}

void LayoutEntity::processProduct(LayoutChange change)
{
    // Has to run after the slab was added or removed, as the list is taken from the slabs present
    // now.
    if (change == LayoutChange::CreateLayout || change == LayoutChange::SlabAdd
        || change == LayoutChange::SlabDelete)
        buildProductUuids();
}

void LayoutEntity::purgeUnusedSlabProducts()
{
    // Relies on a current uuid list: while that is still empty, as in a new layout, all products
    // would be erased.
    std::erase_if(slabProducts, [this](const SlabProduct &p) { return !isSlabProductUsed(p.productUuid); });
}

} // namespace vardel
