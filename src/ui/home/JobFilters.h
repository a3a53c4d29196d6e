#pragma once

#include "storage/JobSummary.h"

#include <QDate>
#include <QObject>
#include <QTimer>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>

namespace vardel {

struct SessionServices;

// Which jobs the list shows, by their last change, their status and who worked on them: as the user has
// chosen for each company. Nothing chosen, or all there is, hides nothing.
class JobFilters : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList dateChoices READ dateChoices CONSTANT) // maps of id and name; the last is a range
    Q_PROPERTY(int dates READ dates NOTIFY changed) // the id of one of them
    Q_PROPERTY(QString datesText READ datesText NOTIFY changed) // empty: of any age
    Q_PROPERTY(QDateTime firstDay READ firstDay NOTIFY changed) // of a range of dates
    Q_PROPERTY(QDateTime lastDay READ lastDay NOTIFY changed)
    // Maps of id, name and isChosen; statuses have a color, the user is marked with isMe
    Q_PROPERTY(QVariantList statuses READ statuses NOTIFY changed)
    Q_PROPERTY(QVariantList people READ people NOTIFY changed)
public:
    explicit JobFilters(QObject *parent = nullptr);

    JobFilter current(QDate today = QDate::currentDate()) const;
    void open(); // for the user to change them; at first he is shown his own jobs
    // Keys: dates, firstDay, lastDay, and statuses and people as the user saw them, with id and isChosen
    Q_INVOKABLE void save(const QVariantMap &choice);
    void showPeople(const QList<QUuid> &ids); // none: all
    Q_INVOKABLE void showStatuses(const QList<int> &ids); // as well

    QVariantList dateChoices() const;
    int dates() const;
    QString datesText() const;
    QDateTime firstDay() const;
    QDateTime lastDay() const;
    QVariantList statuses() const;
    QVariantList people() const;

signals:
    void changed(); // or another company is shown

private:
    struct Range {
        QDate first, last;
    };
    std::optional<Range> range() const; // chosen by the user
    QUuid companyId() const;

    SessionServices &_services;
    QTimer _soon; // until what was chosen at once is told
};

} // namespace vardel
