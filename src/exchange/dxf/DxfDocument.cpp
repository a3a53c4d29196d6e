#include "exchange/dxf/DxfDocument.h"

#include "core/TextOf.h"

#include <QFile>
#include <QRegularExpression>
#include <charconv>
#include <cmath>
#include <cstring>

namespace vardel {

namespace {

constexpr qint64 kMaxFile = 256 << 20;
constexpr std::size_t kMaxTags = 20'000'000; // of one entity
constexpr std::size_t kMaxText = 2'000'000; // a book

[[noreturn]] void fail(const char *key)
{
    throw std::runtime_error(textOf(key).toStdString());
}

std::string_view trimmed(std::string_view text)
{
    const auto isSpace = [](char c) { return c == ' ' || c == '\t'; };
    while (!text.empty() && isSpace(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back()))
        text.remove_suffix(1);
    return text;
}

// Goes through a text two lines at a time.
class TagReader
{
public:
    explicit TagReader(std::string_view text)
        : _left(text)
    {
    }

    bool next(DxfTag &tag)
    {
        if (_left.empty())
            return false;
        const std::string_view code = trimmed(line());
        if (_left.empty() && code.empty())
            return false;
        const auto [end, error] = std::from_chars(code.data(), code.data() + code.size(), tag.code);
        if (error != std::errc() || end != code.data() + code.size())
            fail("Import_Damaged");
        tag.text = line();
        return true;
    }
    const char *at() const { return _left.data(); }

    // From anywhere in a text; false when none begins in the rest of it. Only a type stands below a 0: below
    // a value is a number.
    bool toNextEntity()
    {
        line(); // whatever is left of it
        for (std::string_view before = _left; !_left.empty();) {
            const bool isBegin = trimmed(line()) == "0";
            const std::string_view below = _left;
            if (isBegin && std::ranges::any_of(line(), [](char c) { return c >= 'A' && c <= 'Z'; })) {
                _left = before;
                return true;
            }
            before = _left = below;
        }
        return false;
    }

private:
    std::string_view line()
    {
        const auto *end = static_cast<const char *>(std::memchr(_left.data(), '\n', _left.size()));
        std::string_view line = _left.substr(0, end ? std::size_t(end - _left.data()) : _left.size());
        _left.remove_prefix(line.size() + (end ? 1 : 0));
        if (!line.empty() && line.back() == '\r')
            line.remove_suffix(1);
        return line;
    }

