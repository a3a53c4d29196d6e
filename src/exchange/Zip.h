#pragma once

#include <QByteArray>
#include <QString>
#include <memory>
#include <vector>

struct zip;

namespace vardel {

// Archives in memory. All functions throw std::runtime_error.
class ZipWriter
{
public:
    enum class Speed : unsigned { Fast = 1, Small = 6 }; // the level of zlib

    explicit ZipWriter(Speed speed);

    void add(const QString &name, QByteArray content);
    void addFolder(const QString &name);
    QByteArray finish();

private:
    struct Entry {
        QByteArray name, content;
        bool isFolder;
    };
    std::vector<Entry> _entries;
    Speed _speed;
};

// Reads archives of strangers: what they say about their sizes is not believed.
class ZipReader
{
public:
    explicit ZipReader(const QString &path);

    int count() const { return _count; }
    QString name(int index) const;
    QByteArray read(int index); // counts towards what may be read in all

private:
    std::unique_ptr<zip, int (*)(zip *)> _zip;
    int _count = 0;
    qint64 _left;
};

} // namespace vardel
