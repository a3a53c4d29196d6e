#pragma once

#include <QByteArray>
#include <QString>
#include <optional>
#include <vector>

namespace vardel {

class AssetEntity;

// The files of assets, one folder for each company. A failure is logged here.
class AssetFiles
{
public:
    explicit AssetFiles(const QString &dataFolder);

    QString folder() const { return _folder; }
    QString path(const AssetEntity &asset) const; // empty when the row names no possible file
    bool exists(const AssetEntity &asset) const;
    std::optional<QByteArray> read(const AssetEntity &asset) const;
    [[nodiscard]] bool save(const AssetEntity &asset, const QByteArray &content) const;
    bool remove(const AssetEntity &asset) const; // true when there was none
    bool removeAll() const;
    bool setAside() const; // renames the folder

private:
    QString _folder;
};

// Files that are written before the rows they belong to. They are removed again unless the rows were stored.
class NewAssetFiles
{
public:
    explicit NewAssetFiles(const AssetFiles &files);
    ~NewAssetFiles();
    NewAssetFiles(const NewAssetFiles &) = delete;

    [[nodiscard]] bool save(const AssetEntity &asset, const QByteArray &content);
    void keep() { _paths.clear(); }

private:
    const AssetFiles &_files;
    std::vector<QString> _paths;
};

} // namespace vardel
