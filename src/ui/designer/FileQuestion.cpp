/*
 * Lets the user choose files to open, a name for a new file or a folder, as a list model of one
 * folder at a time that is answered once. Folders are read and old files looked for on a thread
 * pool of its own, and the results return to the model through coroutines, which hold a QPointer
 * because the question may be gone by then. Files to open go from confirm() straight to finish();
 * new ones go through save(), which finishes by replace() or first asks with replaceWanted.
 * askForFiles() shows the dialog, waits for the answer and remembers the folder.
 */
#include "ui/designer/FileQuestion.h"

#include "core/TextOf.h"
#include "session/Worker.h"
#include "ui/Dialogs.h"
#include "ui/designer/FilePictures.h"
#include "ui/kit/Texts.h"

#include <QDir>
#include <QPointer>

namespace vardel {

namespace {

// The name "image" does more than choose an icon: data() offers a picture of the file just for
// entries that get it. The ending is compared without case, so "Plan.PDF" gets the icon of ".pdf".
const char *iconOf(const FolderContents::Entry &entry)
{
    static constexpr std::pair<const char *, const char *> kIcons[]
        = {{".dxf", "architecture"},   {".pdf", "picture_as_pdf"}, {".jpg", "image"},
           {".jpeg", "image"},         {".png", "image"},          {".zip", "folder_zip"},
           {".trovic", "inventory_2"}, {".kvdc", "inventory_2"}};
    if (entry.isFolder)
        return "folder";
    for (const auto &[ending, icon] : kIcons)
        if (entry.name.endsWith(QLatin1String(ending), Qt::CaseInsensitive))
            return icon;
    return "description";
}

// For looks into folders, since workers would run out: a network share out of reach keeps whoever looks at
// it. Never destroyed: that would wait for its threads.
QThreadPool &folderReaders()
{
    static auto *const pool = new QThreadPool;
    // Each look at a dead share holds a thread for as long as it hangs. Qt's default limit, about
    // one per processor core, would soon be reached, and then no folder could be read.
    pool->setMaxThreadCount(100);
    return *pool;
}

QList<QFileInfo> findOld(QStringList paths)
{
    QList<QFileInfo> old;
    for (const QString &path : paths)
        if (QFileInfo file(path); file.exists()) {
            // Fetches the attributes here, on the pool's thread, so that isDir() in save() needn't
            // go to the disk from the UI thread.
            file.stat();
            old << file;
        }
    return old;
}

} // namespace

FileQuestion::FileQuestion(
    Kind kind, const QStringList &suffixes, const QString &suggestion, QObject *page, const QString &folder)
    : QAbstractListModel(page)
    , kind(kind)
    , _suffixes(kind == Folder ? QStringList() : suffixes)
    , _forFolder(kind == Folder ? suffixes : QStringList())
    , _name(suggestion)
{
    constexpr int kLookForSticks = 2000; // milliseconds
    // Names for a folder question are kept apart from the suffixes. With no suffixes, readFolder()
    // lists folders alone.
    open(folder);
    connect(&_placesTimer, &QTimer::timeout, this, &FileQuestion::findPlaces);
    _placesTimer.setInterval(kLookForSticks);
    findPlaces();
}

QString FileQuestion::fileKinds() const
{
    QStringList kinds;
    for (const QString &suffix : _suffixes)
        if (suffix != "*")
            kinds << textOf("FileType_" + suffix);
    // Done on the translated texts, as different suffixes may share one.
    kinds.removeDuplicates();
    return kinds.join(", ");
}

void FileQuestion::findPlaces()
{
    start("find places for files", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        // The next round starts only after this one has come back, so a disk that hangs costs one
        // thread and not one every two seconds.
        _placesTimer.stop(); // a disk that sleeps is asked once
        const FilePlaces places = co_await QtConcurrent::run(&folderReaders(), &findFilePlaces);
        if (!self || _isAnswered)
            co_return;
        _placesTimer.start();
        // The list in the dialog is told only of real changes, not at every tick.
        if (std::exchange(_places, places) != places)
            emit placesChanged();
    });
}

QVariantList FileQuestion::places() const
{
    QVariantList places;
    for (const FilePlace &place : _places)
        places << QVariantMap{{"name", place.name}, {"path", place.path}, {"icon", place.icon}};
    return places;
}

QString FileQuestion::folderName() const
{
    const QString name = vardel::folderName(_shown.path);
    // The root has no file name, so "/" is shown as its path.
    return name.isEmpty() ? _shown.path : name;
}

