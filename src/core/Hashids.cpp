/*
 * Writes lists of numbers as short texts and reads them back, with an alphabet shuffled by a salt.
 * The constructor splits the characters into three disjoint sets: digits, separators between
 * numbers, and guards that mark where padding begins. encode() picks a first character from the
 * numbers and lets it steer the shuffle before each number; decode() repeats those shuffles and
 * then encodes again to verify. The hex variants cut their text into chunks and use the same pair.
 */
#include "core/Hashids.h"

#include <cmath>
#include <stdexcept>

namespace vardel {

namespace {

constexpr int kMinimumAlphabet = 16;
constexpr double kSeparatorShare = 3.5, kGuardShare = 12;
constexpr int kHexChunk = 12;

// The same order for the same salt.
void shuffle(QString &text, const QString &salt)
{
    if (salt.isEmpty())
        return;
    // Walks down from the end and swaps each character with one before it. The place depends on
    // the salt's character, its index and the running sum of codes, so changing any of these
    // changes existing ids.
    for (qsizetype i = text.size() - 1, v = 0, sum = 0; i > 0; --i, ++v) {
        v %= salt.size();
        const int code = salt[v].unicode();
        sum += code;
        std::swap(text[i], text[(code + v + sum) % i]);
    }
}

QString take(QString &text, qsizetype count)
{
    const QString taken = text.left(count);
    text.remove(0, count);
    return taken;
}

QString digitsOf(qint64 number, const QString &alphabet)
{
    QString digits;
    // Runs at least once, so that 0 still gets one digit. With the alphabet "abcd", 6 becomes
    // "bc".
    do {
        digits.prepend(alphabet[number % alphabet.size()]);
        number /= alphabet.size();
    } while (number > 0);
    return digits;
}

// Returns the text's size when nothing is found, which the callers use as an end position.
qsizetype findAny(const QString &text, const QString &characters, qsizetype from = 0)
{
    while (from < text.size() && !characters.contains(text[from]))
        ++from;
    return from;
}

} // namespace

Hashids::Hashids(QString salt, int minimumLength, const QString &alphabet, const QString &separators)
    : _salt(std::move(salt))
    , _minimumLength(minimumLength)
{
    for (QChar character : alphabet)
        if (!_alphabet.contains(character))
            _alphabet += character;
    if (_alphabet.size() < kMinimumAlphabet)
        throw std::invalid_argument("alphabet: at least 16 different characters are needed");

    // Separators leave the alphabet so that none can be mistaken for a digit; those not in it are
    // ignored.
    for (QChar character : separators)
        if (_alphabet.contains(character)) {
            _alphabet.remove(character);
            _separators += character;
        }
    shuffle(_separators, _salt);
    // The sizes are divided as integers. By default 62 characters split into 48 and 14, 48 / 14
    // gives 3, and the separators stay as they are; 4 of the 48 then become guards.
    if (_separators.isEmpty() || double(_alphabet.size() / _separators.size()) > kSeparatorShare) {
        const auto wanted = std::max<qsizetype>(2, qsizetype(std::ceil(_alphabet.size() / kSeparatorShare)));
        if (wanted > _separators.size())
            _separators += take(_alphabet, wanted - _separators.size());
        else
            _separators.truncate(wanted);
    }
    shuffle(_alphabet, _salt);
    const auto guards = qsizetype(std::ceil(_alphabet.size() / kGuardShare));
    _guards = take(_alphabet.size() < 3 ? _separators : _alphabet, guards);
}

QString Hashids::encode(const QList<qint64> &numbers) const
{
    if (numbers.isEmpty() || std::any_of(numbers.begin(), numbers.end(), [](qint64 n) { return n < 0; }))
        return {};
    qint64 sum = 0;
    // The position takes part, so the order of the numbers can affect the first character.
    for (qsizetype i = 0; i < numbers.size(); ++i)
        sum += numbers[i] % (i + 100);

    QString alphabet = _alphabet;
    const QChar lottery = alphabet[sum % alphabet.size()];
    QString id = lottery;
    for (qsizetype i = 0; i < numbers.size(); ++i) {
        // decode() must build the very same salt: first character, own salt, then the alphabet as
        // the previous round left it.
        shuffle(alphabet, (lottery + _salt + alphabet).left(alphabet.size()));
        const QString digits = digitsOf(numbers[i], alphabet);
        id += digits;
        if (i + 1 < numbers.size())
            id += _separators[numbers[i] % (digits[0].unicode() + i) % _separators.size()];
    }

    if (id.size() < _minimumLength)
        id.prepend(_guards[(sum + id[0].unicode()) % _guards.size()]);
    // Only reached short after a guard was put in front, so id[2] is the first digit of the first
    // number.
    if (id.size() < _minimumLength)
        id += _guards[(sum + id[2].unicode()) % _guards.size()];
    const qsizetype half = alphabet.size() / 2;
    while (id.size() < _minimumLength) {
        // The copy matters: shuffle() changes its text while it reads the salt.
        shuffle(alphabet, QString(alphabet));
        id = alphabet.mid(half) + id + alphabet.left(half);
        // The excess is smaller than the alphabet and is cut evenly from both ends, so only
        // padding is lost, never a guard.
        if (const qsizetype excess = id.size() - _minimumLength; excess > 0)
            id = id.mid(excess / 2, _minimumLength);
    }
    return id;
}

QList<qint64> Hashids::decode(const QString &id) const
{
    // Guards stand around the numbers only where the text was made longer.
    const qsizetype first = findAny(id, _guards);
    // Without a guard the whole text is taken; otherwise what stands between the first guard and
    // the next.
    QString inner = first < id.size() ? id.mid(first + 1) : id;
    inner.truncate(findAny(inner, _guards));
    if (inner.isEmpty())
        return {};

    const QChar lottery = inner[0];
    QString alphabet = _alphabet;
    QList<qint64> numbers;
    for (qsizetype at = 1; at <= inner.size();) {
        const qsizetype end = findAny(inner, _separators, at);
        shuffle(alphabet, (lottery + _salt + alphabet).left(alphabet.size()));
        quint64 number = 0; // what is too large wraps and then fails the test below
        // A character outside the alphabet has index -1 and gives a wrong number, which the final
        // comparison rejects.
        for (; at < end; ++at)
            number = number * quint64(alphabet.size()) + quint64(alphabet.indexOf(inner[at]));
        numbers << qint64(number);
        at = end + 1;
    }
    // Encoding again is the real check: a text that was altered, or made with another salt, is
    // refused unless it comes out the same.
    return encode(numbers) == id ? numbers : QList<qint64>();
}

QString Hashids::encodeHex(const QString &digits) const
{
    QList<qint64> numbers;
    for (qsizetype at = 0; at < digits.size(); at += kHexChunk) {
        const QString chunk = digits.mid(at, kHexChunk);
        if (!std::all_of(chunk.begin(), chunk.end(), [](QChar c) {
                return QStringLiteral("0123456789abcdefABCDEF").contains(c);
            }))
            return {};
        // Twelve hex digits and the leading 1 take 49 bits and fit a qint64. "00ff" becomes
        // 0x100ff, or 65791, and decodeHex() drops the 1 again to give "00FF".
        numbers << ('1' + chunk).toLongLong(nullptr, 16); // keeps leading zeros
    }
    return encode(numbers);
}

QString Hashids::decodeHex(const QString &id) const
{
    QString digits;
    for (qint64 number : decode(id))
        digits += QString::number(number, 16).toUpper().mid(1);
    return digits;
}

} // namespace vardel
