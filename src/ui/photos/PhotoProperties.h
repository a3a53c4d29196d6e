#pragma once

#include "model/entities/MarkUp.h"
#include "session/JobPhotos.h"
#include "ui/photos/PhotoPageChoice.h"

#include <QTimer>

namespace vardel {

class JobContext;

// Name, page and notes of the selected photos. What the user changes is stored by itself as soon as he
// pauses, at the latest when other photos are shown. Where several differ, a field says so, and only what he
// changes is written.
class PhotoProperties : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the photos page has one")
    Q_PROPERTY(int count READ count NOTIFY changed) // of the photos
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed)
    Q_PROPERTY(QString notes READ notes WRITE setNotes NOTIFY changed)
    Q_PROPERTY(bool areNamesMixed MEMBER _areNamesMixed NOTIFY changed)
    Q_PROPERTY(bool areNotesMixed MEMBER _areNotesMixed NOTIFY changed)
    Q_PROPERTY(bool isComposing MEMBER _isComposing) // an input method, a word that is no text yet
    Q_PROPERTY(vardel::PhotoPageChoice *page READ page CONSTANT)
    Q_PROPERTY(QImage image READ image NOTIFY imageChanged) // of a single photo; null while it is read
    Q_PROPERTY(vardel::SharedMarkUps markUps READ markUps NOTIFY imageChanged) // on it
    Q_PROPERTY(bool isMissing MEMBER _isMissing NOTIFY imageChanged) // its file is not on this computer
    Q_PROPERTY(QStringList facts READ facts NOTIFY imageChanged) // size, time and author of a single photo
public:
    explicit PhotoProperties(QObject *parent);

    void setSession(const std::shared_ptr<SessionContext> &session);
    void show(const JobPhotos::List &photos); // those before are stored
    Q_INVOKABLE void save();

    int count() const { return int(_photos.size()); }
    QString name() const { return _name; }
    void setName(const QString &name);
    QString notes() const { return _notes; }
    void setNotes(const QString &notes);
    PhotoPageChoice *page() { return &_page; }
    QImage image() const;
    SharedMarkUps markUps() const;
    QStringList facts() const;
    bool isBeingTyped() const { return _isNameNew || _areNotesNew || _isComposing; }

signals:
    void changed();
    void imageChanged();

private:
    void fill();

    std::shared_ptr<SessionContext> _session;
    JobPhotos::List _photos;
    PhotoPageChoice _page;
    QString _name, _notes;
    QUuid _newPage;
    bool _areNamesMixed = false, _areNotesMixed = false, _isMissing = false;
    bool _isComposing = false;
    QTimer _pause;
    bool _isNameNew = false, _areNotesNew = false, _isPageNew = false; // changed by the user, not stored yet
};

} // namespace vardel
