/*
 * Makes a problem report from the user's entries, the attached files, the state of the program and
 * the open job, and logs it as an event. QML shows four lists of choices and sends back positions
 * in them, so detailOf builds the same lists again to find the texts. send admits one run at a
 * time and starts store, which gathers the data, has a worker build and log the report, and then
 * asks the shell to send events.
 */
#include "ui/support/ProblemReport.h"

#include "core/FailureText.h"
#include "core/Installation.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/SupportReport.h"
#include "hardware/Device.h"
#include "hardware/HardwareManager.h"
#include "model/bootstrap/SystemBootstrap.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/designer/UnstoredRecords.h"

#include <QFileInfo>
#include <QPointer>

namespace vardel {

namespace {

// One line of a choice list. The default one serves as the blank line and as the answer to a
// position outside the list.
struct Choice {
    QString text, emoji;
};

// The lists come from the cloud; what this program has no text for is shown by its name.
std::vector<Choice> choicesOf(QList<Lookup> list, const QString &prefix)
{
    // Entries with the same display order stay as they came.
    std::ranges::stable_sort(list, {}, &Lookup::displayOrder);
    std::vector<Choice> choices;
    for (const Lookup &entry : list) {
        // Spaces are dropped for the key: an entry "Data Loss" with the prefix IssueType would ask
        // for IssueType_DataLoss. Getting the key itself back means that there is no text for it.
        const QString key = prefix + '_' + QString(entry.name).remove(' '), text = textOf(key);
        choices.push_back({text == key ? entry.name : text, entry.emoji});
    }
    const auto isBlank = [](const Choice &choice) { return choice.text.trimmed().isEmpty(); };
    // Unless the list brings a blank line of its own, one is put in front, so position 0 means
    // that nothing was chosen and the first entry moves to 1. Positions from QML count this line.
    if (std::ranges::none_of(choices, isBlank))
        choices.insert(choices.begin(), Choice());
    return choices;
}

std::vector<Choice> typesOf(const SystemBootstrap &system)
{
    return choicesOf(system.issueTypes, "IssueType");
}
std::vector<Choice> severitiesOf(const SystemBootstrap &system)
{
    return choicesOf(system.issueSeverities, "IssueSeverity");
}
std::vector<Choice> workaroundsOf(const SystemBootstrap &system)
{
    return choicesOf(system.issueWorkabilities, "IssueWorkability");
}
std::vector<Choice> frequenciesOf(const SystemBootstrap &system)
{
    return choicesOf(system.issueOccurrences, "IssueOccurrence");
}

QStringList textsOf(const std::vector<Choice> &choices)
{
    QStringList texts;
    for (const Choice &choice : choices)
        texts << choice.text;
    return texts;
}

// What the report is made of, for a worker
struct Report {
    Store store;
    ExportOptions options;
    IssueDetail detail;
    QStringList attachments;
    QUuid jobId; // null: none is open
    // Stays empty without an open job.
    UnstoredRecords unstored;
};

// Answers the attachments that could not be read.
Response<QStringList> storeReport(const Report &report)
try {
    // Without a job id this stays empty and build gets a null pointer in place of a job.
    std::optional<ExportJob> job;
    if (!report.jobId.isNull()) {
        Response<LoadedJob> loaded = SessionContext::loadJob(report.store, report.jobId);
        if (!loaded)
            return loaded;
        // The job was loaded from the store, so changes not stored yet must go in before the
        // export job takes it over.
        report.unstored.putInto(*loaded);
        job.emplace(std::move(*loaded), report.store, report.options);
    }
    const QString folder = report.store.db.dataFolder();
    const auto built = supportReport::build(folder, report.attachments, job ? &*job : nullptr);
    if (!built)
        return built;
    // A user without a company is logged with a null id.
    const QUuid company = report.store.user->company ? report.store.user->company->id : QUuid();
    const auto logged = events::logIssue(report.store, company, report.jobId, report.detail, built->path);
    if (!logged) {
        // The event would have pointed to the built file, so without the event the file is removed
        // again. Its id is taken from the file name up to the last dot, which therefore has to be
        // a UUID.
        supportReport::remove(folder, QUuid(QFileInfo(built->path).completeBaseName()));
        return logged;
    }
    return built->missing;
} catch (const std::exception &error) {
    // A standard exception becomes a failed Response, so the caller has one way to learn of
    // failures.
    return {RequestResult::Unavailable, failureText(error)};
}

} // namespace

ProblemReport::ProblemReport(QObject *parent)
    : QObject(parent)
    , _shell(*Shell::instance())
{
}

QStringList ProblemReport::types() const
{
    return textsOf(typesOf(*_shell.services.store.system));
}
QStringList ProblemReport::severities() const
{
    return textsOf(severitiesOf(*_shell.services.store.system));
}
QStringList ProblemReport::workarounds() const
{
    return textsOf(workaroundsOf(*_shell.services.store.system));
}
QStringList ProblemReport::frequencies() const
{
    return textsOf(frequenciesOf(*_shell.services.store.system));
}

void ProblemReport::send(const QVariantMap &values)
{
    if (_isSending)
        return;
    // Set before the task starts, so a second call is dropped until store has finished.
    _isSending = true;
    _error.clear();
    emit changed();
    start("report a problem", [this, values] { return store(values); });
}

static IssueDetail detailOf(const QVariantMap &values, const Shell &shell)
{
    const Services &services = shell.services;
    const SystemBootstrap &system = *services.store.system;
    const auto chosen = [&](const char *key, const std::vector<Choice> &choices) {
        // A missing key reads as 0, the first line. A negative position such as -1 becomes a huge
        // size_t and, like one past the end, gives a blank Choice.
        const auto place = size_t(values[key].toInt());
        return place < choices.size() ? choices[place] : Choice();
    };
    const Choice type = chosen("type", typesOf(system)), severity = chosen("severity", severitiesOf(system));
    const Device *head = services.hardware.connectedDevice();
    const Installation &here = Installation::here();
    const UserState &user = *services.store.user;

    IssueDetail detail;
    // The values go in by position, so their order must match the members of the detail. Of the
    // four choices, only type and severity bring their emoji along.
    detail.userDetail
        = {values["summary"].toString(),
           type.text,
           type.emoji,
           severity.text,
           severity.emoji,
           chosen("workaround", workaroundsOf(system)).text,
           chosen("frequency", frequenciesOf(system)).text,
           values["steps"].toString(),
           values["actual"].toString(),
           values["expected"].toString()};
    // An open session counts as "Job", none as "Dashboard". A missing head leaves its identifier
    // empty.
    detail.systemDetail
        = {shell.cloudName,
           shell.session ? "Job" : "Dashboard",
           here.version,
           here.osBuildVersion,
           here.machineName,
           head ? head->identifier() : QString(""),
           QString::fromUtf8(services.settings.content()),
           QString::fromUtf8(services.userSettings.content())};
    if (shell.session)
        detail.jobName = shell.session->job->entity.name;
    detail.companyName = shell.companyName();
    detail.submittedByName = user.user.fullName();
    detail.submittedByEmail = user.user.email;
    return detail;
}

QCoro::Task<> ProblemReport::store(QVariantMap values)
{
    const QPointer self(this);
    // The last two, the job id and the unstored records, are filled in below if a job is open.
    Report report{
        _shell.services.store, _shell.exportOptions(), detailOf(values, _shell), _files.paths(), {}, {}};
    // Only a weak pointer is held here during the wait, so this task doesn't keep a closed job
    // alive. The job id is read before the wait because the session may be gone afterwards.
    if (const std::weak_ptr session = _shell.session; !session.expired()) {
        report.jobId = _shell.session->job->entity.id;
        report.unstored = co_await unstoredRecords(session);
    }
    const Response<QStringList> stored = co_await onWorker(&storeReport, report);
    // Fetched anew and not through _shell, since this object may be gone by now. The events are
    // sent and the user is told even then.
    Shell &shell = *Shell::instance();
    if (stored) {
        emit shell.sendEvents();
        // Attachments that could not be read don't make the report fail; a warning names them. The
        // thanks appear only while a job is open.
        if (!stored->isEmpty())
            emit shell.warned(textOf("Report_Missing"), stored->join('\n'));
        else if (shell.session)
            emit shell.informed(textOf("Report_Title"), textOf("Report_Thanks"));
    }
    if (!self)
        co_return;
    // After a failure, the error is shown and send can be called again; sent is emitted only on
    // success.
    _isSending = false;
    _error = stored ? QString() : textOf("Report_NotMade").arg(stored.message);
    emit changed();
    if (stored)
        emit sent();
}

} // namespace vardel
