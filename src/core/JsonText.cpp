/*
 * Reads and writes JSON and converts it to and from Qt values, floats and times. Text from outside
 * goes through checkBounds() before parseJson(), which repairs bare NaN and Infinity only after a
 * normal parse has failed. Missing floats travel as null in JSON and as NaN in memory. Times are
 * counted in ticks, ten million a second, and ticksFromIso() and isoFromTicks() keep the fractions
 * that QDateTime would lose.
 */
#include "core/JsonText.h"

#include <QTimeZone>
#include <charconv>
#include <chrono>
#include <cmath>
#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr int kDeepest = 100, kMostValues = 20'000'000;
// Tick zero lies kSecondsToEpoch seconds before the Unix epoch, so conversions to or from Unix
// time add or subtract it.
constexpr qint64 kTicksPerSecond = 10'000'000, kSecondsToEpoch = 62'135'596'800;

constexpr QByteArrayView kNoNumbers[] = {"NaN", "Infinity", "-Infinity"};

// Some writers put these without quotes, which is no JSON.
QByteArray withoutBareNaN(const QByteArray &text)
{
    QByteArray mended;
    // The worst growth is "NaN" to "null", three characters to four.
    mended.reserve(text.size() + text.size() / 3);
    bool inText = false;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const auto *bare = std::ranges::find_if(
            kNoNumbers, [rest = QByteArrayView(text).sliced(i)](auto word) { return rest.startsWith(word); });
        if (!inText && bare != std::end(kNoNumbers)) {
            mended += "null";
            // The loop's own step passes the word's last character.
            i += bare->size() - 1;
            continue;
        }
        mended += text[i];
        // An escaped character is copied along with its backslash, so \" doesn't end the string.
        if (inText && text[i] == '\\' && i + 1 < text.size())
            mended += text[++i];
        else if (text[i] == '"')
            inText = !inText;
    }
    return mended;
}

// The parser could watch over this itself, but takes quadratic time for it.
void checkBounds(const QByteArray &text)
{
    bool inText = false;
    int depth = 0, values = 0;
    // Compared with < because a backslash as the last character carries c beyond the end.
    for (const char *c = text.begin(); c < text.end(); ++c) {
        if (*c == '"')
            inText = !inText;
        else if (inText)
            c += *c == '\\';
        else if (*c == '{' || *c == '[')
            ++depth, ++values;
        else if (*c == '}' || *c == ']')
            --depth;
        else if (*c == ',')
            ++values;
        if (depth > kDeepest)
            throw std::runtime_error("nested too deeply");
        if (values > kMostValues)
            throw std::runtime_error("too many values");
    }
}

} // namespace

Json parseJson(const QByteArray &text)
{
    try {
        return Json::parse(text.begin(), text.end());
    } catch (const Json::parse_error &) {
        // When none of the words occurs, mending can't help and the first error is passed on. If
        // the mended text fails as well, that error reaches the caller.
        if (std::ranges::none_of(kNoNumbers, [&](auto word) { return text.contains(word); }))
            throw;
        const QByteArray mended = withoutBareNaN(text);
        return Json::parse(mended.begin(), mended.end());
    }
}

Json parseOutsideJson(const QByteArray &text)
{
    checkBounds(text);
    return parseJson(text);
}

QByteArray dumpJson(const Json &json)
{
    // Invalid UTF-8 is replaced by the replacement character; the default handler would throw.
    return QByteArray::fromStdString(json.dump(-1, ' ', false, Json::error_handler_t::replace));
}

QByteArray dumpIndentedJson(const Json &json)
{
    return QByteArray::fromStdString(json.dump(2, ' ', false, Json::error_handler_t::replace));
}

const Json *findKey(const Json &object, const char *key)
{
    if (!object.is_object())
        return nullptr;
    // An exact match wins over one that differs in case; among the latter, the first in the
    // object's order is returned. The pointer refers into the object and may not outlive changes
    // to it.
    if (const auto exact = object.find(key); exact != object.end())
        return &*exact;
    for (auto it = object.begin(); it != object.end(); ++it)
        if (qstricmp(it.key().c_str(), key) == 0)
            return &*it;
    return nullptr;
}

