/*
 * Turns a list of files into pages, jobs or a drop-in, with questions that are planned once the
 * files are read. run() starts read(), which fills _files; planQuestions() then lists what is
 * unclear and ask() shows one question at a time. next() stores the answer and, after the last
 * one, starts make(), which hands each importer to a worker. Questions name files by their place
 * in _files, so that list must not change while they are asked. Meanwhile run() waits for tell()
 * and shows the dialog until end() is reached.
 */
#include "ui/import/ImportAssistant.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/Worker.h"
#include "storage/UserState.h"
#include "ui/Dialogs.h"
#include "ui/designer/EdgeStyleChoices.h"
#include "ui/designer/StyleMap.h"

#include <QFileInfo>
#include <QPointer>
#include <QTimer>
#include <set>

namespace vardel {

namespace {

std::vector<EdgeStyles> setsForJobs(const UserState &user)
{
    // The result has at least one set, which setFor() relies on when it falls back to place 0.
    std::vector<EdgeStyles> sets = user.activeEdgeStyleSets();
    if (sets.empty())
        sets.push_back(user.firstOrDefaultEdgeStyleSet());
    return sets;
}

QStringList sorted(QStringList files)
{
    sortFiles(files);
    return files;
}

QString nameOf(const QString &path)
{
    return QFileInfo(path).fileName();
}

// What makeOf() needs to know, gathered in one value so that it reads no member of the assistant
// from the worker.
struct Choices {
    Choices(EdgeStyles styles, DxfChoices dxf, bool makesDropIn)
        : styles(std::move(styles))
        , dxf(std::move(dxf))
        , makesDropIn(makesDropIn)
    {
    }