    std::string_view _left;
};

bool opens(const DxfTag &tag, std::string_view type)
{
    return tag.code == 0 && trimmed(tag.text) == type;
}

template <class F> QString replaceEach(const QString &text, const QRegularExpression &pattern, F textOf)
{
    QString result;
    qsizetype at = 0;
    for (const QRegularExpressionMatch &match : pattern.globalMatch(text)) {
        result += QStringView(text).mid(at, match.capturedStart() - at);
        result += textOf(match, result);
        at = match.capturedEnd();
    }
    return result += QStringView(text).mid(at);
}

// The name of an encoding as ICU knows it
QByteArray encodingOf(std::string_view codePage)
{
    const QByteArray name = QByteArray(codePage.data(), qsizetype(codePage.size())).trimmed().toLower();
    for (const char *prefix : {"ansi_", "dos"})
        if (name.startsWith(prefix))
            return "cp" + name.mid(qstrlen(prefix));
    return name;
}

} // namespace

double centimetersOf(DxfUnit unit)
{
    static constexpr std::pair<DxfUnit, double> kKnown[]
        = {{DxfUnit::Inches, 2.54},
           {DxfUnit::Feet, 30.48},
           {DxfUnit::Millimeters, 0.1},
           {DxfUnit::Centimeters, 1},
           {DxfUnit::Meters, 100},
           {DxfUnit::Yards, 91.44},
           {DxfUnit::Decimeters, 10},
           {DxfUnit::SurveyFeet, 1200 / 39.37},
           {DxfUnit::SurveyInches, 100 / 39.37},
           {DxfUnit::SurveyYards, 3600 / 39.37}};
    const auto found = std::ranges::find(kKnown, unit, &std::pair<DxfUnit, double>::first);
    return found == std::end(kKnown) ? 0 : found->second;
}

double DxfTag::number() const
{
    std::string_view digits = trimmed(text);
    if (!digits.empty() && digits.front() == '+')
        digits.remove_prefix(1);
    double value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return error == std::errc() && end == digits.data() + digits.size() ? value : std::nan("");
}

const DxfTag *DxfEntity::find(int code) const
{
    for (const DxfTag &tag : tags) {
        if (tag.code == code)
            return &tag;
        if (tag.code == 0) // a vertex
            break;
    }
    return nullptr;
}

double DxfEntity::number(int code, double missing) const
{
    const DxfTag *tag = find(code);
    return tag ? tag->number() : missing;
}

int DxfEntity::integer(int code, int missing) const
{
    const DxfTag *tag = find(code);
    return tag ? tag->integer() : missing;
}

std::string_view DxfEntity::text(int code) const
{
    const DxfTag *tag = find(code);
    return tag ? tag->text : std::string_view();
}

DxfDocument::DxfDocument(const QString &path)
    : _path(path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        throw std::runtime_error(file.errorString().toStdString());
    if (file.size() > kMaxFile)
        fail("Import_TooLarge");
    _text = file.readAll();
    if (_text.startsWith("AutoCAD Binary DXF"))
        fail("Import_BinaryDxf");
    static const QRegularExpression drawing("^AC\\d{4}");
    if (drawing.match(QString::fromLatin1(_text.left(6))).hasMatch())
        fail("Import_Dwg");
    if (_text.trimmed().isEmpty())
        fail("Import_Empty");

    std::string_view text(_text.constData(), std::size_t(_text.size()));
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    TagReader reader(text);
    DxfTag tag;
    std::string_view section;
    const char *begin = nullptr;
    for (const char *end = reader.at(); reader.next(tag); end = reader.at()) {
        if (tag.code != 0 && !(tag.code == 2 && begin && section.empty()))
            continue;
        if (tag.code == 2) {
            section = trimmed(tag.text);
            begin = reader.at();
        } else if (opens(tag, "SECTION")) {
            section = {};
            begin = reader.at();
        } else if (opens(tag, "ENDSEC") && begin) {
            const std::string_view body(begin, std::size_t(end - begin));
            if (section == "HEADER")
                readHeader(body);
            else if (section == "TABLES")
                readLayers(body);
            else if (section == "BLOCKS")
                readBlocks(body);
            else if (section == "ENTITIES" && _entities.isNull())
                _entities = QByteArray::fromRawData(begin, end - begin);
            else if (section == "ENTITIES") // some programs write several
                _entities.append(body);
            begin = nullptr;
        } else if (opens(tag, "EOF")) {
            return;
        }
    }
    if (begin || _entities.isNull()) // else only the end mark is missing
        fail("Import_CutOff");
}

void DxfDocument::readHeader(std::string_view section)
{
    TagReader reader(section);
    DxfTag tag;
    std::string_view variable, version, codePage;
    while (reader.next(tag)) {
        if (tag.code == 9)
            variable = trimmed(tag.text);
        else if (variable == "$INSUNITS" && tag.code == 70)
            _unit = DxfUnit(tag.integer());
        else if (variable == "$ACADVER" && tag.code == 1)
            version = trimmed(tag.text);
        else if (variable == "$DWGCODEPAGE" && tag.code == 3)
            codePage = tag.text;
    }
    if (centimetersOf(_unit) == 0)
        _unit = DxfUnit::Unitless;
    if (version < "AC1021" && !codePage.empty())
        _encoding = encodingOf(codePage);
}

void DxfDocument::readLayers(std::string_view section)
{
    constexpr int kFrozen = 1;
    forEach(section, [this](const DxfEntity &record) {
        const int color = record.integer(62, 7); // below zero: switched off
        if (record.type == "LAYER")
            _layers.emplace(
                folded(record.text(2)), Layer{std::abs(color), color < 0 || record.integer(70) & kFrozen});
    });
}

void DxfDocument::readBlocks(std::string_view section)
{
    TagReader reader(section);
    DxfTag tag;
    std::string_view name;
    DxfBlock block;
    const char *begin = nullptr;
    bool isHead = false; // the block's own tags
    while (reader.next(tag)) {
        if (tag.code == 0) {
            if (isHead)
                begin = tag.text.data();
            isHead = false;
            if (opens(tag, "BLOCK")) {
                isHead = true;
                name = {};
                block = {};
            } else if (opens(tag, "ENDBLK") && begin) {
                // The entities begin with the type of the first: put its code back before it.
                const char *first = begin;
                while (first > section.data() && *--first != '0') { }
                block.entities = {first, std::size_t(tag.text.data() - first)};
                _blocks.emplace(folded(name), block);
                begin = nullptr;
            }
        } else if (isHead) {
            if (tag.code == 2)
                name = tag.text;
            else if (tag.code == 10)
                block.base.setX(tag.number());
            else if (tag.code == 20)
                block.base.setY(tag.number());
        }
    }
}

QString DxfDocument::folded(std::string_view name) const
{
    return decode(name).toCaseFolded();
}

const DxfBlock *DxfDocument::findBlock(std::string_view name) const
{
    const auto found = _blocks.find(folded(name));
    return found == _blocks.end() ? nullptr : &found->second;
}

const DxfDocument::Layer *DxfDocument::findLayer(std::string_view name) const
{
    const auto found = _layers.find(folded(name));
    return found == _layers.end() ? nullptr : &found->second;
}

QString DxfDocument::decode(std::string_view text) const
{
    if (text.size() > kMaxText)
        fail("Import_TooLarge");
    const QByteArrayView bytes(text.data(), qsizetype(text.size()));
    QStringDecoder decoder(_encoding.constData());
    QString decoded = decoder.isValid() ? QString(decoder(bytes)) : QString();
    if (!decoder.isValid() || decoder.hasError())
        decoded = QString::fromLatin1(bytes);
    if (!decoded.contains("\\U+"))
        return decoded;
    static const QRegularExpression escaped(R"(\\U\+([0-9A-Fa-f]{4}))");
    return replaceEach(decoded, escaped, [](const QRegularExpressionMatch &match, const QString &) {
        return QChar(match.captured(1).toUShort(nullptr, 16));
    });
}

QString DxfDocument::withSigns(const QString &text) const
{
    static const QRegularExpression coded(
        R"(%%([dcp%uok]|[0-9]{3})|(?-i:\^([ IJM])))", QRegularExpression::CaseInsensitiveOption);
    return replaceEach(text, coded, [this](const QRegularExpressionMatch &match, const QString &) -> QString {
        const QString code = match.captured(match.lastCapturedIndex());
        if (const int number = code.toInt())
            return number < ' ' || number > 255 ? QString() : decode(std::string(1, char(number)));
        switch (code.at(0).toLower().unicode()) {
        case 'd':
            return "°";
        case 'c':
            return "Ø";
        case 'p':
            return "±";
        case '%':
            return "%";
        case ' ':
            return "^";
        case 'i': // ^I, a tab
            return " ";
        case 'j':
            return "\n";
        }
        return {}; // lines under, over or through the letters begin or end
    });
}

QString DxfDocument::withoutFormats(const QString &paragraphs)
{
    static const QRegularExpression coded(
        R"(\{\\W[0-9.]++;\s++\})" // the margin of a centered line
        R"(|\\[LlOoKk]|\\[ACcHQTW]-?[0-9.]++x?;?|\\[fFp][^;\\{}]*+;|[{}])"
        R"(|\\S((?:[^;^/#\\]|\\.)*+)[\^/#]?((?:[^;\\]|\\.)*+);)" // stacked, such as 1 over 2
        R"(|\\([NnPX~\\{}]))");
    return replaceEach(
        paragraphs, coded, [](const QRegularExpressionMatch &match, const QString &before) -> QString {
            if (match.lastCapturedIndex() < 1)
                return {};
            const QString sign = match.captured(3);
            if (!sign.isEmpty())
                return sign == "~" ? " " : QString("\\{}").contains(sign) ? sign : "\n";
            QStringList parts{
                match.captured(1).remove('\\').trimmed(), match.captured(2).remove('\\').trimmed()};
            parts.removeAll(QString());
            const bool followsNumber = !before.isEmpty() && before.back().isDigit();
            return (followsNumber ? " " : "") + parts.join('/');
        });
}

void DxfDocument::forEach(std::string_view entities, const Visit &visit, std::size_t bytes)
{
    constexpr std::size_t kLong = 100; // tags, and seldom one with more that matter
    constexpr int kObject = 101; // within the entity, with the same codes for other values
    TagReader reader(entities);
    DxfTag tag;
    DxfEntity entity;
    bool isInObject = false;
    const auto finish = [&] {
        const bool isEnd = entity.type == "SEQEND"; // of the vertices of the one before
        if (!entity.type.empty() && !isEnd && entity.integer(60) != 1)
            visit(entity);
        entity.type = {};
        entity.tags.clear();
    };
    while (reader.next(tag)) {
        const bool isPart = entity.type == "POLYLINE" && (tag.code != 0 || opens(tag, "VERTEX"));
        const bool isNew = tag.code == 0 && !isPart;
        if (std::size_t(tag.text.data() - entities.data()) > bytes && (isNew || entity.tags.size() > kLong))
            break;
        if (isNew) {
            finish();
            entity.type = trimmed(tag.text);
            isInObject = false;
            continue;
        }
        isInObject |= tag.code == kObject;
        if (isInObject)
            continue;
        if (entity.tags.size() == kMaxTags)
            fail("Import_TooLarge");
        entity.tags.push_back(tag);
    }
    finish();
}

void DxfDocument::forSamples(std::string_view entities, std::size_t bytes, const Visit &visit)
{
    constexpr std::size_t kSample = 1000;
    if (entities.size() <= bytes)
        return forEach(entities, visit);
    const std::size_t samples = std::max<std::size_t>(bytes / kSample, 1), step = entities.size() / samples;
    for (std::size_t begin = 0; begin < entities.size(); begin += step) {
        TagReader reader(entities.substr(begin, step));
        if (begin == 0 || reader.toNextEntity())
            forEach(entities.substr(std::size_t(reader.at() - entities.data())), visit, kSample);
    }
}

} // namespace vardel
