#pragma once

#include "ui/designer/PagePicker.h"

#include <QImage>
#include <QUuid>

namespace vardel {

class SessionContext;

// The page to which photos are assigned, chosen among those of the job. The first row stands for the job in
// general.
class PhotoPageChoice : public PagePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the photos page has one")
    Q_PROPERTY(QString name READ name NOTIFY shownChanged)
    Q_PROPERTY(QImage thumbnail READ thumbnail NOTIFY shownChanged)
    Q_PROPERTY(bool hasPage READ hasPage NOTIFY shownChanged)
public:
    PhotoPageChoice();

    void setSession(const std::shared_ptr<SessionContext> &session); // shows the job in general
    void show(QUuid page); // a page that the job doesn't have counts as the job in general
    void showText(const QString &name); // nothing of the list, such as "several values"
    Q_INVOKABLE void choose(int row); // by the user

    QString name() const;
    QImage thumbnail() const;
    bool hasPage() const { return page() != nullptr; }

signals:
    void shownChanged();
    void chosen(QUuid page); // by the user; null: the job in general

protected:
    QVariant valueOf(int row, int role) const override;

private:
    std::shared_ptr<DrawingContext> page() const; // the one shown, or null
    void reload();

    std::shared_ptr<SessionContext> _session;
    QString _otherName;
};

} // namespace vardel
