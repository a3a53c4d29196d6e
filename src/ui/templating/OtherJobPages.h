#pragma once

#include "exchange/Packages.h"
#include "session/Services.h"
#include "storage/JobSummary.h"
#include "ui/designer/PagePicker.h"
#include "ui/designer/StyleMap.h"

namespace vardel {

class JobContext;

// The jobs of the company but the open one, by name.
class OtherJobs : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
public:
    void setJobs(std::vector<JobSummary> jobs);
    void search(const QString &text); // in names and references, and who made or changed a job

    int rowCount(const QModelIndex & = {}) const override { return int(_found.size()); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    std::vector<JobSummary> _jobs;
    std::vector<const JobSummary *> _found;
    QString _text;
};

// Pages that the user picks for the open job, out of a stored job or of a file that holds one, and what
// becomes of their edge styles. The other job is only read.
class OtherJobPages : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString fileName READ fileName CONSTANT) // empty: a stored job is chosen first
    Q_PROPERTY(vardel::OtherJobs *jobs READ jobs CONSTANT)
    Q_PROPERTY(QString jobId READ jobId NOTIFY changed) // the chosen one
    Q_PROPERTY(QString progress MEMBER _progress NOTIFY changed) // of reading a file
    Q_PROPERTY(QString error MEMBER _error NOTIFY changed)
    Q_PROPERTY(vardel::PagePicker *pages READ pages NOTIFY changed) // null until the job is read
    Q_PROPERTY(vardel::StyleMap *styles READ styles NOTIFY changed) // null: the open job has them all
    Q_PROPERTY(bool canRemove MEMBER _canRemove NOTIFY changed) // the pages from the other job
    Q_PROPERTY(bool removes MEMBER removes NOTIFY changed)
    Q_PROPERTY(bool isConfirmed MEMBER isConfirmed)
public:
    OtherJobPages(const SessionServices &services, const JobContext &openJob, const QString &file);
    ~OtherJobPages() override;

    QString fileName() const;
    OtherJobs *jobs() { return &_jobs; }
    QString jobId() const { return _jobId.isNull() ? QString() : _jobId.toString(QUuid::WithoutBraces); }
    PagePicker *pages() const;
    StyleMap *styles() const { return _styles.get(); }

    Q_INVOKABLE void search(const QString &text);
    Q_INVOKABLE void choose(const QString &jobId);
    void letGo(); // of what was read

    bool removes = false;
    bool isConfirmed = false;

signals:
    void changed();

private:
    class Source;

    void listJobs(QUuid openJob);
    void read();
    void take(LoadedJob job, bool canRemove);

    const SessionServices _services;
    const std::shared_ptr<const EdgeStyleSetEntity> _target;
    const QString _file;
    OtherJobs _jobs;
    QUuid _jobId;
    std::unique_ptr<Source> _source;
    std::unique_ptr<StyleMap> _styles;
    QString _progress, _error;
    bool _canRemove = false;
    int _lastRequest = 0; // answers to earlier ones are dropped
};

} // namespace vardel