Json *findKey(Json &object, const char *key)
{
    // as_const picks the other overload; without it this one would call itself forever. The cast
    // is allowed because the object came in as non-const.
    return const_cast<Json *>(findKey(std::as_const(object), key));
}

Json jsonOf(float number)
{
    if (!std::isfinite(number))
        return nullptr;
    char text[32];
    // The shortest text that gives the same float is read back as a double. 0.1f is thus written
    // as 0.1, where a plain conversion would show 0.10000000149011612.
    const char *end = std::to_chars(text, text + sizeof text, number).ptr;
    double shortest = 0;
    std::from_chars(text, end, shortest);
    return shortest;
}

Json jsonOf(const QString &text)
{
    return text.isNull() ? Json() : Json(text.toStdString());
}

Json jsonOf(QUuid id)
{
    return id.toByteArray(QUuid::WithoutBraces).toStdString();
}

float floatOf(const Json &json)
{
    constexpr float kMissing = std::numeric_limits<float>::quiet_NaN();
    // Null counts as a number that is missing, matching what jsonOf() writes for a value that
    // isn't finite.
    bool isNumber = json.is_number() || json.is_null();
    float number = json.is_number() ? json.get<float>() : kMissing;
    // Numbers may come as strings. Infinity is understood but, like NaN, ends up as missing; other
    // text and booleans throw.
    if (json.is_string())
        number = stringOf(json).replace("Infinity", "inf").toFloat(&isNumber);
    if (!isNumber)
        throw std::invalid_argument(json.dump() + " is no number");
    return std::isfinite(number) ? number : kMissing;
}

QString stringOf(const Json &json)
{
    if (json.is_null())
        return {};
    // Other values give their JSON text, such as "true" or "2.0".
    return QString::fromStdString(json.is_string() ? json.get_ref<const std::string &>() : json.dump());
}

namespace {

Json jsonOfVariant(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::Bool:
        return value.toBool();
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong:
        return value.toLongLong();
    case QMetaType::Float:
        return jsonOf(value.toFloat());
    case QMetaType::Double:
        return value.toDouble();
    case QMetaType::QVariantMap:
        return jsonOf(value.toMap());
    case QMetaType::QVariantList:
    case QMetaType::QStringList: {
        // Created as an array, so that an empty list is written as [] and not as null.
        Json list = Json::array();
        for (const QVariant &item : value.toList())
            list.push_back(jsonOfVariant(item));
        return list;
    }
    case QMetaType::QUuid:
        return jsonOf(value.toUuid());
    case QMetaType::QDateTime:
        return jsonOf(isoFromTicks(ticksOf(value.toDateTime())));
    default:
        // Types without a case of their own become text, ULongLong among them; an invalid variant
        // becomes null.
        return value.isValid() ? jsonOf(value.toString()) : Json();
    }
}

} // namespace

Json jsonOf(const QVariantMap &values)
{
    Json json = Json::object();
    for (auto it = values.begin(); it != values.end(); ++it)
        json[it.key().toStdString()] = jsonOfVariant(*it);
    return json;
}

QVariant variantOf(const Json &json)
{
    if (json.is_boolean())
        return json.get<bool>();
    if (json.is_number_integer()) {
        const qint64 number = json.get<qint64>();
        // Integers that fit become int, and only larger ones qint64, so callers may meet either
        // type.
        return number == int(number) ? QVariant(int(number)) : QVariant(number);
    }
    if (json.is_number())
        return json.get<double>();
    if (json.is_string())
        return stringOf(json);
    if (json.is_array()) {
        QVariantList list;
        for (const Json &item : json)
            list << variantOf(item);
        return list;
    }
    QVariantMap map;
    // Null ends here as an invalid variant, unlike an empty object, which gives an empty map.
    if (!json.is_object())
        return {};
    for (auto it = json.begin(); it != json.end(); ++it)
        map[QString::fromStdString(it.key())] = variantOf(*it);
    return map;
}

bool isJsonEquivalent(const Json &a, const Json &b)
{
    // Key order no longer matters after the conversion, but the order in arrays does. Numbers
    // compare by value, so 1 equals 1.0.
    return nlohmann::json(a) == nlohmann::json(b); // which sorts its keys
}

