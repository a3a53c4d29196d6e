#pragma once

#include "exchange/Importer.h"
#include "storage/Store.h"

#include <QCoroTask>
#include <QObject>
#include <QPromise>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>

#include <optional>

namespace vardel {

class Dialogs;
class StyleMap;

// What files have become. Nothing of it is stored.
struct ImportedFiles {
    ImportedFiles() = default;

    std::vector<DrawingEntity> pages; // in the order in which they were read
    QStringList pageFiles; // from which they come
    std::vector<LoadedJob> jobs;
    std::optional<DropinEntity> dropIn;
};

// Brings in any mix of files: reads them on a worker, asks what it has to, and makes of them what the caller
// then stores. Its dialog opens only when there is something to ask or to tell, or when all takes its time.
class ImportAssistant : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one import")
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(Step step READ step NOTIFY changed)
    Q_PROPERTY(QString place READ place NOTIFY changed) // such as "1 of 3"; empty: it asks once or not at all
    Q_PROPERTY(QString file MEMBER _file NOTIFY changed) // which the step is about
    Q_PROPERTY(int filesLeft MEMBER _filesLeft NOTIFY changed) // to be read or made after this one
    Q_PROPERTY(QStringList errors MEMBER _errors NOTIFY changed) // of files that do not come in
    Q_PROPERTY(
        QStringList leftOut MEMBER _leftOut NOTIFY changed) // a line for each drawing that is not whole
    Q_PROPERTY(vardel::StyleMap *styles READ styles NOTIFY changed)
    Q_PROPERTY(int unit MEMBER _unit NOTIFY changed) // as DXF files number them
    Q_PROPERTY(int othersWithoutUnit READ othersWithoutUnit NOTIFY changed)
    Q_PROPERTY(bool isUnitOfOthers MEMBER _isUnitOfOthers NOTIFY changed)
    Q_PROPERTY(QVariantList styleSets READ styleSets CONSTANT) // maps of name and styles
    Q_PROPERTY(int styleSet MEMBER _styleSet NOTIFY changed) // for jobs: a place in that list
    Q_PROPERTY(
        QString ownSet MEMBER _ownSet NOTIFY changed) // that these jobs come with; empty: none of those
    Q_PROPERTY(bool canGoOn READ canGoOn NOTIFY changed)
    Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed)
    Q_PROPERTY(bool isLast READ isLast NOTIFY changed)
    Q_PROPERTY(bool hasEnded MEMBER _hasEnded NOTIFY ended)
public:
    enum Target { Pages, DropIn }; // what a drawing becomes
    enum Step { Reading, Layers, Unit, PageStyles, JobStyleSet, JobStyles, Making, Summary };
    Q_ENUM(Step)

    // Pages take edge styles of this set, jobs those of the company.
    ImportAssistant(
        const Store &store, const Units &units, EdgeStyles styles, QStringList files, Target target = Pages);
    ~ImportAssistant() override;

    // False: the user has changed his mind, or there is nothing, which he was told.
    QCoro::Task<bool> run(Dialogs &dialogs);
    ImportedFiles made;

    QString title() const;
    Step step() const { return _step; }
    QString place() const;
    StyleMap *styles() const;
    int othersWithoutUnit() const;
    QVariantList styleSets() const;
    bool canGoOn() const;
    bool canGoBack() const { return isAsking() && !_answered.empty(); }
    bool isLast() const;

    Q_INVOKABLE void next();
    Q_INVOKABLE void back();
    Q_INVOKABLE void cancel() { _isCancelled = true; }

signals:
    void changed();
    void ended(); // the dialog is to close

private:
    struct Question {
        Step step;
        std::size_t file = 0; // its place; that of layers means nothing
        std::shared_ptr<StyleMap> styles = {};
    };

    bool isAsking() const { return _step != Reading && _step != Making && _step != Summary; }
    int ownSetOf(const Importer &job) const; // its place in _styleSets; -1: the company doesn't have it
    int setFor(const Importer &job) const; // the one that it gets
    QCoro::Task<> read();
    QCoro::Task<> make();
    void planQuestions();
    void planJobStyles();
    void addQuestion(Step step, std::size_t file, std::shared_ptr<StyleMap> styles = {});
    void ask(std::size_t question);
    std::size_t following() const;
    void work(Step step, const QString &path, qsizetype filesLeft);
    void fail(const QString &path, const QString &reason);
    void tell();
    void end();
    bool hasMade() const { return !made.pages.empty() || !made.jobs.empty() || made.dropIn; }

    const Store _store;
    const EdgeStyles _target;
    const std::vector<EdgeStyles> _styleSets; // from which jobs may choose
    const Target _drawingsBecome;
    const QStringList _paths;

    std::vector<Importer> _files;
    DxfChoices _choices;
    std::vector<Question> _questions;
    std::size_t _at = 0;
    std::vector<std::size_t> _answered; // the way back

    Step _step = Reading;
    QString _file;
    int _filesLeft = 0, _unit, _styleSet = 0;
    QString _ownSet;
    QHash<int, int> _chosenSets; // by the one that the jobs come with
    bool _isUnitOfOthers = false;
    QStringList _errors, _allErrors; // until the user goes on, and all
    QStringList _leftOut;
    std::optional<QPromise<void>> _hasNews; // for run()
    bool _hasEnded = false, _isCancelled = false;
};

} // namespace vardel
