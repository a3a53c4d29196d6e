/*
 * Writes pages and jobs as zip packages and reads them back, along with older files of plain JSON.
 * A package holds one JSON entry for each entity, named by a running number and the type id, and
 * reading goes by the ending of that name. The readers inside throw when something is wrong;
 * readFile catches this and makes a Response of it, so the public read functions wrap their work
 * in it. Jobs also pass through renewIds, which gives job, pages and layouts new ids and keeps the
 * references between them intact.
 */
#include "exchange/Packages.h"

#include "core/FailureText.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/Zip.h"
#include "model/JsonMembers.h"
#include "model/elements/TextElement.h"

#include <QFile>
#include <QFileInfo>

namespace vardel {

namespace {

// 256 MiB, for files of plain text; entries of packages are not measured against it.
constexpr qint64 kMaxText = 256 << 20;

// Writing

// Stored jobs begin some of their keys with a capital, files never do.
void add(ZipWriter &zip, int number, const TypedEntity &entity)
{
    // The id is no attribute, so it is put in by hand; entityOf takes it out again on reading.
    Json json{{"id", jsonOf(entity.id)}}, attributes = parseJson(entity.attributes());
    for (auto member = attributes.begin(); member != attributes.end(); ++member) {
        std::string key = member.key();
        // "Name" becomes "name". Keys that differ only in this capital fall together, and the one
        // visited later wins.
        if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z')
            key[0] += 'a' - 'A';
        json[key] = std::move(*member);
    }
    // Number 1 and type 401 give "00000001.401". The zeros keep the names in order when sorted as
    // text.
    zip.add(
        QStringLiteral("%1.%2").arg(number, 8, 10, QLatin1Char('0')).arg(int(entity.typeId)), dumpJson(json));
}

// Reading

// A window lays out each letter of a name: minutes for the longest that fits into a file.
void checkNames(const Json &json)
{
    // Exactly 100,000 letters still pass. The search goes down through nested objects and arrays,
    // so names deep inside a record are checked too.
    constexpr qsizetype kLongestName = 100'000;
    for (const char *key : {"name", "reference"})
        if (const Json *name = findKey(json, key); name && stringOf(*name).size() > kLongestName)
            throw std::runtime_error(textOf("Import_TooLarge").toStdString());
    for (const Json &part : json)
        if (part.is_structured())
            checkNames(part);
}

// Makes an entity from a JSON object: checks the names, takes out the id in any letter case and
// gives the rest to setAttributes. Without an id in the record, the entity keeps the one it was
// constructed with. Attributes that are refused count as coming from a newer program.
template <class Kind> Kind entityOf(Json json)
{
    if (!json.is_object())
        throw std::invalid_argument("no record");
    checkNames(json);
    Kind entity;
    for (auto member = json.begin(); member != json.end(); ++member) {
        if (qstricmp(member.key().c_str(), "id") == 0) { // it is no attribute
            entity.id = parseCanonical(stringOf(*member));
            // Erasing invalidates the iterator, so the loop has to end right here.
            json.erase(member);
            break;
        }
    }
    if (!entity.setAttributes(dumpJson(json)))
        throw std::runtime_error(textOf("Import_Newer").toStdString());
    return entity;
}

// Adds up the text of all text elements, going down into elements that hold others, so nesting
// does not hide text from the limit in pageOf.
qsizetype countLetters(const ElementList &elements)
{
    qsizetype count = 0;
    for (const ElementPtr &element : elements) {
        if (const auto *text = as<TextElement>(element))
            count += text->text.size();
        if (const ElementList *members = element->elements())
            count += countLetters(*members);
    }
    return count;
}

DrawingEntity pageOf(Json json)
{
    // The limit is for the sum over one page, not for a single text or the whole file.
    constexpr qsizetype kMostLetters = 2'000'000; // nobody writes that many, and to draw them takes minutes
    auto page = entityOf<DrawingEntity>(std::move(json));
    if (countLetters(page.elements) > kMostLetters)
        throw std::runtime_error(textOf("Import_TooLarge").toStdString());
    return page;
}

std::shared_ptr<const EdgeStyleSetEntity> edgeStylesOf(Json json)
{
    return std::make_shared<const EdgeStyleSetEntity>(entityOf<EdgeStyleSetEntity>(std::move(json)));
}

// Looks at the first four bytes and not at the ending of the name. A shorter file compares as
// unequal and is then read as text.
bool isZip(const QString &path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        throw std::runtime_error(file.errorString().toStdString());
    return file.read(4) == QByteArray("PK\3\4");
}

QByteArray readText(const QString &path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        throw std::runtime_error(file.errorString().toStdString());
    // Checked before reading, so that a huge file is not loaded into memory first.
    if (file.size() > kMaxText)
        throw std::runtime_error(textOf("Import_TooLarge").toStdString());
    return file.readAll();
}

// The members are pairs of a key and the variable to fill. As in entityOf, anything but an object
// throws invalid_argument, which readFile reports as damage.
template <class... Members> void readRecord(const Json &json, Members &&...members)
{
    if (!json.is_object())
        throw std::invalid_argument("no record");
    checkNames(json);
    readMembers(json, std::forward<Members>(members)...);
}

// The page of a record in an old file; none when it holds none.
std::optional<DrawingEntity> oldPage(const Json &record)
{
    QString id; // old programs put in any text
    readRecord(record, "uuid", id);
    // The first key with a value other than null wins, so "jobDocument" counts only when
    // "drawingEntity" is absent or null.
    for (const char *key : {"drawingEntity", "jobDocument"}) {
        const Json *page = findKey(record, key);
        if (!page || page->is_null())
            continue;
        auto drawing = pageOf(*page);
        // The uuid of the record is parsed only when the page has no id of its own, so odd text in
        // it does no harm otherwise.
        if (drawing.id.isNull())
            drawing.id = parseCanonical(id);
        return drawing;
    }
    return {};
}

LoadedJob readOldJob(const QByteArray &text, const ImportProgress &progress)
{
    // The version is searched for in the raw bytes before anything is parsed. The match is exact:
    // with a space after the colon the file would count as holding no job.
    if (!text.contains(R"("fileVersion":"2.0.0.0")"))
        throw std::runtime_error(
            textOf(text.contains(R"("fileVersion":"1.0.0.0")") ? "Import_OldFormat" : "Import_NoJob")
                .toStdString());
    const Json json = parseOutsideJson(text);
    LoadedJob loaded;
    JobEntity &job = loaded.job;
    QString information, layoutText;
    readRecord(
        json, "name", job.name, "reference", job.reference, "description", job.description, "jobStatusId",
        job.jobStatusId, "createdAt", job.createdAt, "informationJson", information, "layoutJson",
        layoutText);
    QStringList sequence;
    // This member and the layout are JSON texts inside JSON strings, so each has to be parsed a
    // second time.
    if (!information.isEmpty())
        readRecord(parseOutsideJson(information.toUtf8()), "documentSequence", sequence);
    for (const QString &id : sequence)
        job.drawingSequence << parseCanonical(id);
    // A job from an old file has exactly one layout, an empty one if the file has none.
    loaded.layouts.push_back(
        layoutText.isEmpty() ? LayoutEntity()
                             : entityOf<LayoutEntity>(parseOutsideJson(layoutText.toUtf8())));
    const Json *pages = findKey(json, "documents");
    if (!pages || !pages->is_array())
        return loaded;
    for (const Json &record : *pages) {
        std::optional<DrawingEntity> page = oldPage(record);
        if (!page)
            continue;
        loaded.drawings.push_back(std::move(*page));
        // The total is one more than the records: three pages report 1, 2 and 3 of 4. Records
        // without a page raise the total but not the step.
        if (progress)
            progress(
                textOf("Import_Drawings") + ' ' + loaded.drawings.back().name, int(loaded.drawings.size()),
                int(pages->size()) + 1);
    }
    return loaded;
}

// Entries may come in any order, since renewIds sorts the pages afterwards. Entries with other
// endings are skipped unread. If there are several jobs or sets of edge styles, the last one
// stays.
LoadedJob readJobPackage(const QString &path, const ImportProgress &progress)
{
    LoadedJob loaded;
    bool hasJob = false;
    ZipReader zip(path);
    for (int i = 0; i < zip.count(); ++i) {
        if (progress)
            progress(textOf("Import_Drawings"), i + 1, zip.count());
        const QString name = zip.name(i);
        if (name.endsWith("400")) {
            loaded.job = entityOf<JobEntity>(parseOutsideJson(zip.read(i)));
            hasJob = true;
        } else if (name.endsWith("301")) {
            loaded.edgeStyles = edgeStylesOf(parseOutsideJson(zip.read(i)));
        } else if (name.endsWith("401")) {
            loaded.drawings.push_back(pageOf(parseOutsideJson(zip.read(i))));
        } else if (name.endsWith("402")) {
            loaded.layouts.push_back(entityOf<LayoutEntity>(parseOutsideJson(zip.read(i))));
        }
    }
    if (!hasJob)
        throw std::runtime_error(textOf("Import_NoJob").toStdString());
    return loaded;
}

// Gives everything new ids, so that importing one file twice makes two separate jobs. The layouts
// and the sequence refer to pages by id and have to follow each change.
void renewIds(LoadedJob &loaded)
{
    loaded.job.id = QUuid::createUuid();
    loaded.job.jobDetailsId = {}; // no file holds them
    QList<QUuid> &sequence = loaded.job.drawingSequence;
    // A set, so that a page named twice counts once. With 5 different pages named and 3 in the
    // file, 2 are missing.
    const QSet<QUuid> named(sequence.begin(), sequence.end());
    loaded.missingPages = std::max(0, int(named.size()) - int(loaded.drawings.size()));
    // Files of other versions hold no ids: their pages lie in the order of the job then.
    const bool isInOrder
        = std::ranges::all_of(loaded.drawings, [](const DrawingEntity &page) { return page.id.isNull(); })
        && std::size_t(sequence.size()) == loaded.drawings.size();
    for (std::size_t i = 0; i < loaded.drawings.size(); ++i) {
        DrawingEntity &page = loaded.drawings[i];
        // The old id is what layouts and sequence still use. For pages without ids it is taken
        // from the same place in the sequence, which works only because both have the same length.
        const QUuid old = isInOrder ? sequence[qsizetype(i)] : page.id;
        page.id = QUuid::createUuid();
        if (old.isNull())
            continue;
        for (LayoutEntity &layout : loaded.layouts)
            layout.updateSlabShapesDrawingId(old, page.id);
        if (const auto place = sequence.indexOf(old); place >= 0)
            sequence[place] = page.id;
    }
    for (LayoutEntity &layout : loaded.layouts)
        layout.id = QUuid::createUuid();
    // Has to come after the loop, when the sequence names the new ids. It is then written anew
    // from the pages, so ids of missing pages drop out.
    loaded.orderPages(sequence);
    sequence.clear();
    for (const DrawingEntity &page : loaded.drawings)
        sequence << page.id;
}

// One log entry and one message for whatever is wrong with a file.
template <class Read> auto readFile(const QString &path, Read read) -> Response<decltype(read())>
{
    QString reason;
    try {
        return read();
    } catch (const std::exception &error) {
        logException("Service.FileIO", path, error);
        // The type of the exception picks the message: JSON errors and invalid_argument mean a
        // damaged file, others get their reason from failureText. New checks with a message of
        // their own should therefore throw runtime_error.
        const bool isDamaged = dynamic_cast<const Json::exception *>(&error)
            || dynamic_cast<const std::invalid_argument *>(&error); // it lacks what it has to have
        reason = isDamaged ? textOf("Import_Damaged") : failureText(error);
    }
    return {RequestResult::Invalid, textOf("Import_NotRead").arg(QFileInfo(path).fileName(), reason)};
}

} // namespace

// The page has to be a valid index into job.pages and the styles have to be set, as they are
// dereferenced.
ExportedFile pagePackage(const ExportJob &job, std::size_t page)
{
    ZipWriter zip(ZipWriter::Speed::Small);
    add(zip, 1, job.pages.at(page));
    add(zip, 2, *job.styles);
    return zip.finish();
}

// The index is ignored, since the package takes in all pages and layouts. The numbers run on
// through all entries, and the list of what was unreadable goes along with the file.
ExportedFile jobPackage(const ExportJob &job, std::size_t)
{
    ZipWriter zip(ZipWriter::Speed::Small);
    int number = 0;
    add(zip, ++number, job.job);
    add(zip, ++number, *job.styles);
    for (const DrawingEntity &page : job.pages)
        add(zip, ++number, page);
    for (const LayoutEntity &layout : job.layouts)
        add(zip, ++number, layout);
    return {zip.finish(), job.unreadable};
}

Response<ImportedPage> readPageFile(const QString &path)
{
    return readFile(path, [&] {
        ImportedPage imported;
        bool hasPage = false;
        if (isZip(path)) {
            ZipReader zip(path);
            for (int i = 0; i < zip.count(); ++i) {
                const QString name = zip.name(i);
                // Only a second page is refused; edge styles may stand before or after the page.
                if (hasPage && name.endsWith("401")) // the others would be lost
                    throw std::runtime_error(textOf("Import_SeveralPages").toStdString());
                if (name.endsWith("301")) {
                    imported.edgeStyles = edgeStylesOf(parseOutsideJson(zip.read(i)));
                } else if (name.endsWith("401")) {
                    imported.page = pageOf(parseOutsideJson(zip.read(i)));
                    hasPage = true;
                }
            }
        } else {
            const Json record = parseOutsideJson(readText(path));
            if (auto page = oldPage(record)) {
                imported.page = std::move(*page);
                // Has to follow the move above, which would otherwise overwrite the name and dates
                // taken from the record.
                readRecord(
                    record, "name", imported.page.name, "createdAt", imported.page.createdAt, "updatedAt",
                    imported.page.updatedAt);
                hasPage = true;
            }
        }
        if (!hasPage)
            throw std::runtime_error(textOf("Import_NoPage").toStdString());
        // The id from the file is dropped, so the page cannot be mistaken for one already stored.
        imported.page.id = {};
        return imported;
    });
}

Response<LoadedJob> readJobFile(const QString &path, const ImportProgress &progress)
{
    return readFile(path, [&] {
        LoadedJob loaded
            = isZip(path) ? readJobPackage(path, progress) : readOldJob(readText(path), progress);
        renewIds(loaded);
        return loaded;
    });
}

Response<LoadedJob> readJobFileFor(const Store &store, const QString &path, const ImportProgress &progress)
{
    // Checked first, so without a company the file is not even opened.
    if (!store.user->company)
        return {RequestResult::Unauthorized, textOf("Import_NoCompany")};
    Response<LoadedJob> loaded = readJobFile(path, progress);
    const QList<JobStatus> &statuses = store.user->company->jobStatuses;
    // A status the company does not know is replaced by its first one. If the company has no
    // statuses, the one from the file stays.
    if (loaded && !statuses.isEmpty()
        && std::ranges::find(statuses, loaded->job.jobStatusId, &JobStatus::id) == statuses.end())
        loaded->job.jobStatusId = statuses.first().id;
    return loaded;
}

} // namespace vardel
