/*
 * Builds a DXF text from pairs of a code and a value, in pieces that are joined at the end. Calls
 * for layers append to the tables of layers and line types, those for shapes to the entities of
 * the current block, converting points on the way. Block 0 is the drawing; a dimension gets a
 * block of its own, which is current only while its text and lines are drawn. Handles come from
 * one counter shared by all pieces, so finish(), which takes the last one for the header, has to
 * be the last call.
 */
#include "exchange/dxf/DxfWriter.h"

#include "core/Geometry.h"
#include "exchange/dxf/DxfLayers.h"
#include "model/elements/ArcElement.h"
#include "model/elements/Lists.h"
#include "render/TextMeasure.h"

#include <QRegularExpression>
#include <charconv>
#include <cmath>
#include <numbers>

namespace vardel {

using std::numbers::pi;

namespace {

// Handles of the tables and other fixed objects. They end at 13, below the 0x21 with which
// newHandle() begins, so no entity can get one of them.
enum Handle {
    ViewPorts = 1,
    LineTypes,
    Layers,
    Styles,
    Views,
    CoordinateSystems,
    Applications,
    DimensionStyles,
    BlockRecords,
    ModelSpace,
    PaperSpace,
    RootDictionary,
    Groups
};

constexpr float kTopToBaseline = 1.77f, kLineSpacing = 1.7f; // in text heights
constexpr float kDimensionFontSize = 5;

// Has to agree with insertionUnitOf(), which tells programs the unit of the numbers: in
// millimetres, 2.5 cm are written as 25 with unit 4.
float factorOf(const Units &units)
{
    return units.isImperial() ? 0.393701f : units.type() == UnitType::Millimeters ? 10.f : 1.f;
}

int insertionUnitOf(const Units &units)
{
    return units.isImperial() ? 1 : units.type() == UnitType::Millimeters ? 4 : 5;
}

template <class T> QByteArray textOfNumber(T value) // in as many digits as it has
{
    // Fixed notation can take more than 300 characters for a double.
    char digits[400];
    // Gives the shortest digits that read back as the same value of type T, so a float 0.1 stays
    // 0.1 instead of being widened to 0.10000000149.
    const auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr;
    QByteArray number(digits, end - digits);
    // Marks whole numbers as real ones: 25 becomes 25.0.
    if (!number.contains('.'))
        number += ".0";
    return number;
}

// Nearly straight arcs need more digits than they keep.
double sweepOf(const ArcElement &arc)
{
    const Point center = arc.origin();
    // Widened before the subtraction, as a difference of floats would already be rounded.
    const auto angleTo
        = [center](Point end) { return std::atan2(double(end.y) - center.y, double(end.x) - center.x); };
    return geometry::normalizeAngleRadians(angleTo(arc.end()) - angleTo(arc.start()));
}

} // namespace

void DxfTags::add(int code, const QByteArray &value)
{
    text += QByteArray::number(code);
    text += '\n';
    text += value;
    text += '\n';
}

void DxfTags::add(int code, const QString &value)
{
    QByteArray line = value.toUtf8();
    // Where char is signed, the bytes of characters beyond ASCII are negative. They have to stay,
    // or the UTF-8 would be torn.
    std::ranges::replace_if(line, [](char c) { return c >= 0 && c < ' '; }, ' ');
    add(code, line);
}

void DxfTags::add(int code, float value)
{
    add(code, textOfNumber(value));
}

void DxfTags::add(int code, double value)
{
    add(code, textOfNumber(value));
}

DxfWriter::DxfWriter(const Units &units)
    : _units(units)
    , _factor(factorOf(units))
    , _blocks{{"*Model_Space", ModelSpace}, {"*Paper_Space", PaperSpace}}
{
    // With an empty layer name just the line type is added.
    for (const char *name : {"BYBLOCK", "BYLAYER", dxfLayers::kContinuous})
        addLayer({}, 0, name);
    addLayer("0", 7);
}

void DxfWriter::addLayer(const QString &name, int color, const QString &lineType, const QList<float> &pattern)
{
    const QString type = cleanLayerName(lineType.isEmpty() ? dxfLayers::kContinuous : lineType.toUpper());
    // Done before the layer is looked at, so a new line type is kept even if the layer's name is
    // empty or already known.
    if (!_lineTypeNames.contains(type)) {
        _lineTypeNames.insert(type);
        _lineTypes.add(0, "LTYPE");
        _lineTypes.addHandle(5, newHandle());
        _lineTypes.addHandle(330, LineTypes);
        _lineTypes.add(100, "AcDbSymbolTableRecord");
        _lineTypes.add(100, "AcDbLinetypeTableRecord");
        _lineTypes.add(2, type);
        _lineTypes.add(70, 0);
        _lineTypes.add(3, type);
        _lineTypes.add(72, 65);
        _lineTypes.add(73, int(pattern.size()));
        // One repeat of the pattern counts the gaps too, which are negative: 0.4, -0.2, 0.1, -0.2
        // give 0.9.
        float length = 0;
        for (const float part : pattern)
            length += std::abs(part);
        _lineTypes.add(40, length);
        for (const float part : pattern) {
            _lineTypes.add(49, part);
            _lineTypes.add(74, 0);
        }
    }
    // Names are compared in capitals but written as given: after "Walls", a layer "WALLS" is
    // dropped along with its color.
    if (name.isEmpty() || _layerNames.contains(name.toUpper()))
        return;
    _layerNames.insert(name.toUpper());
    _layers.add(0, "LAYER");
    _layers.addHandle(5, newHandle());
    _layers.addHandle(330, Layers);
    _layers.add(100, "AcDbSymbolTableRecord");
    _layers.add(100, "AcDbLayerTableRecord");
    _layers.add(2, name);
    _layers.add(70, 0);
    _layers.add(62, color);
    _layers.add(6, type);
    _layers.add(370, -2);
}

Point DxfWriter::written(Point point) const
{
    // The offset is in centimetres, so it is added before the conversion.
    return {(point.x + offset.x) * _factor, (point.y + offset.y) * _factor};
}

void DxfWriter::addPoint(DxfTags &tags, int code, Point point) const
{
    const auto [x, y] = written(point);
    tags.add(code, double(x)); // all its digits, as arcs have them: some programs join nothing else
    // y and z follow at fixed distances from the code of x: 11 goes with 21 and 31.
    tags.add(code + 10, double(y));
    tags.add(code + 20, 0.f);
}

DxfTags &DxfWriter::beginEntity(const char *type, const QString &layer, const char *kind)
{
    // This reference leads into the vector _blocks, so adding a block can invalidate it. It stays
    // with the block that is current now, even if _block changes later.
    DxfTags &tags = _blocks[_block].entities;
    tags.add(0, type);
    tags.addHandle(5, newHandle());
    // The owner is the record that finish() writes for this block under the same handle.
    tags.addHandle(330, _blocks[_block].record);
    tags.add(100, "AcDbEntity");
    tags.add(8, layer.isEmpty() ? QString("0") : layer);
    tags.add(62, 256); // of the layer
    tags.add(100, kind);
    return tags;
}

void DxfWriter::addLine(Point start, Point end, const QString &layer)
{
    DxfTags &tags = beginEntity("LINE", layer, "AcDbLine");
    addPoint(tags, 10, start);
    addPoint(tags, 11, end);
}

void DxfWriter::addArc(const ArcElement &arc, const QString &layer)
{
    // A file tells no ends: the center is where they fall exactly on those of the neighbors. Beyond three
    // quarters of a circle it is the arc's own: ends that nearly meet don't tell it.
    const Point start = written(arc.start()), end = written(arc.end()), center = written(arc.origin());
    // Half the chord. For a quarter circle from (1, 0) to (0, 1) it is (-0.5, 0.5) and away is 1,
    // so the way from the start to the center is (-1, 0): center (0, 0), radius 1, angles 0 and
    // 90.
    const double dx = (double(end.x) - start.x) / 2, dy = (double(end.y) - start.y) / 2;
    const double sweep = sweepOf(arc);
    const bool isNearlyClosed = sweep > 1.5 * pi;
    // About 0 for a half circle, whose center is the middle of the chord, and negative beyond it,
    // where the center changes sides.
    const double away = 1 / std::tan(sweep / 2); // from the middle of the chord, in halves of it
    const double toCenterX = isNearlyClosed ? double(center.x) - start.x : dx - dy * away;
    const double toCenterY = isNearlyClosed ? double(center.y) - start.y : dy + dx * away;
    const auto degreesTo
        = [](double x, double y) { return geometry::normalizeAngleDegrees(std::atan2(y, x) * 180 / pi); };
    DxfTags &tags = beginEntity("ARC", layer, "AcDbCircle");
    tags.add(10, start.x + toCenterX);
    tags.add(20, start.y + toCenterY);
    tags.add(30, 0.f);
    tags.add(40, std::hypot(toCenterX, toCenterY));
    tags.add(100, "AcDbArc");
    // Seen from the center, the start lies the same way back, and the end a whole chord farther
    // on.
    tags.add(50, degreesTo(-toCenterX, -toCenterY));
    tags.add(51, degreesTo(2 * dx - toCenterX, 2 * dy - toCenterY));
}

void DxfWriter::addPoint(Point at, const QString &layer)
{
    addPoint(beginEntity("POINT", layer, "AcDbPoint"), 10, at);
}

namespace {

struct Vertex {
    Point at;
    float bulge = 0; // of the way to the next one
};

// Saws tell by the direction on which side the waste lies. Circles and ovals are kept the other way round.
void runAgainstTheClock(std::vector<Vertex> &vertices)
{
    // Twice the signed area, positive against the clock. No closing step is added, so it counts on
    // the last vertex lying on the first.
    double area = 0;
    Point last = vertices.front().at;
    const auto go = [&](Point to) {
        area += double(last.x) * to.y - double(to.x) * last.y;
        last = to;
    };
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        const auto [from, bulge] = vertices[i - 1];
        const Point to = vertices[i].at, chord = to - from;
        // The top of an arc counts as a corner, or a circle made of two half circles would have no
        // area. From (0, 0) to (2, 0) with bulge 1 the top is (1, -1).
        go(geometry::midPoint(from, to).moved(chord.y * bulge / 2, -chord.x * bulge / 2));
        go(to);
    }
    if (area >= 0)
        return;
    std::ranges::reverse(vertices);
    // A bulge belongs to the vertex where its piece begins, and reversing makes that the other
    // end. A, B, C with bulges 1, 0.5, 0 become C, B, A with -0.5, -1, 0. Going upwards, each
    // value is read before it is overwritten.
    for (std::size_t i = 0; i + 1 < vertices.size(); ++i)
        vertices[i].bulge = -vertices[i + 1].bulge;
    vertices.back().bulge = 0;
}

} // namespace

