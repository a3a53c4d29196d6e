/*
 * Edits the details of a job on copies and writes them back when the user saves. The constructor
 * fills four forms, three lists of forms and four texts from the stored entities; check() notes
 * the tabs with mistakes, and save() stores the details and then the job. save() does not call
 * check(), so a caller that wants complete details has to ask first. When either part cannot be
 * stored, the reason is left in _error and checked() is emitted.
 */
#include "ui/details/JobDetails.h"

#include "core/TextOf.h"
#include "session/JobContext.h"
#include "session/JobDetailsContext.h"
#include "ui/details/DetailsSources.h"

namespace vardel {

// Refers to the entity of the open job, which must have details.
static const JobDetailsEntity &stored(const DetailsHost &host)
{
    return host.job.jobDetails()->entity;
}

// The pointer leads into the optional itself; null makes the form a new one.
static const Category *form(const std::optional<Category> &stored)
{
    return stored ? &*stored : nullptr;
}

JobDetails::JobDetails(const DetailsHost &host, const QString &title)
    : title(title)
    , _host(host)
    , _account(CategoryTemplate::kAccount, host, form(stored(host).account))
    , _info(CategoryTemplate::kJobInfo, host, form(stored(host).jobInfo))
    , _customer(CategoryTemplate::kCustomer, host, form(stored(host).customer))
    , _checklist(CategoryTemplate::kChecklist, host, form(stored(host).checklist))
    , _materials(CategoryTemplate::kMaterial, host, stored(host).entries(CategoryTemplate::kMaterial))
    , _cutouts(CategoryTemplate::kCutout, host, stored(host).entries(CategoryTemplate::kCutout))
    , _tearouts(CategoryTemplate::kTearout, host, stored(host).entries(CategoryTemplate::kTearout))
    , _name(host.job.entity.name)
    , _reference(host.job.entity.reference)
    , _description(host.job.entity.description)
    , _notes(host.job.entity.notes)
{
}

bool JobDetails::isChanged() const
{
    const JobEntity &job = _host.job.entity;
    const auto isChanged = [](const auto &part) { return part.isChanged(); };
    return _name != job.name || _reference != job.reference || _description != job.description
        || _notes != job.notes || isChanged(_account) || isChanged(_info) || isChanged(_customer)
        || isChanged(_checklist) || isChanged(_materials) || isChanged(_cutouts) || isChanged(_tearouts);
}

void JobDetails::checkName()
{
    // Either of the two is enough, and blanks alone do not count.
    _isNamed = !_name.trimmed().isEmpty() || !_reference.trimmed().isEmpty();
    emit checked();
}

bool JobDetails::check()
{
    // Must come first, as _isNamed is part of the first tab's result below.
    checkName();
    // The single & runs every check even after one has failed, where && would stop and leave later
    // forms unchecked. The position is the number of the tab: mistakes in the checklist and the
    // cutouts give 1 and 3.
    const bool areFine[]
        = {bool(_account.check() & _info.check() & _customer.check() & _isNamed), _checklist.check(),
           _materials.check(), _cutouts.check(), _tearouts.check()};
    _mistakes.clear();
    for (int tab = 0; tab < int(std::size(areFine)); ++tab)
        if (!areFine[tab])
            _mistakes << tab;
    emit checked();
    return _mistakes.isEmpty();
}

// The details first: when they cannot be stored, the job stays as it was, too.
bool JobDetails::save()
{
    JobDetailsContext &details = *_host.job.jobDetails();
    const JobDetailsEntity before = details.entity;
    details.entity.account = _account.category();
    details.entity.jobInfo = _info.category();
    details.entity.customer = _customer.category();
    details.entity.checklist = _checklist.category();
    // Starts from what was stored, so categories other than the three handled below are kept.
    JobDetailsEntity::Categories all = before.categories.value_or(JobDetailsEntity::Categories());
    for (const DetailsEntries *entries : {&_materials, &_cutouts, &_tearouts}) {
        const auto known
            = std::ranges::find(all, entries->category, [](const auto &entry) { return entry.first; });
        // A list without rows loses its entry, a known one is replaced in its place, and a new one
        // is added only if it has rows.
        if (!entries->rowCount() && known != all.end())
            all.erase(known);
        else if (known != all.end())
            known->second = entries->categories();
        else if (entries->rowCount())
            all.emplace_back(entries->category, entries->categories());
    }
    details.entity.categories = std::move(all);
    const Response<> response = details.save();
    if (!response) {
        // Takes the edits out of the shared entity again, so it does not hold what was never
        // stored.
        details.entity = before;
        _error = response.message;
        emit checked();
        return false;
    }

    const std::pair<QString *, const QString *> own[]
        = {{&_host.job.entity.name, &_name},
           {&_host.job.entity.reference, &_reference},
           {&_host.job.entity.description, &_description},
           {&_host.job.entity.notes, &_notes}};
    QStringList old;
    for (const auto &[stored, entered] : own) {
        old << *stored;
        if (*stored != *entered) // a missing text is no other than an empty one
            *stored = *entered;
    }
    if (_host.job.save())
        return true;
    // The old texts were collected in the order of this array, so taking them from the front gives
    // each its own back. The details stored above stay stored.
    for (const auto &[stored, entered] : own)
        *stored = old.takeFirst();
    _error = textOf("Job_NotSaved").arg(_name);
    emit checked();
    return false;
}

void JobDetails::reset()
{
    for (DetailsForm *form : {&_account, &_info, &_customer, &_checklist})
        form->reset();
    for (DetailsEntries *entries : {&_materials, &_cutouts, &_tearouts})
        entries->clear();
}

} // namespace vardel
