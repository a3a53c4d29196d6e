/*
 * Turns a line from the head into values, and numeric codes into names. The table kReplies drives
 * it: for each reply code it lists the keys that the line must bring and, for each key, a function
 * that stores the text in Zarvo42Values and returns it for the log. zarvo42Decode() finds the
 * entry, payloadOf() checks shape and checksum, and read() fills a copy of the values, which
 * replaces the old ones if everything could be read or the entry allows gaps. What goes wrong is
 * thrown as a Zarvo42Error. Another reply needs an entry in the table.
 */
#include "hardware/zarvo42/Zarvo42Replies.h"

#include "core/Logger.h"
#include "hardware/zarvo42/Zarvo42Values.h"

#include <QHash>
#include <charconv>
#include <numeric>
#include <optional>
#include <span>

namespace vardel {

namespace {

using V = Zarvo42Values;
using Text = QByteArray;
using Printed = std::optional<QString>; // the value as it stands in the log; none when it cannot be read

// The text serves both ways: it is compared with what the head sends and written out for a number.
struct Name {
    const char *text;
    int value;
};
// The order here is the order of the names in zarvo42StatusNames().
constexpr Name kStatusNames[]
    = {{"SystemOk", V::SystemOk},
       {"VerticalEncoderError", V::VerticalEncoderError},
       {"HorizontalEncoderError", V::HorizontalEncoderError},
       {"TiltError", V::TiltError},
       {"LaserError", V::LaserError},
       {"Unknown", V::UnknownStatus}};
constexpr Name kStartCodeNames[]
    = {{"NormalWakeup", V::NormalWakeup},
       {"SoftwareReset", V::SoftwareReset},
       {"WatchdogTimerReset", V::WatchdogTimerReset},
       {"MclrReset", V::MclrReset},
       {"BrownOutReset", V::BrownOutReset},
       {"PowerOnReset", V::PowerOnReset},
       {"Unknown", V::UnknownStart}};
// moduleErrorKey() in the device picks its messages by the same numbers, so a new code belongs in
// both places. Here 0 has a name too, while there it has no message.
constexpr Name kModuleErrorNames[]
    = {{"NoError", 0},
       {"LaserUnavailable", 1},
       {"Unknown", 2},
       {"WrongCommandSyntax", 203},
       {"CommError", 220},
       {"DistanceNotInRange", 234},
       {"LaserTempTooHigh", 252},
       {"LaserTempTooLow", 253},
       {"SignalToLow", 255},
       {"SignalToHigh", 256},
       {"LowSupplyVoltage", 259}};

// Decimal, with blanks around it allowed. Empty text, other characters and numbers too large for
// an int give none.
std::optional<int> integer(const Text &text)
{
    bool isNumber;
    const int value = text.trimmed().toInt(&isNumber);
    return isNumber ? std::optional(value) : std::nullopt;
}

QString nameOf(int value, std::span<const Name> names)
{
    const auto name = std::ranges::find(names, value, &Name::value);
    return name == names.end() ? QString::number(value) : name->text;
}

// The head may send a name or a number. The name has to match exactly; other text must be a
// decimal number.
std::optional<int> numberOrName(const Text &text, std::span<const Name> names)
{
    for (const Name &name : names)
        if (text == name.text)
            return name.value;
    return integer(text);
}

// Takes up to 32 bits without prefix, sign or blanks, and the top bit becomes the sign: "FFFFFFFE"
// gives -2. Empty text, a leftover character or a larger number gives none.
std::optional<int> hexadecimal(const Text &text)
{
    quint32 value = 0;
    const auto [end, error] = std::from_chars(text.begin(), text.end(), value, 16);
    return error == std::errc() && end == text.end() ? std::optional(int(value)) : std::nullopt;
}

// How one key of a reply is handled. read() writes to the values it is given and returns none,
// leaving them alone, if the text makes no sense.
struct Value {
    const char *key;
    Printed (*read)(const Text &, V &);
    void (*forget)(V &) = nullptr; // when the reply is refused; else the value stays as it was
};

template <int V::*field> Value ticks(const char *key)
{
    const auto read = [](const Text &text, V &values) -> Printed {
        const auto value = hexadecimal(text);
        if (!value)
            return std::nullopt;
        values.*field = *value;
        return QString::number(*value);
    };
    // A refused reply must not leave the ticks of an earlier shot behind, where they would pass
    // for the new ones.
    return {key, read, [](V &values) { values.*field = V::kUnknownEncoder; }};
}

template <double V::*field> Value distance(const char *key) // comes in 0.1 mm
{
    const auto read = [](const Text &text, V &values) -> Printed {
        const auto value = integer(text);
        if (!value)
            return std::nullopt;
        // 100 units of 0.1 mm make 1 cm, so 12345 becomes 123.45 cm.
        values.*field = *value / 100.0;
        return QString::number(values.*field);
    };
    return {key, read, [](V &values) { values.*field = V::kUnknownLaser; }};
}

Value temperature(const char *key) // comes in 0.1 degrees Celsius
{
    const auto read = [](const Text &text, V &values) -> Printed {
        const auto value = integer(text);
        if (!value)
            return std::nullopt;
        // 250 stands for 25.0 degrees Celsius and becomes 77 Fahrenheit. Starting with 10.0 keeps
        // the whole calculation in floating point.
        values.laserTemperatureInFahrenheit = *value / 10.0 * 9 / 5 + 32;
        return QString::number(values.laserTemperatureInFahrenheit);
    };
    return {key, read, [](V &values) { values.laserTemperatureInFahrenheit = V::kUnknownLaser; }};
}

// Reads the same notation as ticks(), but for a setting: with no forget function, a refused reply
// leaves the old value in place.
template <int V::*field> Printed hex(const Text &text, V &values)
{
    const auto value = hexadecimal(text);
    if (!value)
        return std::nullopt;
    values.*field = *value;
    return QString::number(*value);
}

template <int V::*field> Printed decimal(const Text &text, V &values)
{
    const auto value = integer(text);
    if (!value)
        return std::nullopt;
    values.*field = *value;
    return QString::number(*value);
}

// For a reply whose number is checked and logged but stored nowhere.
Printed logged(const Text &text, V &)
{
    const auto value = integer(text);
    return value ? Printed(QString::number(*value)) : std::nullopt;
}

Printed battery(const Text &text, V &values) // comes in mV; 4.2 V is full
{
    const auto value = integer(text);
    if (!value)
        return std::nullopt;
    // Rounded down: 3700 mV is 88.09 percent and gives 88.
    values.batteryLevel = int(*value / 4200.0 * 100);
    return QString::number(values.batteryLevel);
}

// Accepts whatever text comes, even an empty one, so this value cannot make a reply unreadable.
template <QString V::*field> Printed words(const Text &text, V &values)
{
    return values.*field = QString::fromUtf8(text);
}

Printed firmware(const Text &text, V &values)
{
    // Expects the version and the build date with exactly one space between them; a second space
    // would make three parts and the value unreadable.
    const QList<Text> parts = text.split(' ');
    if (parts.size() != 2)
        return std::nullopt;
    values.softwareVersion = QString::fromUtf8(parts[0]);
    values.softwareBuildDate = QString::fromUtf8(parts[1]);
    return values.softwareVersion + ", build date: " + values.softwareBuildDate;
}

// The character that means true differs by key: '1' for the laser pointer, but '0' for a
// calibrated encoder. Other text counts as false and not as unreadable.
template <bool V::*field, char yes> Printed flag(const Text &text, V &values)
{
    values.*field = text == Text(1, yes);
    return values.*field ? "True" : "False";
}

Printed status(const Text &text, V &values)
{
    const auto value = numberOrName(text, kStatusNames);
    if (!value)
        return std::nullopt;
    values.laserStatus = *value;
    // Calibration is derived from the error bits, vertical for Y and horizontal for X. CKS
    // therefore updates the same two flags that CES sets directly.
    values.isEncoderYCalibrated = !(*value & V::VerticalEncoderError);
    values.isEncoderXCalibrated = !(*value & V::HorizontalEncoderError);
    return zarvo42StatusNames(*value);
}

Printed startCode(const Text &text, V &values)
{
    const auto value = numberOrName(text, kStartCodeNames);
    if (!value)
        return std::nullopt;
    values.laserStartupCode = *value;
    return zarvo42StartCodeName(*value);
}

Printed session(const Text &text, V &values)
{
    bool isNumber;
    // Read as unsigned, because an id above 2147483647 would not pass integer().
    const quint32 value = text.trimmed().toUInt(&isNumber);
    if (!isNumber)
        return std::nullopt;
    values.sessionId = value;
    return QString::number(value);
}

// One line of the table. The number of values also fixes how many fields a line must have, so a
// key cannot be optional.
struct Reply {
    const char *code;
    const char *what; // it brings, for the log; none for the head's own errors
    std::vector<Value> values;
    bool keepsPart = false; // what can be read is kept although the rest cannot
};

// clang-format off
const std::vector<Reply> kReplies = {
    {"RDX", "X encoder", {ticks<&V::horizontalEncoderTickRawValue>("ex")}},
    {"CLX", "X encoder", {ticks<&V::horizontalEncoderTickRawValue>("ex")}},
    {"RDY", "Y encoder", {ticks<&V::verticalEncoderTickRawValue>("ey")}},
    {"CLY", "Y encoder", {ticks<&V::verticalEncoderTickRawValue>("ey")}},
    {"RDB", "both encoders", {ticks<&V::horizontalEncoderTickRawValue>("ex"), ticks<&V::verticalEncoderTickRawValue>("ey")}},
    {"CLB", "both encoders", {ticks<&V::horizontalEncoderTickRawValue>("ex"), ticks<&V::verticalEncoderTickRawValue>("ey")}},
    {"OEX", "X encoder with offset", {ticks<&V::horizontalEncoderTickValueWithOffset>("xo")}},
    {"OEY", "Y encoder with offset", {ticks<&V::verticalEncoderTickValueWithOffset>("yo")}},
    {"OEB", "both encoders with offset", {ticks<&V::horizontalEncoderTickValueWithOffset>("xo"), ticks<&V::verticalEncoderTickValueWithOffset>("yo")}},
    {"RLR", "raw laser distance (cm)", {distance<&V::rawLaserDistanceInCm>("lr")}},
    {"RLO", "laser distance with offset (cm)", {distance<&V::laserDistanceWithOffsetInCm>("lo")}},
    {"RLT", "laser temperature (Fahrenheit)", {temperature("lt")}},
    {"LP0", "laser pointer", {{"lp", flag<&V::isLaserPointerOn, '1'>}}},
    {"LP1", "laser pointer", {{"lp", flag<&V::isLaserPointerOn, '1'>}}},
    {"RAR", "measurement (raw)", {
        ticks<&V::horizontalEncoderTickRawValue>("ex"), ticks<&V::verticalEncoderTickRawValue>("ey"),
        distance<&V::rawLaserDistanceInCm>("lr"),
        ticks<&V::horizontalPostEncoderTickRawValue>("EX"), ticks<&V::verticalPostEncoderTickRawValue>("EY"),
        temperature("lt")}},
    {"RAO", "measurement (with offset)", {
        ticks<&V::horizontalEncoderTickValueWithOffset>("xo"), ticks<&V::verticalEncoderTickValueWithOffset>("yo"),
        distance<&V::laserDistanceWithOffsetInCm>("lo"),
        ticks<&V::horizontalPostEncoderTickValueWithOffset>("XO"), ticks<&V::verticalPostEncoderTickValueWithOffset>("YO"),
        temperature("lt")}},
    {"RBV", "battery level", {{"bv", battery}}},
    {"RBS", "battery status", {{"bs", decimal<&V::batteryStatus>}}},
    {"PWS", "power status", {{"pw", decimal<&V::powerStatus>}}},
    {"PW0", "power down", {{"pw", logged}}},
    {"RLB", "low battery threshold", {{"bt", decimal<&V::laserLowBatteryThreshold>}}},
    {"WLB", "low battery threshold", {{"bt", decimal<&V::laserLowBatteryThreshold>}}},
    {"RBO", "battery offset", {{"bo", hex<&V::laserBatteryOffset>}}},
    {"WBO", "battery offset", {{"bo", hex<&V::laserBatteryOffset>}}},
    {"ROV", "laser offset", {{"ov", decimal<&V::laserOffset>}}},
    {"WOV", "laser offset", {{"ov", decimal<&V::laserOffset>}}},
    {"RTX", "tilt X offset", {{"tx", decimal<&V::tiltXOffset>}}},
    {"WTX", "tilt X offset", {{"tx", decimal<&V::tiltXOffset>}}},
    {"RTY", "tilt Y offset", {{"ty", decimal<&V::tiltYOffset>}}},
    {"WTY", "tilt Y offset", {{"ty", decimal<&V::tiltYOffset>}}},
    {"RTZ", "tilt Z offset", {{"tz", decimal<&V::tiltZOffset>}}},
    {"WTZ", "tilt Z offset", {{"tz", decimal<&V::tiltZOffset>}}},
    {"RXO", "encoder X zero offset", {{"zx", decimal<&V::encoderXZeroOffset>}}},
    {"WXO", "encoder X zero offset", {{"zx", decimal<&V::encoderXZeroOffset>}}},
    {"RYO", "encoder Y zero offset", {{"zy", decimal<&V::encoderYZeroOffset>}}},
    {"WYO", "encoder Y zero offset", {{"zy", decimal<&V::encoderYZeroOffset>}}},
    {"RTR", "tilt (raw)", {{"tx", decimal<&V::tiltXOffset>}, {"ty", decimal<&V::tiltYOffset>}, {"tz", decimal<&V::tiltZOffset>}}},
    {"RTO", "tilt with offset", {{"TX", decimal<&V::tiltXOffset>}, {"TY", decimal<&V::tiltYOffset>}, {"TZ", decimal<&V::tiltZOffset>}}},
    {"RL1", "model number", {{"l1", words<&V::hardwareVersion>}}},
    {"WL1", "model number", {{"l1", words<&V::hardwareVersion>}}},
    {"RL2", "serial number", {{"l2", words<&V::serialId>}}},
    {"WL2", "serial number", {{"l2", words<&V::serialId>}}},
    {"RL3", "build date", {{"l3", words<&V::hardwareBuildDate>}}},
    {"WL3", "build date", {{"l3", words<&V::hardwareBuildDate>}}},
    {"RL4", "spare manufacturing info", {{"l4", words<&V::hardwareSpareManufacturingInfo>}}},
    {"WL4", "spare manufacturing info", {{"l4", words<&V::hardwareSpareManufacturingInfo>}}},
    {"RFW", "firmware version", {{"fw", firmware}}},
    {"MFD", "manufacturing information", {
        {"l1", words<&V::hardwareVersion>}, {"l2", words<&V::serialId>}, {"l3", words<&V::hardwareBuildDate>},
        {"l4", words<&V::hardwareSpareManufacturingInfo>}, {"fw", firmware}}, true},
    {"SID", "session", {{"id", session}, {"sc", startCode}}},
    {"CKS", "system status", {
        {"cs", status}, {"bs", decimal<&V::batteryStatus>}, {"bv", battery}, {"id", session}, {"sc", startCode}}},
    {"CES", "encoder calibration", {{"cx", flag<&V::isEncoderXCalibrated, '0'>}, {"cy", flag<&V::isEncoderYCalibrated, '0'>}}},
    {"Syntax Error", nullptr, {}},
    {"Checksum Error", nullptr, {}},
};
// clang-format on

const Reply *replyOf(const QByteArray &text)
{
    // The first entry that the text begins with wins, so no code may be the beginning of a later
    // one. The pointer stays valid because the table is constant.
    const auto reply
        = std::ranges::find_if(kReplies, [&](const Reply &r) { return text.startsWith(r.code); });
    return reply == kReplies.end() ? nullptr : &*reply;
}

Zarvo42Error undecodable(const QByteArray &line, const char *why)
{
    return {Zarvo42Error::DataReceivedDecoding, QString(why) + ": " + QString::fromUtf8(line)};
}

// The values of a line by their keys: "CODE,key:value,...,chk:XX".
QHash<QByteArray, QByteArray> payloadOf(const QByteArray &line, qsizetype count)
{
    const QList<QByteArray> parts = line.split(',');
    // The code and the checksum come on top of the values: "LP1,lp:1,chk:40" has one value and
    // three parts.
    if (parts.size() != count + 2)
        throw undecodable(line, "Incorrect size");
    QHash<QByteArray, QByteArray> payload;
    // The code has no colon and is skipped here. A value with a colon of its own is skipped too,
    // and a repeated key overwrites the first; both then show up as a wrong size below.
    for (const QByteArray &part : parts)
        if (part.count(':') == 1)
            payload.insert(part.left(part.indexOf(':')), part.mid(part.indexOf(':') + 1));
    if (payload.size() != count + 1 || !payload.contains("chk"))
        throw undecodable(line, "Invalid payload");
    // The sum covers the text before the last comma: the characters of "LP1,lp:1" add up to 576,
    // which leaves 64, or 40 in hexadecimal. An unreadable checksum compares as unequal. take()
    // also removes the entry, so that only values are returned.
    if (hexadecimal(payload.take("chk")) != zarvo42Checksum(line.left(line.lastIndexOf(','))))
        throw Zarvo42Error{
            Zarvo42Error::DataReceivedChecksum, "Invalid checksum in response: " + QString::fromUtf8(line)};
    return payload;
}

int moduleErrorOf(QByteArray value)
{
    // "@E234" becomes 234. Text that is neither a number nor a known name becomes 2, which the
    // table calls Unknown.
    return numberOrName(value.replace("@E", ""), kModuleErrorNames).value_or(2);
}

void read(const Reply &reply, const QByteArray &line, V &values)
{
    const auto payload = payloadOf(line, qsizetype(reply.values.size()));
    // The readers work on a copy, so a line that fails halfway does not mix new values with old
    // ones.
    V found = values;
    QStringList printed;
    bool isReadable = true;
    for (const Value &value : reply.values) {
        // The number of fields was right, but one has another key. This leaves before the copy is
        // taken over, even for an entry with keepsPart.
        if (!payload.contains(value.key))
            throw undecodable(line, "Missing value");
        const Printed text = value.read(payload[value.key], found);
        // The loop goes on after an unreadable value, because with keepsPart the later ones are
        // still wanted.
        isReadable = isReadable && text;
        printed << text.value_or(QString());
    }
    // For MFD, an unreadable firmware field still lets the serial number through. The error is
    // thrown below all the same, so the values have to be stored first.
    if (isReadable || reply.keepsPart)
        values = found;
    if (isReadable) {
        logInfo("Device", QStringLiteral("Decoded %1: %2").arg(reply.what, printed.join(", ")));
        return;
    }
    // A value with "@E" carries an error code of the laser module in place of a number. It is
    // looked for only now, when something was unreadable, and is reported in preference to a plain
    // decoding error.
    for (const QByteArray &value : payload)
        if (value.contains("@E"))
            throw Zarvo42Error{
                Zarvo42Error::LaserModule, "Laser module error detected in response.", moduleErrorOf(value)};
    throw undecodable(line, "Error parsing values");
}

} // namespace

QString zarvo42StatusNames(int status)
{
    QStringList names;
    int nameless = status;
    // A name with a value matches when it shares a bit with the status, so several can apply at
    // once. A name for 0 has no bit to share and matches only a status of 0.
    for (const Name &name : kStatusNames)
        if (status == name.value || (name.value && (status & name.value))) {
            names << name.text;
            nameless &= ~name.value;
        }
    // One bit without a name is enough to give the whole status as a number, so that nothing is
    // hidden behind the names that were found.
    return nameless ? QString::number(status) : names.join(", ");
}

// Unlike the status, this is a single code and not a set of bits; one without a name comes back as
// its number.
QString zarvo42StartCodeName(int code)
{
    return nameOf(code, kStartCodeNames);
}

QString zarvo42ModuleErrorName(int code)
{
    return nameOf(code, kModuleErrorNames);
}

quint8 zarvo42Checksum(const QByteArray &text)
{
    // Starting from a quint8 keeps the running sum in 8 bits, so it wraps at 256, also for
    // characters above 127.
    return std::accumulate(text.begin(), text.end(), quint8(0));
}

// Empty when the text begins with no known code, which is how the protocol recognizes noise. The
// text may go on behind the code, so a whole buffer can be passed.
QByteArray zarvo42ReplyCode(const QByteArray &text)
{
    const Reply *reply = replyOf(text);
    return reply ? QByteArray(reply->code) : QByteArray();
}

void zarvo42Decode(const QByteArray &line, Zarvo42Values &values)
{
    // The line must begin with a known code, as there is no check for null here; the protocol
    // sorts out other lines beforehand.
    const Reply &reply = *replyOf(line);
    try {
        if (reply.what)
            return read(reply, line, values);
        // The head's own error lines bring just a checksum. It is checked first, so a damaged
        // error line is reported as damaged and not as the error it seems to name.
        payloadOf(line, 0);
    } catch (const Zarvo42Error &) {
        // Resets ticks, distances and the temperature that this reply should have brought, in the
        // caller's values; settings and texts have no forget function and stay. The same error
        // then goes on to the caller.
        for (const Value &value : reply.values)
            if (value.forget)
                value.forget(values);
        throw;
    }
    // Two entries of the table have no description and get this far, so what is not a syntax error
    // is a checksum error. A third one would need its own branch.
    if (line.startsWith("Syntax"))
        throw Zarvo42Error{
            Zarvo42Error::CommandSentSyntax,
            "Unknown command or incorrect command syntax detected at laser."};
    throw Zarvo42Error{Zarvo42Error::CommandSentChecksum, "Checksum error detected at laser."};
}

} // namespace vardel
