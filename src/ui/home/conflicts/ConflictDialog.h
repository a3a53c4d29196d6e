#pragma once

#include "ui/home/conflicts/ConflictComparison.h"
#include "ui/home/conflicts/ConflictListModel.h"

namespace vardel {

class HeldJob;
struct Services;

enum class ConflictDialogResult { Ignore, Update, Cancel };

// Asks which version to keep of everything that was changed both here and in the cloud, before a job opens.
class ConflictDialog : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(ConflictDialogModel)
    QML_UNCREATABLE("The home page has one")
    Q_PROPERTY(vardel::ConflictListModel *conflicts READ conflicts CONSTANT)
    Q_PROPERTY(QString jobName READ jobName NOTIFY opened)
    Q_PROPERTY(bool isBusy MEMBER _isBusy NOTIFY stateChanged) // decisions are being stored
    Q_PROPERTY(QString error MEMBER _error NOTIFY stateChanged) // why some were not
    // The current conflict; still the one before while the versions are compared
    Q_PROPERTY(QVariantList facts READ facts NOTIFY compared)
    Q_PROPERTY(bool hasPictures READ hasPictures NOTIFY compared)
    Q_PROPERTY(bool hasPhotos READ hasPhotos NOTIFY compared)
    Q_PROPERTY(QString notCompared READ notCompared NOTIFY compared) // why there are only facts
    Q_PROPERTY(vardel::ConflictVersion local READ local NOTIFY compared)
    Q_PROPERTY(vardel::ConflictVersion cloud READ cloud NOTIFY compared)
public:
    explicit ConflictDialog(Services &services);

    void open(QUuid jobId);
    Q_INVOKABLE void update(); // stores the decisions that were made
    Q_INVOKABLE void ignore() { close(ConflictDialogResult::Ignore); }
    Q_INVOKABLE void cancel() { close(ConflictDialogResult::Cancel); }

    ConflictListModel *conflicts() { return &_conflicts; }
    QUuid jobId() const { return _job->entity.id; } // as last opened
    QString jobName() const;
    bool isJobDeleted() const { return _isJobDeleted; } // as the user decided
    QVariantList facts() const { return _comparison.facts; }
    bool hasPictures() const { return _comparison.local.picture.list || _comparison.cloud.picture.list; }
    bool hasPhotos() const { return !_comparison.local.photo.isNull() || !_comparison.cloud.photo.isNull(); }
    QString notCompared() const { return _comparison.error; }
    ConflictVersion local() const { return _comparison.local; }
    ConflictVersion cloud() const { return _comparison.cloud; }

signals:
    void opened();
    void notOpened(const QString &reason);
    void closed(vardel::ConflictDialogResult result);
    void stateChanged();
    void compared();

private:
    void close(ConflictDialogResult result);
    void compare();
    void setState(bool isBusy, const QString &error);

    Services &_services;
    ConflictListModel _conflicts;
    std::shared_ptr<const ConflictedJob> _job;
    std::shared_ptr<const HeldJob> _held; // until the decisions are stored, no version changes
    ConflictComparison _comparison;
    int _wanted = 0; // comparisons
    bool _isComparing = false;
    bool _isBusy = false;
    bool _isJobDeleted = false;
    QString _error;
};

} // namespace vardel
