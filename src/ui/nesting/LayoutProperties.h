/*
 * Carries copies of a layout's name, manufacturing mark and thumbnail into a dialog and brings the
 * user's answer back. The layout itself stays untouched here: whoever opened the dialog reads the
 * answer afterwards and copies the values over if it is Saved.
 */
#pragma once

#include "session/LayoutContext.h"

#include <QtQml/qqmlregistration.h>

namespace vardel {

// What can be changed about a layout, for one dialog.
class LayoutProperties : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString name MEMBER name CONSTANT)
    Q_PROPERTY(bool isToManufacture MEMBER isToManufacture CONSTANT)
    Q_PROPERTY(QImage thumbnail MEMBER thumbnail CONSTANT)
public:
    enum Answer { Cancelled, Saved, Remove };

    explicit LayoutProperties(const LayoutContext &layout)
        : name(layout.entity.name)
        , isToManufacture(layout.entity.willManufacturer)
        , thumbnail(layout.thumbnail)
    {
    }
    Q_INVOKABLE void save(const QString &newName, bool willBeManufactured)
    {
        name = newName.trimmed();
        isToManufacture = willBeManufactured;
        answer = Saved;
    }
    Q_INVOKABLE void remove() { answer = Remove; }

    QString name;
    bool isToManufacture;
    QImage thumbnail;
    // Holds if the dialog closes without save or remove, so that closing it changes nothing.
    Answer answer = Cancelled;
};

} // namespace vardel
