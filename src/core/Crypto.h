#pragma once

#include <QString>
#include <optional>

namespace vardel {

// Texts encrypted under a key text that the caller brings: AES-256-CBC behind a fresh vector, as Base64.
// None for an empty text or key, a key that is not ASCII, and what was not encrypted under this key.
std::optional<QString> encryptText(const QString &text, const QString &key);
std::optional<QString> decryptText(const QString &token, const QString &key);

} // namespace vardel
