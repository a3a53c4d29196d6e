/*
 * Offers the pages of a job for a photo, with a null entry in row 0 that stands for no page.
 * Nothing picked is a state of its own: then a free text set from outside is shown as the name.
 * Changes of the drawings or the job rebuild the rows and keep the page that was picked.
 */
#include "ui/photos/PhotoPageChoice.h"

#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

namespace vardel {

PhotoPageChoice::PhotoPageChoice()
{
    // Name and thumbnail depend on both the rows and the pick, so either change is passed on as
    // one signal.
    connect(this, &PhotoPageChoice::dataChanged, this, &PhotoPageChoice::shownChanged);
    connect(this, &PhotoPageChoice::pickedChanged, this, &PhotoPageChoice::shownChanged);
}

void PhotoPageChoice::setSession(const std::shared_ptr<SessionContext> &session)
{
    if (_session)
        _session->events.disconnect(this);
    _session = session;
    // Back to the null row before reload(), which would otherwise look for the page of the former
    // session or keep its free text.
    setPages({nullptr});
    show(QUuid());
    reload();
    if (!session)
        return;
    for (auto signal : {&SessionEvents::drawingAdded, &SessionEvents::drawingRemoved})
        connect(&session->events, signal, this, &PhotoPageChoice::reload);
    connect(&session->events, &SessionEvents::jobChanged, this, &PhotoPageChoice::reload);
}

void PhotoPageChoice::reload()
{
    DrawingList rows = _session ? _session->job->drawings() : DrawingList();
    rows.insert(rows.begin(), nullptr);
    if (rows == pages())
        return;
    // Read before the rows are replaced, since the picked row may then hold another page. If the
    // page has gone, show() falls back to row 0.
    const auto before = page();
    const bool isOther = pickedRows().empty();
    setPages(rows);
    if (!isOther)
        show(before ? before->entity.id : QUuid());
}

void PhotoPageChoice::show(QUuid id)
{
    const auto found
        = std::ranges::find_if(pages(), [id](const auto &page) { return page && page->entity.id == id; });
    pickOnly(found == pages().end() ? 0 : int(found - pages().begin()));
}

void PhotoPageChoice::showText(const QString &name)
{
    // Set before the pick is cleared, so that whoever reacts to that change already reads the new
    // name.
    _otherName = name;
    pickOnly(-1);
}

void PhotoPageChoice::choose(int row)
{
    pickOnly(row);
    // Emitted for a choice made here, not from show() or reload(), so listeners can tell it from a
    // change made by code. Row 0 is reported as a null id.
    emit chosen(hasPage() ? page()->entity.id : QUuid());
}

std::shared_ptr<DrawingContext> PhotoPageChoice::page() const
{
    return pickedRows().empty() ? nullptr : pages()[pickedRows().front()];
}

QString PhotoPageChoice::name() const
{
    return pickedRows().empty() ? _otherName : valueOf(pickedRows().front(), Name).toString();
}

QImage PhotoPageChoice::thumbnail() const
{
    return page() ? page()->thumbnail : QImage();
}

QVariant PhotoPageChoice::valueOf(int row, int role) const
{
    if (role == Marks)
        return QStringList();
    // Row 0 has no page to ask, so its values are made up here: the general text as its name and
    // an empty image.
    if (pages()[row])
        return PagePicker::valueOf(row, role);
    return role == Name ? textOf("AssignToDrawing_General") : role == Thumbnail ? QImage() : QVariant();
}

} // namespace vardel
