#pragma once

#include <QList>
#include <QString>

namespace vardel {

// Turns numbers that are not negative into a short text and back, in the way known as Hashids. The text hides
// how many there are; it is no secret.
class Hashids
{
public:
    static constexpr const char *DefaultAlphabet
        = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890";

    // Throws std::invalid_argument for an alphabet of fewer than 16 different characters.
    explicit Hashids(
        QString salt = {}, int minimumLength = 0, const QString &alphabet = DefaultAlphabet,
        const QString &separators = "cfhistuCFHISTU");

    QString encode(const QList<qint64> &numbers) const; // empty for a negative one
    QList<qint64> decode(const QString &id) const; // empty for a text that encode() doesn't make
    QString encodeHex(const QString &digits) const; // empty for other texts
    QString decodeHex(const QString &id) const; // in capitals

    // The names of before
    QString encrypt(const QList<qint64> &numbers) const { return encode(numbers); }
    QList<qint64> decrypt(const QString &id) const { return decode(id); }
    QString encryptHex(const QString &digits) const { return encodeHex(digits); }
    QString decryptHex(const QString &id) const { return decodeHex(id); }

private:
    QString _alphabet, _salt, _separators, _guards;
    int _minimumLength;
};

} // namespace vardel