void DxfWriter::addOutline(const ElementList &outline, const QString &layer)
{
    // In centimetres, as it is compared with points that are not converted yet.
    constexpr double kMeetingTolerance = 0.15875;
    std::vector<Vertex> vertices;
    const auto beforeFirst = [&](Point end) { // how far it lies from where the last element ends
        const Element &last = *outline.back();
        const double away = end.distance(last.end());
        // An arc may lie either way round, so both its ends count.
        return last.type() == ElementType::Arc ? std::min(away, end.distance(last.start())) : away;
    };
    const auto add = [&](const Element &element) {
        if (element.isDeleted || !element.isValid())
            return;
        const auto *arc = as<ArcElement>(&element);
        Point start = element.end(), end = element.start(); // against the clock
        // Lines run clockwise and are walked from end to start. An arc is taken forward if its
        // start meets the vertex reached. The first element has no vertex before it: the last
        // element is walked next, so an arc's end that lies closer to that one has to be where the
        // walk leaves it.
        const bool isForward = arc
            && (vertices.empty() ? beforeFirst(element.end()) < beforeFirst(element.start())
                                 : vertices.back().at.closeTo(element.start(), kMeetingTolerance));
        if (isForward)
            std::swap(start, end);
        if (vertices.empty())
            vertices.push_back({start});
        // The bulge is the tangent of a quarter of the sweep: 1 for a half circle, negative if
        // walked from end to start. It goes to the vertex already there, where the arc begins.
        if (arc)
            vertices.back().bulge = float(std::tan(sweepOf(*arc) / 4) * (isForward ? 1 : -1));
        vertices.push_back({end});
    };
    if (outline.empty())
        return;
    // Backwards round the outline: elements 1 2 3 4 are taken as 1 4 3 2.
    add(*outline.front());
    for (auto element = outline.rbegin(); element + 1 != outline.rend(); ++element)
        add(**element);
    if (vertices.empty())
        return;
    runAgainstTheClock(vertices);

    DxfTags &tags = beginEntity("POLYLINE", layer, "AcDb2dPolyline");
    tags.add(66, 1);
    for (const int code : {10, 20, 30})
        tags.add(code, 0.f);
    tags.add(70, 1);
    for (const Vertex &vertex : vertices) {
        // Goes into the same block as the polyline, so tags is still the place to continue.
        beginEntity("VERTEX", layer, "AcDbVertex");
        tags.add(100, "AcDb2dVertex");
        addPoint(tags, 10, vertex.at);
        if (vertex.bulge != 0) // else some programs look for a circle, and show no straight side
            tags.add(42, vertex.bulge);
    }
    // Ends the list of vertices announced by code 66.
    tags.add(0, "SEQEND");
    tags.addHandle(5, newHandle());
    tags.addHandle(330, _blocks[_block].record);
    tags.add(100, "AcDbEntity");
    tags.add(8, layer);
}

