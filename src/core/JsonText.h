#pragma once

#include "core/Json.h"

#include <QByteArray>
#include <QDateTime>
#include <QString>
#include <QUuid>
#include <QVariantMap>

// Texts of JSON documents and of the values in them, as all stored files and the cloud have them.
namespace vardel {

// Throws std::exception for text that is no JSON. A bare NaN or Infinity, as old files hold them, reads as
// null.
Json parseJson(const QByteArray &text);
// The same for files and answers from outside: refuses nesting that would overflow the stack later.
Json parseOutsideJson(const QByteArray &text);
QByteArray dumpJson(const Json &json);
QByteArray dumpIndentedJson(const Json &json);

// The member with exactly this key, else one that differs in case only; null when there is none.
const Json *findKey(const Json &object, const char *key);
Json *findKey(Json &object, const char *key);

Json jsonOf(float number); // the shortest text that reads back equal, whole numbers with ".0"; NaN is null
Json jsonOf(const QString &text); // a null text is null
Json jsonOf(QUuid id); // 36 characters, lower case
float floatOf(const Json &json); // null, "NaN" and "Infinity" are NaN
QString stringOf(const Json &json); // null is a null text, a number its digits

Json jsonOf(const QVariantMap &values);
QVariant variantOf(const Json &json);

// Whether both hold the same, in any order of their keys. Text that is no object is like no other.
bool isJsonEquivalent(const Json &a, const Json &b);
bool isJsonEquivalent(const QByteArray &a, const QByteArray &b);
bool isJsonChildEquivalent(const char *name, const QByteArray &a, const QByteArray &b); // of these members

QString camelCase(const QString &name); // "DrawLineCommand" is stored as "drawLineCommand"

// Times are counts of 100 nanoseconds since the year 1, UTC.
qint64 ticksOf(const QDateTime &time);
qint64 ticksNow();
qint64 ticksFromIso(const QString &text); // 0 when it is no time
QString isoFromTicks(qint64 ticks);
QDateTime timeOf(qint64 ticks);
// Milliseconds since 1970, which the cloud counts in. The clock is taken as it stands, without its zone.
QDateTime unixTimeMillisecondsToDateTime(qint64 milliseconds);
qint64 dateTimeToUnixTimeMilliseconds(const QDateTime &time);

} // namespace vardel
