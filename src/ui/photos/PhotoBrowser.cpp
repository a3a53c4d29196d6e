/*
 * Sorts the photos of a job by the settings and keeps the user's selection in step with them.
 * Events of the session and changes of the sort or group setting lead to update(), which sorts
 * anew and hands the list to the picker. The other settings handled here change what is picked and
 * leave the order alone. The job and the settings are held by reference and must outlive the
 * browser.
 */
#include "ui/photos/PhotoBrowser.h"

#include "core/NameOrder.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

namespace vardel {

PhotoBrowser::PhotoBrowser(const JobContext &job, PhotoSettings &settings)
    : PhotoPicker(job)
    , _job(job)
    , _settings(settings)
{
    const SessionEvents &events = job.session.events;
    connect(&events, &SessionEvents::photosLoaded, this, &PhotoBrowser::update);
    // An update counts as well, since a new name, date or page can move a photo to another place.
    for (auto signal :
         {&SessionEvents::photoAdded, &SessionEvents::photoRemoved, &SessionEvents::photoUpdated})
        connect(&events, signal, this, &PhotoBrowser::update);
    connect(&settings, &SettingsGroup::changed, this, &PhotoBrowser::onSetting);
    update();
}

void PhotoBrowser::update()
{
    const auto order = _settings.get<SortPhotosBy>("SortPhotosBy");
    const bool isGrouped = _settings.get<GroupPhotosBy>("GroupPhotosBy") == GroupPhotosBy::AssignedPage;
    // Among groups this order turns the pages, not the photos in them.
    const bool isDescending = order == SortPhotosBy::Descending;
    // Below 0 puts a first, above 0 puts b first. The 64 bits keep a difference of times from
    // being cut to an int, which could turn its sign.
    const auto compare = [&](const PhotoEntity &a, const PhotoEntity &b) -> qint64 {
        switch (order) {
        case SortPhotosBy::DateCreatedAscending:
            return a.createdAt - b.createdAt;
        case SortPhotosBy::DateCreatedDescending:
            return b.createdAt - a.createdAt;
        case SortPhotosBy::LastModifiedAscending:
            return a.updatedAt - b.updatedAt;
        case SortPhotosBy::LastModifiedDescending:
            return b.updatedAt - a.updatedAt;
        default:
            return isDescending && !isGrouped ? compareNames(b.name, a.name) : compareNames(a.name, b.name);
        }
    };

    // A copy is sorted, so the job keeps its own order. The stable sort leaves photos that compare
    // equal in that order.
    JobPhotos::List photos = _job.photos.all();
    std::ranges::stable_sort(photos, [&](const auto &a, const auto &b) {
        // The page decides first, and the photos are compared only within one group. Descending
        // with pages A and B shows B before A, while the names in each still rise.
        if (const int page = isGrouped ? compareNames(groupOf(*a), groupOf(*b)) : 0)
            return isDescending ? page > 0 : page < 0;
        return compare(a->entity, b->entity) < 0;
    });
    setPhotos(std::move(photos));
    // A photo may keep its row and still have a new name or page, so all rows are announced as
    // changed. An empty list has no last row to name.
    if (count())
        emit dataChanged(index(0), index(count() - 1)); // names and pages
}

// While several are allowed, a click adds or removes one photo. Otherwise it replaces the
// selection, and a click on the only one picked does nothing.
void PhotoBrowser::choose(int row)
{
    if (_settings.get<bool>("MultiSelect"))
        toggle(row);
    else if (pickedRows() != std::vector{row})
        pickOnly(row);
}

void PhotoBrowser::selectFirst()
{
    if (pickedRows().empty() && count())
        pickOnly(0);
}

void PhotoBrowser::onSetting(const QString &key)
{
    if (key == "SortPhotosBy" || key == "GroupPhotosBy") {
        update();
    } else if (key == "SelectAllPhotos") {
        pickRows(_settings.isSelectAllPhotos() ? allRows() : std::vector<int>());
    } else if (key == "MultiSelect" && !_settings.get<bool>("MultiSelect")) {
        // When several are no longer allowed, the first of those picked stays; if none was, the
        // first photo is picked. So one is selected unless the list is empty.
        if (pickedCount() > 1)
            pickOnly(pickedRows().front());
        selectFirst();
    }
}

} // namespace vardel
