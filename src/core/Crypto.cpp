/*
 * Turns text into a Base64 token and back. Encrypting draws a random vector and puts it before the
 * cipher bytes; decrypting cuts it off again and needs the same key text. Both directions share
 * one routine, and each failure ends in an empty optional.
 */
#include "core/Crypto.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace vardel {

namespace {

constexpr int kKeyBytes = 32, kBlockBytes = 16;

QByteArray encodeKey(const QString &key)
{
    // A key of 5 characters is repeated 7 times and cut from 35 to 32. Characters beyond ASCII
    // take more than one byte, so the result gets longer than 32 and crypt refuses it.
    return key.repeated(kKeyBytes / std::max<int>(int(key.size()), 1) + 1).left(kKeyBytes).toUtf8();
}

std::optional<QByteArray> crypt(
    const QByteArray &text, const QString &key, const QByteArray &vector, bool encrypts)
{
    const QByteArray keyBytes = encodeKey(key);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(
        EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    const auto bytes
        = [](const QByteArray &array) { return reinterpret_cast<const unsigned char *>(array.data()); };
    // Padding adds up to a whole block: 16 bytes of text become 32.
    QByteArray result(text.size() + kBlockBytes, '\0');
    auto *out = reinterpret_cast<unsigned char *>(result.data());
    int size = 0, rest = 0;
    // The order matters: the final call writes behind the bytes that the update has counted in
    // size.
    if (keyBytes.size() != kKeyBytes || !context
        || !EVP_CipherInit_ex(
            context.get(), EVP_aes_256_cbc(), nullptr, bytes(keyBytes), bytes(vector), encrypts)
        || !EVP_CipherUpdate(context.get(), out, &size, bytes(text), int(text.size()))
        || !EVP_CipherFinal_ex(context.get(), out + size, &rest))
        return {};
    return result.left(size + rest);
}

} // namespace

std::optional<QString> encryptText(const QString &text, const QString &key)
{
    QByteArray vector(kBlockBytes, '\0');
    if (text.isEmpty() || key.isEmpty()
        || RAND_bytes(reinterpret_cast<unsigned char *>(vector.data()), kBlockBytes) != 1)
        return {};
    const auto encrypted = crypt(text.toUtf8(), key, vector, true);
    if (!encrypted)
        return {};
    return QString::fromLatin1((vector + *encrypted).toBase64());
}

std::optional<QString> decryptText(const QString &token, const QString &key)
{
    const auto bytes
        = QByteArray::fromBase64Encoding(token.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    // The first 16 bytes are the vector, so a token must hold more than those.
    if (!bytes || (*bytes).size() <= kBlockBytes || key.isEmpty())
        return {};
    const auto text = crypt((*bytes).sliced(kBlockBytes), key, (*bytes).first(kBlockBytes), false);
    if (!text)
        return {};
    return QString::fromUtf8(*text);
}

} // namespace vardel