    EdgeStyles styles;
    DxfChoices dxf;
    bool makesDropIn;
    QHash<int, int> replaced{};
};

// Edge styles that a file brings, and what they become
std::shared_ptr<StyleMap> mapOf(const Importer &file, const EdgeStyles &styles)
{
    // A file without a set of its own has its styles looked up in the target set.
    const EdgeStyleSetEntity &own = file.edgeStyles() ? *file.edgeStyles() : *styles;
    return std::make_shared<StyleMap>(styles, proposeStyles(&own, *styles, file.usedStyles()));
}

struct MadeFile {
    ImportedFiles made;
    QMap<QString, int> skipped;
};

// On a worker
Response<MadeFile> makeOf(Importer file, const Choices &choices)
{
    MadeFile result;
    ImportedFiles &made = result.made;
    if (file.isJob()) {
        if (const int missing = file.missingPages())
            result.skipped[textOf(missing == 1 ? "Import_MissingPage" : "Import_MissingPages")] = missing;
        // Counted before makeJob() consumes the importer. They are told as left out only if the
        // job ends up with no layout at all: two nested ones and an empty list give an entry of 2.
        const int layouts = file.nestedLayouts();
        made.jobs.push_back(std::move(file).makeJob(choices.styles, choices.replaced));
        if (layouts && made.jobs.back().layouts.empty())
            result.skipped[textOf(layouts == 1 ? "Import_Layout" : "Import_Layouts")] = layouts;
    } else if (choices.makesDropIn) {
        Response<ImportedDropIn> imported = std::move(file).makeDropIn(choices.styles, choices.dxf);
        if (!imported)
            return imported;
        made.dropIn = std::move(imported->dropIn);
        result.skipped = imported->skipped;
    } else {
        Response<ImportedPages> imported
            = std::move(file).makePages(choices.styles, choices.dxf, choices.replaced);
        if (!imported)
            return imported;
        made.pages = std::move(imported->pages);
        result.skipped = imported->skipped;
    }
    return result;
}

QString toldOf(const QString &path, const QMap<QString, int> &skipped)
{
    // The map is ordered by its keys, so with 2 under "arcs" and 1 under "text" the line for a.dxf
    // is "a.dxf: 2 arcs, 1 text".
    QStringList kinds;
    for (auto kind = skipped.begin(); kind != skipped.end(); ++kind)
        kinds << QString::number(*kind) + ' ' + kind.key();
    return nameOf(path) + ": " + kinds.join(", ");
}

const char *eventOf(const QString &path)
{
    return kindOfFile(path) == FileKind::Dxf ? "Template.Job" : "Dashboard.Job";
}

QString whatOf(const QString &path)
{
    const FileKind kind = kindOfFile(path);
    return kind == FileKind::Dxf ? "Import DXF" : isJobFile(kind) ? "Import Job" : "Import KVD";
}

void logMade(const QString &path, const ImportedFiles &made)
{
    LogProperties facts;
    for (const LoadedJob &loaded : made.jobs)
        facts = {{"fileName", nameOf(path)}, {"jobName", loaded.job.name}, {"jobRef", loaded.job.reference}};
    if (kindOfFile(path) != FileKind::Dxf)
        for (const DrawingEntity &page : made.pages)
            facts = {{"drawingName", page.displayName()}};
    logEvent(eventOf(path), {{whatOf(path), "Success"}}, facts);
}

void logLayers(const DxfLayers &layers)
{
    logInfo("Template.Job", "DXF Layer to Edge Styles Mapping");
    for (const DxfLayerToEdge &layer : layers)
        logInfo(
            "Template.Job", "Layer To Edge Style",
            {{"edgeStyleId", QString::number(layer.edgeStyleId)},
             {"occurrences", QString::number(layer.occurrences)},
             {"layerColor", QString::number(layer.layerColor)},
             {"included", layer.included ? "True" : "False"}});
}

} // namespace

// _unit starts from _choices, which works because the class declares _choices before it.
ImportAssistant::ImportAssistant(
    const Store &store, const Units &units, EdgeStyles styles, QStringList files, Target target)
    : _store(store)
    , _target(std::move(styles))
    , _styleSets(setsForJobs(*store.user))
    , _drawingsBecome(target)
    , _paths(sorted(std::move(files)))
    , _choices(units)
    , _unit(int(_choices.unit))
{
}

// Importers that were not made into anything and results that the caller has not moved out of made
// are discarded here.
ImportAssistant::~ImportAssistant()
{
    discard(std::move(_files));
    discard(std::move(made));
}

QCoro::Task<bool> ImportAssistant::run(Dialogs &dialogs)
{
    _hasNews.emplace();
    _hasNews->start();
    // The future is taken before anything can call tell(), which drops the promise. It comes true
    // after 300 ms or at the first question, the summary or the end, whichever is first, so a
    // quick import without questions opens no dialog.
    auto hasNews = _hasNews->future();
    QTimer::singleShot(std::chrono::milliseconds(300), this, &ImportAssistant::tell);
    start("import files", [this] { return read(); });
    co_await hasNews;
    while (!_hasEnded) {
        if (dialogs.isOpen()) { // the user is busy
            const QFuture<void> change = QtFuture::connect(&dialogs, &Dialogs::changed);
            co_await change;
            if (change.isCanceled()) // they are gone
                co_return false;
            continue;
        }
        const bool isShown = co_await dialogs.showDialog("ImportDialog", *this);
        // False while some dialog is open leads to another round, which waits until that one has
        // changed. In the other cases the dialog was shown or cannot be, and the loop ends.
        if (isShown || !dialogs.isOpen())
            break;
    }
    // A dialog that closes before end() counts as a change of mind, even without cancel().
    if (!_hasEnded || _isCancelled) // what is still being made comes to nothing
        co_return false;
    if (!hasMade()) {
        const PromptText text(textOf("Import_None"), _allErrors.join('\n'), textOf("Button_Close"));
        co_await dialogs.prompt(text, this);
    }
    co_return hasMade();
}

void ImportAssistant::tell()
{
    emit changed();
    // The promise is finished once. Later calls just announce the change to the open dialog.
    if (!_hasNews)
        return;
    _hasNews->finish();
    _hasNews.reset();
}

void ImportAssistant::end()
{
    // Set before tell(), because run() tests it when it wakes and would otherwise open the dialog
    // for an import that is over.
    _hasEnded = true;
    emit ended();
    tell();
}

void ImportAssistant::work(Step step, const QString &path, qsizetype filesLeft)
{
    _step = step;
    _file = nameOf(path);
    _filesLeft = int(filesLeft);
    emit changed();
}

void ImportAssistant::fail(const QString &path, const QString &reason)
{
    logEvent(eventOf(path), {{whatOf(path), "Failure"}}, {{"fileName", nameOf(path)}, {"error", reason}});
    _errors << reason;
    _allErrors << reason;
    emit changed();
}

QCoro::Task<> ImportAssistant::read()
{
    // The assistant can be destroyed while a worker reads. After each wait self is therefore
    // tested before a member is touched, and the worker gets copies of store and styles that
    // belong to the coroutine.
    const QPointer self(this);
    const Store store = _store;
    const EdgeStyles styles = _target;
    for (qsizetype i = 0; i < _paths.size(); ++i) {
        const QString path = _paths[i];
        // Of three paths the first leaves 3 - 0 - 1 = 2 to come.
        work(Reading, path, _paths.size() - i - 1);
        Response<Importer> file = co_await onWorker(&Importer::read, store, path, styles);
        if (!self) {
            discard(std::move(*file));
            co_return;
        }
        if (file)
            _files.push_back(std::move(*file));
        else
            fail(path, file.message);
    }
    planQuestions();
    if (_questions.empty())
        co_await make();
    else
        ask(0);
}

QCoro::Task<> ImportAssistant::make()
{
    const QPointer self(this);
    // The importers move into the coroutine, which can then discard the rest by itself if the
    // assistant goes away. Their places stay the same, so question.file still fits.
    std::vector<Importer> files = std::exchange(_files, {});
    for (std::size_t i = 0; i < files.size(); ++i) {
        const QString path = files[i].path();
        work(Making, path, qsizetype(files.size() - i) - 1);
        // Chosen before the importer is moved to the worker, as both isJob() and setFor() read it.
        // Jobs get a set of the company, drawings the target set.
        const EdgeStyles &styles = files[i].isJob() ? _styleSets[std::size_t(setFor(files[i]))] : _target;
        Choices choices(styles, _choices, _drawingsBecome == DropIn);
        // At most one question fits a file, since PageStyles are asked for drawings and JobStyles
        // for jobs. Layers has to be excluded: it carries place 0 without meaning the first file,
        // which would otherwise take its replacements.
        for (const Question &question : _questions)
            if (question.file == i && question.styles && question.step != Layers)
                choices.replaced = question.styles->replacements();
        Response<MadeFile> one = co_await onWorker(&makeOf, std::move(files[i]), choices);
        if (!self) {
            discard(std::move(*one));
            discard(std::move(files));
            co_return;
        }
        if (!one) {
            fail(path, one.message);
            continue;
        }
        logMade(path, one->made);
        if (!one->made.pages.empty())
            made.pageFiles << path;
        std::ranges::move(one->made.pages, std::back_inserter(made.pages));
        std::ranges::move(one->made.jobs, std::back_inserter(made.jobs));
        if (one->made.dropIn)
            made.dropIn = std::move(one->made.dropIn);
        if (!one->skipped.isEmpty())
            _leftOut << toldOf(path, one->skipped);
    }
    // If nothing was made, run() tells the errors in a prompt instead. Errors from before the last
    // next() are no longer in _errors and do not call for a summary.
    if (!hasMade() || (_errors.isEmpty() && _leftOut.isEmpty()))
        co_return end();
    _step = Summary;
    tell();
}

int ImportAssistant::ownSetOf(const Importer &job) const
{
    const auto own = std::ranges::find(_styleSets, job.job().edgeStyleSetId, &EdgeStyleSetEntity::id);
    return own == _styleSets.end() ? -1 : int(own - _styleSets.begin());
}

int ImportAssistant::setFor(const Importer &job) const
{
    const int own = ownSetOf(job);
    // A job with the unknown set -1 and no choice gets max(-1, 0) = 0, the first set. If 1 was
    // chosen for jobs with set 2, each of them gets 1.
    return _chosenSets.value(own, std::max(own, 0));
}

void ImportAssistant::planQuestions()
{
    // The layers of the files gather in one list, so one question covers them all.
    for (const Importer &file : _files)
        addLayers(_choices.layers, file.layers());
    if (!_choices.layers.empty()) {
        logLayers(_choices.layers);
        addQuestion(Layers, 0, std::make_shared<LayerStyleMap>(_target, _choices.layers));
    }
    for (std::size_t i = 0; i < _files.size(); ++i)
        if (!_files[i].hasUnit())
            addQuestion(Unit, i);
    for (std::size_t i = 0; i < _files.size(); ++i) {
        const Importer &file = _files[i];
        const auto isKnown = std::bind_front(&isKnownStyle, file.edgeStyles().get(), std::cref(*_target));
        if (!file.isJob() && !std::ranges::all_of(file.usedStyles(), isKnown))
            addQuestion(PageStyles, i, mapOf(file, _target));
    }
    std::set<int> asked; // once for all jobs that come with the same set, and for those from elsewhere
    // With a single set there is nothing to choose. For jobs whose own sets are 1, 1 and -1,
    // insert() succeeds for the first and the third, which gives two questions.
    for (std::size_t i = 0; i < _files.size() && _styleSets.size() > 1; ++i)
        if (_files[i].isJob() && asked.insert(ownSetOf(_files[i])).second)
            addQuestion(JobStyleSet, i);
    planJobStyles();
}

void ImportAssistant::planJobStyles()
{
    // Runs again after each choice of a set, so the old questions go first. They are at the end of
    // the list, and the places in _at and _answered, which come before them, stay valid.
    std::erase_if(_questions, [](const Question &question) { return question.step == JobStyles; });
    for (std::size_t i = 0; i < _files.size(); ++i) {
        const Importer &file = _files[i];
        // A job that keeps its own set needs no replacements.
        if (file.isJob() && setFor(file) != ownSetOf(file) && !file.usedStyles().empty())
            addQuestion(JobStyles, i, mapOf(file, _styleSets[std::size_t(setFor(file))]));
    }
}

void ImportAssistant::addQuestion(Step step, std::size_t file, std::shared_ptr<StyleMap> styles)
{
    // canGoOn() depends on how many layers are included, so a change there has to reach the
    // dialog.
    if (styles)
        connect(styles.get(), &StyleMap::includedChanged, this, &ImportAssistant::changed);
    _questions.push_back({step, file, std::move(styles)});
}

void ImportAssistant::ask(std::size_t question)
{
    _at = question;
    const auto &[step, file, styles] = _questions[_at];
    _step = step;
    _file = step == Layers || step == JobStyleSet ? QString() : _files[file].name();
    if (step == JobStyleSet) {
        _styleSet = setFor(_files[file]);
        const int own = ownSetOf(_files[file]);
        _ownSet = own < 0 ? QString() : _styleSets[std::size_t(own)]->name;
    }
    // A file that was answered before shows its unit again; another one starts with the unit given
    // last.
    if (step == Unit)
        _unit = int(_choices.units.value(_files[file].path(), DxfUnit(_unit)));
    tell();
}

// The next one that is still open
std::size_t ImportAssistant::following() const
{
    // Relies on the unit questions being neighbours. If they are at 1, 2 and 3 and the user is at
    // 1, the answer for the others too leads to 4, otherwise to 2.
    std::size_t next = _at + 1;
    while (_step == Unit && _isUnitOfOthers && next < _questions.size() && _questions[next].step == Unit)
        ++next;
    return next;
}

void ImportAssistant::next()
{
    if (_step == Summary)
        return end();
    if (!canGoOn())
        return;
    _errors.clear();
    // Determined before planJobStyles() rebuilds the end of the list. The place stays right, as
    // that changes nothing before it.
    const std::size_t next = following();
    // The cast holds because planQuestions() gives the question about layers a LayerStyleMap.
    if (_step == Layers)
        _choices.layers = static_cast<const LayerStyleMap &>(*styles()).layers();
    // Also gives the unit to the files whose questions are passed over.
    for (std::size_t i = _at; _step == Unit && i < next; ++i)
        _choices.units[_files[_questions[i].file].path()] = DxfUnit(_unit);
    if (_step == JobStyleSet) {
        _chosenSets[ownSetOf(_files[_questions[_at].file])] = _styleSet;
        planJobStyles();
    }
    // The size is read after the replanning. If the choice of a set was the last of three
    // questions, next is 3; one new question about job styles makes the size 4, and the user is
    // asked that too.
    if (next == _questions.size())
        return start("make pages and jobs", [this] { return make(); });
    _answered.push_back(_at);
    ask(next);
}

void ImportAssistant::back()
{
    if (!canGoBack())
        return;
    // Only questions that were shown are in _answered, so the way back leaves out the units that
    // were passed over.
    const std::size_t last = _answered.back();
    _answered.pop_back();
    ask(last);
}

QString ImportAssistant::title() const
{
    return _paths.size() == 1 ? textOf("Import_File").arg(nameOf(_paths.front()))
                              : textOf("Import_Files").arg(_paths.size());
}

QString ImportAssistant::place() const
{
    // Answered ones, this one and those from following() on. With five questions, one answered and
    // units at 1 to 3, the flag at place 1 gives 1 + 1 + 5 - 4 = 3, so this is step 2 of 3.
    const std::size_t count = _answered.size() + 1 + _questions.size() - following();
    return isAsking() && count > 1 ? textOf("Assistant_Step").arg(_answered.size() + 1).arg(count)
                                   : QString();
}

StyleMap *ImportAssistant::styles() const
{
    return isAsking() ? _questions[_at].styles.get() : nullptr;
}

int ImportAssistant::othersWithoutUnit() const
{
    // Without questions _at + 1 is 1 but the size 0, and subspan() must not start behind the end.
    const auto later = std::span(_questions).subspan(std::min(_at + 1, _questions.size()));
    return int(std::ranges::count(later, Unit, &Question::step));
}

QVariantList ImportAssistant::styleSets() const
{
    QVariantList sets;
    for (const EdgeStyles &set : _styleSets)
        sets << QVariantMap{{"name", set->name}, {"styles", edgeStyleChoices(*set)}};
    return sets;
}

bool ImportAssistant::canGoOn() const
{
    // Layers can be left only with at least one included.
    return _step == Summary || (isAsking() && (_step != Layers || styles()->includedCount() > 0));
}

bool ImportAssistant::isLast() const
{
    const auto mayLackSomething // which is told then
        = [this](const Importer &file) {
              // These can lead to the summary after make(), so the question before is not called
              // the last. For a drawing, what it skips is known only once it is made.
              return file.isDrawing() || file.missingPages()
                  || (file.nestedLayouts() && setFor(file) != ownSetOf(file));
          };
    return _step == Summary
        || (isAsking() && following() == _questions.size() && std::ranges::none_of(_files, mayLackSomething));
}

} // namespace vardel