void DxfWriter::addLetters(const QString &text, Point start, float height, float angle, const QString &layer)
{
    DxfTags &tags = beginEntity("TEXT", layer, "AcDbText");
    addPoint(tags, 10, start);
    tags.add(40, height * _factor);
    // Matches the two signs only before one of these letters or three digits, so "50%" stays as it
    // is. Programs read %%% as one %, so the six signs show as the two that were meant.
    static const QRegularExpression likeSign(
        "%%(?=[dcp%uok]|[0-9]{3})", QRegularExpression::CaseInsensitiveOption);
    tags.add(
        1,
        QString(text)
            .replace(likeSign, "%%%%%%") // else it would be read as one, such as %%d as °
            .replace('^', "^ ")); // else it would begin one, such as ^J
    tags.add(50, float(angle * 180 / pi));
    tags.add(100, "AcDbText");
}

void DxfWriter::addText(
    const QString &text, Point at, float fontSize, float angle, const QString &layer, Anchor anchor)
{
    const float height = textHeight(fontSize);
    const QStringList lines = linesOf(text);
    // Several lines are placed by the top even if Center is asked for.
    const bool isCentered = anchor == Anchor::Center && lines.size() == 1;
    // Half the width, with each character counted as wide as the text is high: 6 characters at
    // height 2.625 give 7.875.
    const float left = isCentered ? float(text.size()) * height / 2 : 0;
    const float down = isCentered ? height * kTopToBaseline / 2 : height * kTopToBaseline;
    // Places are found for level text and then turned about the anchor by the angle of the
    // letters. With height 1 and Anchor::Top the baselines lie 1.77, 3.47 and 5.17 below it.
    for (qsizetype i = 0; i < lines.size(); ++i)
        addLetters(
            lines[i], at.moved(-left, -down - float(i) * kLineSpacing * height).rotated(at, angle), height,
            angle, layer);
}