bool isJsonEquivalent(const QByteArray &a, const QByteArray &b)
try {
    const Json first = parseJson(a), second = parseJson(b);
    // Only objects can be equivalent here: two equal arrays give false, as does text that can't be
    // parsed.
    return first.is_object() && second.is_object() && isJsonEquivalent(first, second);
} catch (const std::exception &) {
    return false;
}

bool isJsonChildEquivalent(const char *name, const QByteArray &a, const QByteArray &b)
{
    const Json first = parseJson(a), second = parseJson(b);
    const auto child = [name](const Json &json) { return json.contains(name) ? json[name] : Json(); };
    // Comparing presence first tells a missing child from one that is null, since both reach the
    // comparison as null. Parse errors go to the caller here.
    return first.contains(name) == second.contains(name) && isJsonEquivalent(child(first), child(second));
}

QString camelCase(const QString &name)
{
    return name.left(1).toLower() + name.mid(1);
}

qint64 ticksOf(const QDateTime &time)
{
    // Each millisecond is 10,000 ticks; the Unix epoch itself comes to 621,355,968,000,000,000.
    return (time.toMSecsSinceEpoch() + kSecondsToEpoch * 1000) * (kTicksPerSecond / 1000);
}

// Finer than the milliseconds of QDateTime, in which several pages are copied: others know their order by it.
qint64 ticksNow()
{
    using Ticks = std::chrono::duration<qint64, std::ratio<1, kTicksPerSecond>>;
    const auto sinceUnix = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<Ticks>(sinceUnix).count() + kSecondsToEpoch * kTicksPerSecond;
}

qint64 ticksFromIso(const QString &text)
{
    // Qt reads milliseconds; the files hold up to seven digits.
    const qsizetype point = text.indexOf('.');
    qsizetype end = point + 1;
    while (point >= 0 && end < text.size() && text[end].isDigit())
        ++end;
    // The fraction is cut out and the zone after it kept: "03:04:05.1234567Z" is parsed as
    // "03:04:05Z".
    const QString whole = point < 0 ? text : text.left(point) + text.mid(end);
    QDateTime time = QDateTime::fromString(whole, Qt::ISODate);
    // Ten characters are a bare date and need a time as well as the zone.
    if (time.timeSpec() == Qt::LocalTime) // without a zone it is UTC, where no clock skips an hour
        time = QDateTime::fromString(whole + (whole.size() > 10 ? "Z" : "T00:00Z"), Qt::ISODate);
    // Unreadable text gives 0, the same as tick zero.
    if (!time.isValid())
        return 0;
    const QString fraction
        = point < 0 ? QString() : text.mid(point + 1, std::min<qsizetype>(end - point - 1, 7));
    // Padding on the right makes the digits ticks: ".5" becomes 5000000, half a second. No
    // fraction becomes seven zeros.
    return ticksOf(time) + fraction.leftJustified(7, '0').toLongLong();
}

QString isoFromTicks(qint64 ticks)
{
    // The time is cut to whole seconds first, as the fraction is added from the ticks themselves.
    QString text = timeOf(ticks - ticks % kTicksPerSecond).toString("yyyy-MM-ddTHH:mm:ss");
    if (const qint64 fraction = ticks % kTicksPerSecond) {
        // Seven places with leading zeros keep the value right: 1200 ticks give ".0001200", then
        // ".00012". The fraction isn't zero, so the trimming stops at a digit before the point.
        text += QString(".%1").arg(fraction, 7, 10, QChar('0'));
        while (text.endsWith('0'))
            text.chop(1);
    }
    return text + 'Z';
}

QDateTime timeOf(qint64 ticks)
{
    // The division drops what is finer than a millisecond.
    return QDateTime::fromMSecsSinceEpoch(ticks / (kTicksPerSecond / 1000) - kSecondsToEpoch * 1000, Qt::UTC);
}

QDateTime unixTimeMillisecondsToDateTime(qint64 milliseconds)
{
    return QDateTime::fromMSecsSinceEpoch(milliseconds, Qt::UTC);
}

qint64 dateTimeToUnixTimeMilliseconds(const QDateTime &time)
{
    // Takes the date and clock time as they read and calls them UTC, whatever the zone: 12:00 at
    // +02:00 counts as 12:00 UTC.
    return QDateTime(time.date(), time.time(), Qt::UTC).toMSecsSinceEpoch();
}

} // namespace vardel
