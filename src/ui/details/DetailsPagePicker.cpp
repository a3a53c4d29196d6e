/*
 * Lets the user pick pages of the open job for one field. show() fills the picker while no field
 * is set, so that take() stays idle; after that, each changed pick goes through take() into the
 * field.
 */
#include "ui/details/DetailsPagePicker.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "ui/details/DetailsField.h"

namespace vardel {

DetailsPagePicker::DetailsPagePicker()
{
    connect(this, &PicturePicker::pickedChanged, this, &DetailsPagePicker::take);
}

void DetailsPagePicker::show(DetailsField *field)
{
    _field = nullptr;
    const JobContext &job = field->host.job;
    DrawingList chosen;
    for (const QString &id : field->value().toStringList())
        if (const auto page = job.findDrawing(QUuid(id)))
            chosen.push_back(page);
    setPages(job.drawings());
    pick(chosen);
    _field = field;
}

void DetailsPagePicker::take()
{
    if (!_field)
        return;
    QStringList ids = _field->value().toStringList();
    // Ids for which the job finds no drawing are not among the pages offered, so they are kept
    // rather than lost.
    ids.removeIf([this](const QString &id) { return _field->host.job.findDrawing(QUuid(id)) != nullptr; });
    for (const auto &page : picked())
        ids << page->entity.id.toString(QUuid::WithoutBraces);
    _field->setValue(ids);
}

} // namespace vardel