// What programs show of a dimension lies in a block of its own.
DxfTags &DxfWriter::beginDimension(
    int type, const QString &text, const QString &shown, Point middle, const QString &layer)
{
    constexpr int kHasOwnBlock = 32;
    // Two blocks exist from the start, so the first dimension gets *D1.
    const QByteArray name = "*D" + QByteArray::number(_blocks.size() - 1);
    // This can move the other blocks in memory, so the DIMENSION entity is begun only afterwards.
    _blocks.push_back({name, newHandle()});
    _block = _blocks.size() - 1;
    // Uses the drawing's own coordinates, which fits because finish() gives the blocks a base
    // point of zero.
    addText(shown, middle, kDimensionFontSize, 0, layer, Anchor::Center);
    _block = 0;
    DxfTags &tags = beginEntity("DIMENSION", layer, "AcDbDimension");
    tags.add(2, name);
    tags.add(70, type + kHasOwnBlock);
    if (!text.isEmpty())
        tags.add(1, text);
    tags.add(3, "STANDARD");
    addPoint(tags, 11, middle);
    return tags;
}

void DxfWriter::addLengthDimension(Point start, Point end, const QString &text, const QString &layer)
{
    const Point middle = geometry::midPoint(start, end);
    DxfTags &tags = beginDimension(1, text, text, middle, layer);
    addPoint(tags, 10, middle);
    tags.add(100, "AcDbAlignedDimension");
    addPoint(tags, 12, start);
    addPoint(tags, 13, end);
    addPoint(tags, 14, start);
    // The entity is complete by now. The line goes into the block that beginDimension() has just
    // added, and then the drawing has to be current again.
    _block = _blocks.size() - 1;
    addLine(start, end, layer);
    _block = 0;
}

