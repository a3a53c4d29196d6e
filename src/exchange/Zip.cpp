/*
 * Writes and reads zip archives with libzip, turning its errors into exceptions. ZipWriter merely
 * collects entries; finish builds the archive in a memory source, closes it and reads the bytes
 * back from that source. ZipReader opens a file, refuses too many entries, and hands out one entry
 * at a time, with what is read taken off a budget for the whole archive.
 */
#include "exchange/Zip.h"

#include "core/TextOf.h"

#include <QFile>
#include <stdexcept>
#include <zip.h>

namespace vardel {

namespace {

// 256 MiB for one entry and 1 GiB for what is read from one archive.
constexpr qint64 kMaxEntry = 256 << 20, kMaxArchive = 1 << 30;
constexpr int kMaxEntries = 20'000;
constexpr zip_uint64_t kSuspicious = 16 << 20, kMostPacking = 200; // records are packed about 20 to 1

[[noreturn]] void fail(const QString &reason)
{
    throw std::runtime_error(reason.toStdString());
}

[[noreturn]] void fail(zip_error_t &error)
{
    // Copied before zip_error_fini, which frees the text.
    const QString reason = QString::fromUtf8(zip_error_strerror(&error));
    zip_error_fini(&error);
    fail(reason);
}

// Whatever the library finds wrong with an archive is damage; only the disk has reasons of its own.
[[noreturn]] void failReading(zip_error_t &error)
{
    if (zip_error_system_type(&error) == ZIP_ET_SYS || zip_error_code_zip(&error) == ZIP_ER_NOENT)
        fail(error);
    fail(textOf("Import_Damaged"));
}

} // namespace

ZipWriter::ZipWriter(Speed speed)
    : _speed(speed)
{
}

void ZipWriter::add(const QString &name, QByteArray content)
{
    _entries.push_back({name.toUtf8(), std::move(content), false});
}

void ZipWriter::addFolder(const QString &name)
{
    _entries.push_back({name.toUtf8(), {}, true});
}

QByteArray ZipWriter::finish()
{
    zip_error_t error;
    zip_error_init(&error);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t *)> target(
        zip_source_buffer_create(nullptr, 0, 0, &error), &zip_source_free);
    if (!target)
        fail(error);
    zip_source_keep(target.get()); // the archive frees it, too
    std::unique_ptr<zip_t, void (*)(zip_t *)> archive(
        zip_open_from_source(target.get(), ZIP_TRUNCATE, &error), &zip_discard);
    if (!archive) {
        // Opening failed, so the archive took no reference; the extra one from zip_source_keep is
        // given back here.
        zip_source_free(target.get());
        fail(error);
    }
    const auto check = [&](bool isGood) {
        if (!isGood)
            fail(QString::fromUtf8(zip_strerror(archive.get())));
    };
    for (const Entry &entry : _entries) {
        if (entry.isFolder) {
            check(zip_dir_add(archive.get(), entry.name.constData(), ZIP_FL_ENC_UTF_8) >= 0);
            continue;
        }
        // The zero tells libzip not to free the bytes. It does not copy them either, so _entries
        // must stay as it is until zip_close has read them.
        zip_source_t *content = zip_source_buffer(
            archive.get(), entry.content.constData(), zip_uint64_t(entry.content.size()), 0);
        check(content);
        const zip_int64_t index
            = zip_file_add(archive.get(), entry.name.constData(), content, ZIP_FL_ENC_UTF_8);
        // Only a successful zip_file_add takes over the source; otherwise it must be freed before
        // check throws.
        if (index < 0)
            zip_source_free(content);
        check(index >= 0);
        zip_set_file_compression(archive.get(), zip_uint64_t(index), ZIP_CM_DEFLATE, unsigned(_speed));
    }
    // Compression happens here. After success the archive is freed already, so release() keeps
    // zip_discard off it; after failure it still exists and zip_discard frees it.
    check(zip_close(archive.get()) == 0);
    archive.release();

    zip_stat_t stat;
    QByteArray content;
    if (zip_source_open(target.get()) == 0 && zip_source_stat(target.get(), &stat) == 0) {
        content.resize(qsizetype(stat.size));
        if (zip_source_read(target.get(), content.data(), stat.size) == zip_int64_t(stat.size))
            return content;
    }
    fail(*zip_source_error(target.get()));
}

ZipReader::ZipReader(const QString &path)
    : _zip(nullptr, &zip_close)
    , _left(kMaxArchive)
{
    int code = 0;
    _zip.reset(zip_open(QFile::encodeName(path).constData(), ZIP_RDONLY, &code));
    if (!_zip) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        failReading(error);
    }
    const zip_int64_t entries = zip_get_num_entries(_zip.get(), 0);
    if (entries > kMaxEntries)
        fail(textOf("Import_TooLarge"));
    _count = int(entries);
}

QString ZipReader::name(int index) const
{
    return QString::fromUtf8(zip_get_name(_zip.get(), zip_uint64_t(index), ZIP_FL_ENC_GUESS));
}

QByteArray ZipReader::read(int index)
{
    zip_stat_t stat;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t *)> file(
        zip_fopen_index(_zip.get(), zip_uint64_t(index), 0), &zip_fclose);
    if (!file || zip_stat_index(_zip.get(), zip_uint64_t(index), 0, &stat) != 0)
        failReading(*zip_get_error(_zip.get()));
    // After 900 MiB have been read, the next entry may have 124 MiB at most.
    const qint64 limit = std::min(kMaxEntry, _left);
    // For 100 MiB unpacked, fewer than 512 KiB packed are refused. Up to 16 MiB the ratio does not
    // matter, since small uniform entries can pack very well.
    const bool isBomb = stat.size > kSuspicious && stat.size / kMostPacking > stat.comp_size;
    if (isBomb || stat.size > zip_uint64_t(limit))
        fail(textOf("Import_TooLarge"));
    QByteArray content(qsizetype(stat.size) + 1, Qt::Uninitialized); // one more shows that it is larger
    const zip_int64_t read = zip_fread(file.get(), content.data(), zip_uint64_t(content.size()));
    if (read < 0)
        failReading(*zip_file_get_error(file.get()));
    // Fewer or more bytes than the archive states both count as damage.
    if (read != zip_int64_t(stat.size))
        fail(textOf("Import_Damaged"));
    content.truncate(read);
    _left -= read;
    return content;
}

} // namespace vardel
