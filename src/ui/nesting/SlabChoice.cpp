/*
 * Backs the form in which a stone for a slab is chosen or entered and the pages to nest are
 * picked. Sizes and the stone's id are written to the command's settings, while name, material and
 * the place in the thickness list are kept here. show() fills the form from a stone of the layout.
 * What the user changes about the stone goes through edit(), which gives it a new id if the
 * present one belongs to a known stone. confirm() has to come before take(), which adds the stone
 * to the layout if needed and returns its id.
 */
#include "ui/nesting/SlabChoice.h"

#include "core/TextOf.h"
#include "model/bootstrap/CompanyBootstrap.h"
#include "model/entities/SlabProductText.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/nesting/NestingPageModel.h"

namespace vardel {

static constexpr double kHighest = 2537.46; // 999 inches

static QStringList namesOf(const QList<Lookup> &entries)
{
    QStringList names;
    for (const Lookup &entry : entries)
        names << entry.name;
    return names;
}

SlabChoice::SlabChoice(NestingPageModel &page, std::shared_ptr<DesignCommand> command)
    : _page(&page)
    , _command(std::move(command))
{
    const CompanyBootstrap &company = *page.session()->store.user->company;
    _materials = namesOf(company.slabMaterialList);
    _materials.removeOne("Default");
    _thicknesses = namesOf(company.slabThicknessList);
    const QString other = textOf("Slab_OtherThickness");
    if (!_thicknesses.contains(other))
        _thicknesses << other;
    // The stone used last comes first, then the newest one entered by users. If the layout has
    // neither, edit() starts a new one with an id of its own.
    const SlabProduct *last = findProduct(_command->getSetting<QString>("layoutSlabProductUuid"));
    const QVariantList known = products();
    if (!last && !known.isEmpty())
        last = findProduct(known.front().toMap()["id"].toString());
    if (last)
        show(*last);
    else
        edit();
    listPages();
    // Connected after listPages(), so the first picks made there do not signal a change.
    connect(&_pages, &PicturePicker::pickedChanged, this, &SlabChoice::changed);
}

LayoutContext *SlabChoice::layout() const
{
    return _page ? _page->layout() : nullptr;
}

// Those that users have entered, the newest first
QVariantList SlabChoice::products() const
{
    QVariantList products;
    if (!layout())
        return products;
    const Units units = _page->session()->units();
    for (const SlabProduct &product : layout()->entity.slabProducts)
        if (product.isCustom)
            products.prepend(QVariantMap{
                {"id", product.productUuid},
                {"name", product.name},
                {"size", dimensionsOf(&product, units)},
                {"chosen", product.productUuid == _id}});
    return products;
}

const SlabProduct *SlabChoice::findProduct(const QString &id) const
{
    return layout() ? layout()->entity.findSlabProductByUuid(id) : nullptr;
}

void SlabChoice::choose(const QString &id)
{
    if (const SlabProduct *product = findProduct(id))
        show(*product);
}

void SlabChoice::show(const SlabProduct &product)
{
    constexpr float kUsualThickness = 2;
    _id = product.productUuid;
    _name = product.name;
    // A material that is not in the company's list falls back to the first entry.
    _material = std::max(0, int(_materials.indexOf(product.material)));
    _thickness = int(_thicknesses.indexOf(product.thickness));
    // A thickness missing from the list selects the last entry and is kept as a number. The
    // "2.5cm" that product() writes is cut to "2.5" and read as 2.5; text without a number gives
    // 2.
    if (_thickness < 0) {
        _thickness = int(_thicknesses.size()) - 1;
        QString digits = product.thickness;
        digits.removeIf([](QChar letter) { return !letter.isDigit() && letter != '.'; });
        bool isNumber = false;
        const float typed = digits.toFloat(&isNumber);
        _command->setSetting("thickness", isNumber ? typed : kUsualThickness);
    }
    // Stones above the limit are cut down to it in the settings; the product itself keeps its
    // size.
    _command->setSetting("width", std::min(product.width, float(kHighest)));
    _command->setSetting("height", std::min(product.height, float(kHighest)));
    _command->setSetting("layoutSlabProductUuid", _id);
    emit changed();
}

// A stone that the layout knows never changes: slabs are made of it.
void SlabChoice::edit()
{
    // A new id is made once, at the first change to a known stone. Further changes find an id that
    // the layout does not know and keep it, so typing a name does not use up one per letter.
    if (_id.isEmpty() || findProduct(_id)) {
        _id = QUuid::createUuid().toString(QUuid::WithoutBraces);
        _command->setSetting("layoutSlabProductUuid", _id);
    }
    emit changed();
}

void SlabChoice::setName(const QString &name)
{
    // Setting the same value again must not reach edit(), else a form that merely writes back what
    // it shows would turn a known stone into a new one.
    if (std::exchange(_name, name) != name)
        edit();
}

void SlabChoice::setMaterial(int material)
{
    if (std::exchange(_material, material) != material)
        edit();
}

void SlabChoice::setThickness(int thickness)
{
    if (std::exchange(_thickness, thickness) != thickness)
        edit();
}

void SlabChoice::setFreeThickness(double centimeters)
{
    _command->setSetting("thickness", float(centimeters));
    edit();
}

void SlabChoice::setSize(const char *key, double centimeters)
{
    // The value is stored even when it is too large, so the form can show it beside the error;
    // isReady() then holds the choice back.
    _command->setSetting(key, float(centimeters));
    edit();
    if (_page && !errorOf(centimeters).isEmpty())
        _page->session()->designer().play(UxDesignerAudioType::InvalidCapture);
}

QString SlabChoice::errorOf(double size) const
{
    // Compared as floats, since the sizes are stored that way and rounding could otherwise put the
    // limit itself above the limit.
    if (!_page || float(size) <= float(kHighest))
        return {};
    return textOf("SlabProductSizeMaxValue").arg(_page->session()->units().formatWithUnit(float(kHighest)));
}

void SlabChoice::setOption(const char *key, bool isOn)
{
    // Options do not belong to the stone, so its id stays, unlike with the setters above.
    _command->setSetting(key, isOn);
    emit changed();
}

bool SlabChoice::isReady() const
{
    const auto isSize = [](double size) { return size > 0 && float(size) < float(kHighest); };
    // The free thickness counts just when it is in use; a leftover value does not matter for a
    // thickness from the list.
    return !_name.isEmpty() && isSize(width()) && isSize(height())
        && (!isThicknessFree() || freeThickness() > 0);
}

SlabProduct SlabChoice::product() const
{
    constexpr float kMargin = 2;
    SlabProduct product;
    product.productUuid = _id;
    product.isCustom = true;
    product.workMargin = {kMargin, kMargin, kMargin, kMargin};
    product.name = _name;
    product.material = _materials.value(_material);
    // A free thickness is written as a number with its unit, such as "2.5cm", the form that show()
    // can read back.
    product.thickness
        = isThicknessFree() ? QString::number(freeThickness()) + "cm" : _thicknesses.value(_thickness);
    product.width = float(width());
    product.height = float(height());
    const Units units = _page->session()->units();
    product.description = descriptionOf(&product, units);
    updateDimensions(product, units);
    return product;
}

QString SlabChoice::take()
{
    // Empty when the form was left without confirming or the layout is gone; then neither settings
    // nor layout are touched.
    if (!_isConfirmed || !layout())
        return {};
    _command->setSetting("layoutTemplateMode", _isTemplate);
    if (!findProduct(_id)) {
        const SlabProduct made = product();
        LayoutEntity &entity = layout()->entity;
        // If users have entered an equal stone before, that one is used and its id taken over, so
        // the list does not fill with doubles. The layout is saved only when a stone was added.
        const auto equal = std::ranges::find_if(entity.slabProducts, [&made](const SlabProduct &known) {
            return known.isCustom && known == made;
        });
        if (equal == entity.slabProducts.end()) {
            entity.addSlabProduct(made);
            layout()->saver.save();
        } else {
            _id = equal->productUuid;
        }
        _command->setSetting("layoutSlabProductUuid", _id);
    }
    return _id;
}

void SlabChoice::confirm()
{
    _isConfirmed = true;
}

void SlabChoice::remove(const QString &id)
{
    start("remove slab product", [self = QPointer(this), id]() -> QCoro::Task<> {
        const SlabProduct *product = self->findProduct(id);
        if (!product)
            co_return;
        const auto &slabs = self->layout()->entity.slabs;
        // Deleted slabs do not count, so a stone that was used by nothing else can be removed.
        const bool isUsed = std::ranges::any_of(
            slabs, [&id](const auto &slab) { return !slab->isDeleted && slab->productUuid == id; });
        const char *title
            = isUsed ? "SlabProductMessageBox_Title_SlabUsed" : "SlabProductMessageBox_Title_RemoveSlab";
        const char *text
            = isUsed ? "SlabProductMessageBox_Message_SlabUsed" : "SlabProductMessageBox_Message_RemoveSlab";
        PromptText question(
            textOf(title), textOf(text).arg(product->name), textOf(isUsed ? "Button_OK" : "Button_Delete"));
        // For a stone in use the popup merely informs: it has one button, and whatever the answer,
        // nothing is removed.
        question.canBeCancelled = question.isDangerous = !isUsed;
        const PopupResult answer = co_await self->_page->prompt(question);
        // The form or the layout may have gone while the popup was open, so both are checked
        // again.
        if (!self || !self->layout() || isUsed || answer != PopupResult::Primary)
            co_return;
        // Looked up anew, because the list may have changed during the wait and the earlier
        // pointer may no longer hold. The copy is needed as the reference would point into the
        // list from which the stone is being removed.
        if (const SlabProduct *unused = self->findProduct(id)) {
            self->layout()->entity.removeSlabProduct(SlabProduct(*unused));
            self->layout()->saver.save();
        }
        emit self->changed();
    });
}

// Usable pages that are not laid out yet come first, and are picked.
void SlabChoice::listPages()
{
    const auto isFaulty = [](const std::shared_ptr<DrawingContext> &page) {
        return page->hasErrors() && !page->entity.isReferenceOnly;
    };
    const auto isUsed = [this](const std::shared_ptr<DrawingContext> &page) {
        return layout()->entity.isJobDrawingReferencedBySlabShape(page->entity.id);
    };
    DrawingList pages = _page->session()->job->drawings();
    std::ranges::stable_sort(pages, {}, [&](const std::shared_ptr<DrawingContext> &page) {
        const bool isFaultyPage = isFaulty(page);
        // False sorts before true, which gives the order: usable pages not yet laid out, usable
        // ones already laid out, faulty ones, and those for reference only. The stable sort keeps
        // the job's order within each group.
        return std::tuple(page->entity.isReferenceOnly || isFaultyPage, !isFaultyPage, isUsed(page));
    });
    _pages.setPages(pages);
    // The list shown keeps the job's pages as they are; what is picked starts from the result of
    // withOwnPieces(), without faulty or already used pages.
    pages = withOwnPieces(std::move(pages));
    std::erase_if(pages, [&](const auto &page) { return isFaulty(page) || isUsed(page); });
    _pages.pick(pages);
}

void SlabChoice::togglePages()
{
    DrawingList pages = _pages.pages();
    std::erase_if(pages, [this](const auto &page) {
        // If anything is picked, all pages are erased and the pick becomes empty. Otherwise all
        // but the faulty ones are picked, including those already laid out.
        return _pages.pickedCount() > 0 || (page->hasErrors() && !page->entity.isReferenceOnly);
    });
    _pages.pick(pages);
}

} // namespace vardel
