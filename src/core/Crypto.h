#pragma once

#include <QString>

namespace vardel {

// AES-256-CBC under a key text of the caller: Base64 of the initialisation vector and the cipher text.
// Both throw std::exception for an empty text or key, and for a token that this key did not make.
QString encrypt(const QString &text, const QString &key);
QString decrypt(const QString &token, const QString &key);

} // namespace vardel
