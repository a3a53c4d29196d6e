/*
 * Leads from an asset's row to its file, which lies in the store under the first part of the row's
 * path, and reads, writes and removes it there. Whatever concerns a single asset goes through
 * path(), whose empty answer means that the row is unusable and has to be caught before the disk
 * is touched. NewAssetFiles notes what it has written and removes it when it goes out of scope,
 * unless keep() was called.
 */
#include "storage/AssetFiles.h"

#include "core/Logger.h"
#include "core/WholeFile.h"
#include "model/entities/AssetEntity.h"

#include <QDateTime>
#include <QDir>
#include <QRegularExpression>

namespace vardel {

namespace {

void logFailure(const QString &what, const QString &why)
{
    logError("Service.FileStore", what + QStringLiteral(": ") + why);
}

} // namespace

AssetFiles::AssetFiles(const QString &dataFolder)
    : _folder(QDir(dataFolder).filePath(QStringLiteral("Store")))
{
}

QString AssetFiles::path(const AssetEntity &asset) const
{
    // Rows come from outside, too: they choose neither the folder nor what kind of path it is.
    static const QRegularExpression root(QStringLiteral("^[0-9a-fA-F]{32}(?=\\.|\\z)"));
    // \A and \z hold for the whole text, while $ would let a line break at the end pass. An empty
    // extension or one with a slash or dot is refused.
    static const QRegularExpression extension(QStringLiteral("\\A[0-9a-zA-Z]+\\z"));
    const QRegularExpressionMatch match = root.match(asset.path);
    if (!match.hasMatch() || !extension.match(asset.fileExtension).hasMatch()) {
        logFailure(
            QStringLiteral("invalid entity %1 for asset storage")
                .arg(asset.id.toString(QUuid::WithoutBraces)),
            QStringLiteral("path and extension required"));
        return {};
    }
    // Only the 32 digits are captured, as the dot after them is merely looked at. Of a longer path
    // the first part alone names the folder.
    return QStringLiteral("%1/%2/%3").arg(_folder, match.captured(), asset.fileName());
}

bool AssetFiles::exists(const AssetEntity &asset) const
{
    const QString file = path(asset);
    return !file.isEmpty() && QFile::exists(file);
}

std::optional<QByteArray> AssetFiles::read(const AssetEntity &asset) const
{
    QFile file(path(asset));
    if (file.fileName().isEmpty())
        return {};
    if (!file.open(QFile::ReadOnly)) {
        logFailure(QStringLiteral("asset file not found ") + file.fileName(), file.errorString());
        return {};
    }
    // An empty file gives empty content, which differs from no answer at all.
    return file.readAll();
}

bool AssetFiles::save(const AssetEntity &asset, const QByteArray &content) const
{
    const QString target = path(asset);
    if (target.isEmpty())
        return false;
    // The result isn't needed: without the folder the write below fails and gives the reason.
    QDir().mkpath(QFileInfo(target).path());
    const QString reason = writeWholeFile(target, content);
    if (!reason.isEmpty())
        logFailure(target, reason);
    return reason.isEmpty();
}

bool AssetFiles::remove(const AssetEntity &asset) const
{
    QFile file(path(asset));
    if (file.fileName().isEmpty())
        return false;
    // A missing file counts as removed, so a removal can be repeated.
    if (!file.exists() || file.remove())
        return true;
    logFailure(file.fileName(), file.errorString());
    return false;
}

bool AssetFiles::removeAll() const
{
    return QDir(_folder).removeRecursively();
}

bool AssetFiles::setAside() const
{
    // The milliseconds keep the new name apart from folders that were set aside before. When there
    // is no folder, nothing has to be done and the answer is true.
    const QString stamp = QDateTime::currentDateTime().toString(QStringLiteral("yyyyMMdd-HHmmss-zzz"));
    if (!QDir(_folder).exists() || QDir().rename(_folder, _folder + QStringLiteral(".old-") + stamp))
        return true;
    logFailure(_folder, QStringLiteral("cannot be renamed"));
    return false;
}

// Keeps a reference, so the AssetFiles must live longer than this object.
NewAssetFiles::NewAssetFiles(const AssetFiles &files)
    : _files(files)
{
}

NewAssetFiles::~NewAssetFiles()
{
    for (const QString &path : _paths)
        QFile::remove(path);
}

bool NewAssetFiles::save(const AssetEntity &asset, const QByteArray &content)
{
    if (!_files.save(asset, content))
        return false;
    // Noted only after the write succeeded. Save under new names only: a file that was replaced
    // would be removed with the others.
    _paths.push_back(_files.path(asset));
    return true;
}

} // namespace vardel
