#pragma once

#include <QByteArray>
#include <QPointF>
#include <QString>
#include <QStringDecoder>
#include <QVarLengthArray>

#include <functional>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace vardel {

// Drawing units as DXF files number them
enum class DxfUnit : int {
    Unitless,
    Inches,
    Feet,
    Millimeters = 4,
    Centimeters,
    Meters,
    Yards = 10,
    Decimeters = 14,
    SurveyFeet = 21,
    SurveyInches,
    SurveyYards
};
double centimetersOf(DxfUnit unit); // 0 for the others, in which nobody draws a kitchen

// Two lines of a file: what a value is, and the value
struct DxfTag {
    int code = 0;
    std::string_view text;

    double number() const; // NaN when it is none
    int integer() const { return std::isfinite(number()) ? int(std::clamp(number(), -2e9, 2e9)) : 0; }
};

struct DxfEntity {
    std::string_view type; // LINE, ...
    std::vector<DxfTag> tags; // those of a POLYLINE hold its vertices, each from a tag 0 on

    const DxfTag *find(int code) const; // the first one
    double number(int code, double missing = 0) const;
    int integer(int code, int missing = 0) const;
    std::string_view text(int code) const;
    QPointF point(int xCode = 10) const { return {number(xCode), number(xCode + 10)}; }
};

struct DxfBlock {
    QPointF base;
    std::string_view entities;
};

// A drawing of another program. Only its structure is read at once: entities are read while they are walked
// through, so that large files take little more memory than their text.
class DxfDocument
{
public:
    explicit DxfDocument(const QString &path); // throws with a reason for what is no whole text DXF

    const QString &path() const { return _path; }
    DxfUnit unit() const { return _unit; } // one that has a length, or none
    std::string_view entities() const { return {_entities.data(), std::size_t(_entities.size())}; }
    const DxfBlock *findBlock(std::string_view name) const; // the first one; null: none
    struct Layer {
        int color = 0;
        bool isHidden = false;
    };
    const Layer *findLayer(std::string_view name) const; // null: none
    QString decode(std::string_view text) const;
    QString withSigns(const QString &text) const; // texts on a drawing hold some as codes, such as %%d for °
    static QString withoutFormats(const QString &paragraphs); // without codes for fonts, sizes and the like

    using Visit = std::function<void(const DxfEntity &entity)>;
    static void forEach(std::string_view entities, const Visit &visit) // but for those that are hidden
    {
        forEach(entities, visit, std::string_view::npos);
    }
    // Some from all parts of a text of which about so many bytes are read. Long ones are cut short.
    static void forSamples(std::string_view entities, std::size_t bytes, const Visit &visit);

private:
    static void forEach(std::string_view entities, const Visit &visit, std::size_t bytes);
    void readHeader(std::string_view section);
    void readLayers(std::string_view section);
    void readBlocks(std::string_view section);
    QString folded(std::string_view name) const; // upper and lower case are one

    const QString _path;
    QByteArray _text;
    DxfUnit _unit = DxfUnit::Unitless;
    QByteArray _entities; // a part of the text, or several joined
    std::unordered_map<QString, DxfBlock> _blocks;
    std::unordered_map<QString, Layer> _layers;
    QByteArray _encoding = "UTF-8";
};

} // namespace vardel
