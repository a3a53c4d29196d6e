#include "core/Crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace vardel {

namespace {

constexpr int kKeyLength = 32, kBlock = 16;

// The key text, repeated or cut to the length of a key.
QByteArray keyBytes(const QString &key)
{
    if (key.isEmpty())
        throw std::invalid_argument("empty key");
    const QByteArray bytes = key.repeated(kKeyLength / key.size() + 1).left(kKeyLength).toUtf8();
    if (bytes.size() != kKeyLength)
        throw std::invalid_argument("a key holds ASCII characters only");
    return bytes;
}

const unsigned char *bytesOf(const QByteArray &bytes)
{
    return reinterpret_cast<const unsigned char *>(bytes.constData());
}

QByteArray cipher(const QByteArray &input, const QByteArray &key, const QByteArray &vector, bool encrypts)
{
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX *)> context(
        EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    QByteArray output(input.size() + kBlock, '\0');
    auto *out = reinterpret_cast<unsigned char *>(output.data());
    int written = 0, last = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytesOf(key), bytesOf(vector), encrypts)
        || !EVP_CipherUpdate(context.get(), out, &written, bytesOf(input), int(input.size()))
        || !EVP_CipherFinal_ex(context.get(), out + written, &last))
        throw std::runtime_error(encrypts ? "text cannot be encrypted" : "token and key do not fit");
    return output.left(written + last);
}

} // namespace

QString encrypt(const QString &text, const QString &key)
{
    if (text.isEmpty())
        throw std::invalid_argument("empty text");
    QByteArray vector(kBlock, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char *>(vector.data()), kBlock) != 1)
        throw std::runtime_error("no random numbers");
    return QString::fromLatin1((vector + cipher(text.toUtf8(), keyBytes(key), vector, true)).toBase64());
}

QString decrypt(const QString &token, const QString &key)
{
    const auto bytes
        = QByteArray::fromBase64Encoding(token.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    if (!bytes || bytes.decoded.size() < 2 * kBlock)
        throw std::invalid_argument("no token");
    const QByteArray vector = bytes.decoded.left(kBlock);
    return QString::fromUtf8(cipher(bytes.decoded.mid(kBlock), keyBytes(key), vector, false));
}

} // namespace vardel