QString FileQuestion::emptyText() const
{
    // The error goes before the note that there are no files. While the first folder is still
    // being read, the path is empty and nothing is said.
    if (!_shown.error.isEmpty())
        return _shown.error;
    return _shown.path.isEmpty() || !_shown.entries.empty() ? QString() : textOf("Files_None");
}

void FileQuestion::setName(const QString &name)
{
    if (name == _name)
        return;
    _name = name;
    // The error was about the old name.
    _error.clear();
    emit changed();
}

bool FileQuestion::canConfirm() const
{
    // A folder without write permission passes here; confirm() then says why it can't be used,
    // which a disabled button couldn't.
    if (!_shown.error.isEmpty() || _shown.path.isEmpty())
        return false;
    if (kind == SaveFile)
        return !_name.trimmed().isEmpty();
    return kind == Folder || std::ranges::find(_isPicked, true) != _isPicked.end();
}

bool FileQuestion::hasFiles() const
{
    return std::ranges::any_of(_shown.entries, [](const auto &entry) { return !entry.isFolder; });
}

void FileQuestion::open(const QString &folder)
{
    // Remembers the latest wish. If a slow folder A is opened and then B, the answer for A finds B
    // here and is dropped, whichever comes first.
    _wanted = folder;
    _isReading = true;
    emit changed();
    start("read a folder", [this, folder]() -> QCoro::Task<> {
        const QPointer self(this);
        const FolderContents read
            = co_await QtConcurrent::run(&folderReaders(), &readFolder, folder, _suffixes);
        if (!self || _wanted != folder)
            co_return;
        // Falls back to the documents only while nothing has been shown yet; later, a folder that
        // fails shows its error. The check for an empty folder keeps unreadable documents from
        // being opened over and over.
        if (_shown.path.isEmpty() && !read.error.isEmpty() && !folder.isEmpty())
            co_return open({}); // the stick of last time is gone
        beginResetModel();
        // Entries and picks have to change together within the reset, since data() uses the same
        // row for both. Picks don't survive a change of folder.
        _shown = read;
        _isPicked.assign(_shown.entries.size(), false);
        endResetModel();
        _isReading = false;
        _error.clear();
        _taps.rowsChanged();
        emit changed();
    });
}

void FileQuestion::goUp()
{
    open(QFileInfo(_shown.path).path());
}

void FileQuestion::activate(int row, QPointF at)
{
    // While a folder is being read, the rows are still those of the one before, so taps on them
    // are ignored.
    if (_taps.isRest(at) || isReading() || row < 0 || row >= rowCount())
        return;
    const FolderContents::Entry &entry = _shown.entries[std::size_t(row)];
    if (entry.isFolder)
        return open(QDir(_shown.path).filePath(entry.name));
    if (kind == SaveFile)
        return setName(entry.name);
    const bool isPicked = _isPicked[std::size_t(row)];
    if (kind == OpenFile)
        _isPicked.assign(_isPicked.size(), false);
    // With a single file to open, a tap always leaves its row picked and clears the others; with
    // several, it turns just its own row over.
    _isPicked[std::size_t(row)] = kind == OpenFile || !isPicked;
    emit dataChanged(index(0), index(rowCount() - 1), {IsPicked});
    emit changed();
}

void FileQuestion::toggleAll()
{
    if (isReading() || !hasFiles())
        return;
    // For files to open, this is true just when one is picked. With two of five picked, the first
    // call clears both and the next picks all five; folders stay out.
    const bool isAnyPicked = canConfirm();
    for (std::size_t row = 0; row < _isPicked.size(); ++row)
        _isPicked[row] = !isAnyPicked && !_shown.entries[row].isFolder;
    emit dataChanged(index(0), index(rowCount() - 1), {IsPicked});
    emit changed();
}

void FileQuestion::confirm()
{
    if (!canConfirm())
        return;
    if (kind == SaveFile || kind == Folder) {
        // A slash would lead the new file out of the folder shown.
        _error = _name.contains('/') ? textOf("Files_BadName")
            : !_shown.isWritable     ? textOf("Files_NotWritable")
                                     : QString();
        emit changed();
        if (_error.isEmpty())
            save();
        return;
    }
    QStringList picked;
    for (std::size_t row = 0; row < _isPicked.size(); ++row)
        if (_isPicked[row])
            picked << QDir(_shown.path).filePath(_shown.entries[row].name);
    finish(picked);
}

