/*
 * Packs and unpacks whole byte arrays in the gzip format with zlib. gzip() does it in one call
 * into a buffer of sufficient size, gunzip() in chunks, as the unpacked size isn't known
 * beforehand. Both throw std::bad_alloc when zlib can't be set up.
 */
#include "core/Gzip.h"

#include <zlib.h>

namespace vardel {

namespace {
constexpr int GzipWindow = 15 + 16; // 16 asks for the gzip header
constexpr qsizetype Chunk = 64 * 1024;
} // namespace

QByteArray gzip(const QByteArray &data)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // deflateBound() gives the largest size possible, so a single deflate() with Z_FINISH has room
    // to complete.
    QByteArray packed(qsizetype(deflateBound(&stream, uLong(data.size()))), Qt::Uninitialized);
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(data.constData()));
    stream.avail_in = uInt(data.size());
    stream.next_out = reinterpret_cast<Bytef *>(packed.data());
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.truncate(qsizetype(stream.total_out));
    deflateEnd(&stream);
    return packed;
}

std::optional<QByteArray> gunzip(const QByteArray &data, qsizetype limit)
{
    z_stream stream{};
    if (inflateInit2(&stream, GzipWindow) != Z_OK)
        throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(data.constData()));
    stream.avail_in = uInt(data.size());
    QByteArray plain;
    int result = Z_OK;
    // Checked before each chunk, so the buffer grows at most one chunk beyond the limit.
    while (result == Z_OK && plain.size() <= limit) {
        const qsizetype at = plain.size();
        plain.resize(at + Chunk);
        stream.next_out = reinterpret_cast<Bytef *>(plain.data() + at);
        stream.avail_out = uInt(Chunk);
        // Input that ends too early or is empty makes no progress and gives an error, which ends
        // the loop.
        result = inflate(&stream, Z_NO_FLUSH);
        plain.truncate(at + Chunk - stream.avail_out);
        // Several gzip streams may follow one another; the reset returns Z_OK and the loop goes on
        // with the next.
        if (result == Z_STREAM_END && stream.avail_in > 0) // packed in parts
            result = inflateReset(&stream);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || plain.size() > limit)
        return {};
    return plain;
}

} // namespace vardel
