/*
 * Carries a page's properties into a dialog and the user's answer back out: the constructor copies
 * them from the page, the dialog calls save() or remove(), and whoever opened it reads the answer
 * and the fields. The page itself is not changed here.
 */
#pragma once

#include "session/DrawingContext.h"

#include <QtQml/qqmlregistration.h>

namespace vardel {

// What can be changed about a page, for one dialog.
class PageProperties : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString name MEMBER name CONSTANT)
    Q_PROPERTY(QString namelessName MEMBER namelessName CONSTANT) // while it has none of its own
    Q_PROPERTY(QString notes MEMBER notes CONSTANT)
    Q_PROPERTY(bool isReferenceOnly MEMBER isReferenceOnly CONSTANT)
    Q_PROPERTY(QImage thumbnail MEMBER thumbnail CONSTANT)
public:
    enum Answer { Cancelled, Saved, Remove };

    explicit PageProperties(const DrawingContext &page)
        : name(page.entity.name.trimmed())
        , namelessName(page.entity.namelessDisplayName())
        , notes(page.entity.notes)
        , thumbnail(page.thumbnail)
        , isReferenceOnly(page.entity.isReferenceOnly)
    {
    }
    Q_INVOKABLE void save(const QString &newName, const QString &newNotes, bool isForReference)
    {
        // A name of blanks only becomes empty, as for a page without a name of its own.
        name = newName.trimmed();
        notes = newNotes;
        isReferenceOnly = isForReference;
        answer = Saved;
    }
    Q_INVOKABLE void remove() { answer = Remove; }

    QString name, namelessName, notes;
    QImage thumbnail;
    bool isReferenceOnly;
    // Stays so when the dialog closes without save() or remove().
    Answer answer = Cancelled;
};

} // namespace vardel