// That of the name has the suffix of its kind, typed or not.
QStringList FileQuestion::newFiles() const
{
    const QDir folder(_shown.path);
    QStringList paths;
    for (const QString &name : _forFolder)
        paths << folder.filePath(name);
    if (kind == Folder)
        return paths;
    const QString path = folder.filePath(_name.trimmed());
    // With the suffix "pdf", "Plan" becomes "Plan.pdf" and "Plan.v2" becomes "Plan.v2.pdf", while
    // "Plan.PDF" stays as typed. Without suffixes the name is taken as it is, so front() is never
    // asked of an empty list.
    const bool isComplete
        = _suffixes.isEmpty() || std::ranges::any_of(_suffixes, [&path](const QString &suffix) {
              return path.endsWith('.' + suffix, Qt::CaseInsensitive);
          });
    return {isComplete ? path : path + '.' + _suffixes.front()};
}

void FileQuestion::save()
{
    start("look for old files", [this, paths = newFiles()]() -> QCoro::Task<> {
        const QPointer self(this);
        const QList<QFileInfo> old = co_await QtConcurrent::run(&folderReaders(), &findOld, paths);
        // The name or folder has changed during the look, so the result says nothing about the new
        // paths. The user has to confirm again.
        if (!self || paths != newFiles())
            co_return;
        // A folder can't be replaced by a file, so this is an error and not a question.
        if (std::ranges::any_of(old, &QFileInfo::isDir)) {
            _error = textOf("Files_IsFolder");
            emit changed();
        } else if (!old.isEmpty()) {
            QStringList names;
            for (const QFileInfo &file : old)
                names << file.fileName();
            emit replaceWanted(names);
        } else {
            replace();
        }
    });
}

void FileQuestion::replace()
{
    // For a folder, the answer is the folder itself; the names in it served only to find old
    // files.
    finish(kind == Folder ? QStringList(_shown.path) : newFiles());
}

void FileQuestion::choose(const QList<QUrl> &chosen)
{
    QStringList paths;
    for (const QUrl &file : chosen)
        paths << file.toLocalFile();
    finish(paths);
}

void FileQuestion::finish(const QStringList &chosen)
{
    // The first answer counts. The flag also keeps a search for places that is still running from
    // starting the timer again.
    if (std::exchange(_isAnswered, true))
        return; // a dialog that closes says that it was cancelled
    _placesTimer.stop();
    // Set before the signal, which tells QML and the waiting dialog to read it.
    files = chosen;
    emit answered();
}

int FileQuestion::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(_shown.entries.size());
}

QVariant FileQuestion::data(const QModelIndex &index, int role) const
{
    const auto row = std::size_t(index.row());
    const FolderContents::Entry &entry = _shown.entries.at(row);
    switch (role) {
    case Name:
        return vardel::folderName(QDir(_shown.path).filePath(entry.name));
    case Icon:
        return iconOf(entry);
    case Picture: // shown in place of the icon
        return iconOf(entry) == QLatin1String("image")
            ? FilePictures::urlOf(QDir(_shown.path).filePath(entry.name))
            : QUrl();
    case Changed:
        return entry.isFolder ? QString() : Texts::ago(entry.changed);
    case IsFolder:
        return entry.isFolder;
    case IsPicked:
        return bool(_isPicked[row]);
    default:
        return {};
    }
}

QHash<int, QByteArray> FileQuestion::roleNames() const
{
    return {{Name, "name"},       {Icon, "icon"},         {Picture, "picture"},
            {Changed, "changed"}, {IsFolder, "isFolder"}, {IsPicked, "isPicked"}};
}

QCoro::Task<QStringList> askForFiles(
    Dialogs &dialogs, FileQuestion::Kind kind, QStringList suffixes, QString suggestion, QString folder,
    const QObject *asker)
{
    // The folder asked for is the key, so questions that begin in different places each remember
    // their own last folder.
    const QString begin = dialogs.lastFolders.value(folder, folder);
    const QPointer question(new FileQuestion(kind, suffixes, suggestion, &dialogs, begin));
    constexpr const char *kType = "FileQuestionDialog";
    if (asker)
        co_await dialogs.showInner(kType, *question, *asker);
    else
        co_await dialogs.showDialog(kType, *question);
    // The question belongs to the dialogs and may be deleted with them during the wait.
    if (!question)
        co_return QStringList();
    // Deletion waits for the event loop, so the question can still be read below.
    question->deleteLater();
    // A cancelled question leaves the remembered folder as it was.
    if (!question->files.isEmpty())
        dialogs.lastFolders[folder] = question->folder();
    co_return question->files;
}

} // namespace vardel