void DxfWriter::addAngleDimension(
    const Element &angle, float sweep, const QString &text, const QString &layer)
{
    // Two lines can't tell an angle beyond a half circle, so a larger one is given by its vertex,
    // its ends and a point on its arc. For a small one, 13 to 14 is one side, 15 to 10 the other,
    // and 16 lies on the arc.
    const bool isSmall = sweep <= pi;
    // No text is passed for the entity itself; the formatted one is just in the block.
    DxfTags &tags = beginDimension(isSmall ? 2 : 5, {}, text, angle.mid(), layer);
    addPoint(tags, 10, isSmall ? angle.end() : angle.mid());
    tags.add(100, isSmall ? "AcDb2LineAngularDimension" : "AcDb3PointAngularDimension");
    addPoint(tags, 13, isSmall ? angle.origin() : angle.start());
    addPoint(tags, 14, isSmall ? angle.start() : angle.end());
    addPoint(tags, 15, angle.origin());
    addPoint(tags, 16, isSmall ? angle.mid() : angle.origin());
    _block = _blocks.size() - 1;
    addLine(angle.origin(), angle.start(), layer);
    addLine(angle.origin(), angle.end(), layer);
    _block = 0;
}

QByteArray DxfWriter::finish()
{
    DxfTags file;
    const auto section = [&](const char *name, auto content) {
        file.add(0, "SECTION");
        file.add(2, name);
        content();
        file.add(0, "ENDSEC");
    };
    const auto table = [&](const char *name, Handle handle, int entries, auto content) {
        file.add(0, "TABLE");
        file.add(2, name);
        file.addHandle(5, handle);
        file.add(330, "0");
        file.add(100, "AcDbSymbolTable");
        file.add(70, entries);
        if (handle == DimensionStyles) {
            file.add(100, "AcDbDimStyleTable");
            file.add(71, 0);
        }
        content();
        file.add(0, "ENDTAB");
    };
    const auto record
        = [&](const char *type, int handle, Handle owner, const char *kind, const QByteArray &name) {
              file.add(0, type);
              // Dimension styles carry their handle under 105, unlike the other records here.
              file.addHandle(owner == DimensionStyles ? 105 : 5, handle);
              file.addHandle(330, owner);
              file.add(100, "AcDbSymbolTableRecord");
              file.add(100, kind);
              file.add(2, name);
          };
    const auto nothing = [] { };
    // Some programs draw dimensions anew. With their own sizes nobody could read the texts.
    const float dimensionText = textHeight(kDimensionFontSize) * _factor;

    section("TABLES", [&] {
        table("VPORT", ViewPorts, 0, nothing);
        // addLayer() writes one record per name it inserts, so the number of names is that of the
        // records.
        table("LTYPE", LineTypes, int(_lineTypeNames.size()), [&] { file.text += _lineTypes.text; });
        table("LAYER", Layers, int(_layerNames.size()), [&] { file.text += _layers.text; });
        table("STYLE", Styles, 1, [&] {
            record("STYLE", newHandle(), Styles, "AcDbTextStyleTableRecord", "STANDARD");
            file.add(70, 0);
            file.add(40, 0.f);
            file.add(41, 1.f);
            file.add(50, 0.f);
            file.add(71, 0);
            file.add(42, 0.2f);
            file.add(3, "txt");
            file.add(4, "");
        });
        table("VIEW", Views, 0, nothing);
        table("UCS", CoordinateSystems, 0, nothing);
        table("APPID", Applications, 1, [&] {
            record("APPID", newHandle(), Applications, "AcDbRegAppTableRecord", "ACAD");
            file.add(70, 0);
        });
        table("DIMSTYLE", DimensionStyles, 1, [&] {
            record("DIMSTYLE", newHandle(), DimensionStyles, "AcDbDimStyleTableRecord", "STANDARD");
            file.add(70, 0);
            file.add(41, dimensionText);
            file.add(140, dimensionText);
        });
        table("BLOCK_RECORD", BlockRecords, int(_blocks.size()), [&] {
            for (const Block &block : _blocks) {
                record("BLOCK_RECORD", block.record, BlockRecords, "AcDbBlockTableRecord", block.name);
                file.add(70, 0);
                file.add(280, 1);
                file.add(281, 0);
            }
        });
    });
    section("BLOCKS", [&] {
        for (const Block &block : _blocks) {
            const auto begin = [&](const char *type, const char *kind) {
                file.add(0, type);
                file.addHandle(5, newHandle());
                file.addHandle(330, block.record);
                file.add(100, "AcDbEntity");
                file.add(8, "0");
                file.add(100, kind);
            };
            begin("BLOCK", "AcDbBlockBegin");
            file.add(2, block.name);
            // The flag marks blocks with generated names, such as *D1.
            file.add(70, block.name.startsWith("*D") ? 1 : 0);
            for (const int code : {10, 20, 30})
                file.add(code, 0.f);
            file.add(3, block.name);
            file.add(1, "");
            // The drawing's own entities follow in the ENTITIES section and would otherwise be in
            // the file twice.
            if (block.record != ModelSpace)
                file.text += block.entities.text;
            begin("ENDBLK", "AcDbBlockEnd");
        }
    });
    section("ENTITIES", [&] { file.text += _blocks.front().entities.text; });
    section("OBJECTS", [&] {
        file.add(0, "DICTIONARY");
        file.addHandle(5, RootDictionary);
        file.add(330, "0");
        file.add(100, "AcDbDictionary");
        file.add(281, 1);
        file.add(3, "ACAD_GROUP");
        file.addHandle(350, Groups);
        file.add(0, "DICTIONARY");
        file.addHandle(5, Groups);
        file.addHandle(330, RootDictionary);
        file.add(100, "AcDbDictionary");
        file.add(281, 1);
    });
    file.add(0, "EOF");

    DxfTags whole; // the header knows the last handle
    const auto variable = [&](const char *name, int code, auto value) {
        whole.add(9, name);
        whole.add(code, value);
    };
    whole.add(0, "SECTION");
    whole.add(2, "HEADER");
    variable("$ACADVER", 1, "AC1027");
    variable("$DWGCODEPAGE", 3, "ANSI_1252");
    // The next free handle, above all that are used. The records and blocks of the body take
    // handles too, so this comes after them.
    variable("$HANDSEED", 5, QByteArray::number(newHandle(), 16).toUpper());
    variable("$INSUNITS", 70, insertionUnitOf(_units));
    variable("$MEASUREMENT", 70, _units.isMetric() ? 1 : 0);
    variable("$AUNITS", 70, 0);
    variable("$DIMTXT", 40, dimensionText);
    variable("$DIMASZ", 40, dimensionText);
    whole.add(0, "ENDSEC");
    return whole.text + file.text;
}

} // namespace vardel
