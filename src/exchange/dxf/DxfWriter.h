#pragma once

#include "core/Units.h"
#include "model/elements/Element.h"

#include <QSet>

namespace vardel {

class ArcElement;

// The lines of a DXF text
class DxfTags
{
public:
    void add(int code, const QByteArray &value);
    void add(int code, const char *value) { add(code, QByteArray(value)); }
    void add(int code, const QString &value); // without what would begin a new line
    void add(int code, int value) { add(code, QByteArray::number(value)); }
    void add(int code, float value);
    void add(int code, double value);
    void addHandle(int code, int handle) { add(code, QByteArray::number(handle, 16).toUpper()); }

    QByteArray text;
};

// Writes a text DXF of release 2013. Points and sizes are given in centimetres and written in the user's
// unit.
class DxfWriter
{
public:
    explicit DxfWriter(const Units &units);

    Point offset{0, 0}; // added to every point

    // Of layers with one name the first one counts, and so it is with line types.
    void addLayer(
        const QString &name, int color, const QString &lineType = {}, const QList<float> &pattern = {});

    void addLine(Point start, Point end, const QString &layer);
    void addArc(const ArcElement &arc, const QString &layer);
    void addPoint(Point at, const QString &layer);
    void addOutline(const ElementList &outline, const QString &layer); // a clockwise one, as one closed line

    enum class Anchor { Top, Center }; // of the text's box
    void addText(
        const QString &text, Point at, float fontSize, float angle, const QString &layer, Anchor anchor);
    void addLetters(const QString &text, Point start, float height, float angle, const QString &layer);
    static float textHeight(float fontSize) { return fontSize * 0.525f; }

    void addLengthDimension(Point start, Point end, const QString &text, const QString &layer);
    void addAngleDimension(const Element &angle, float sweep, const QString &text, const QString &layer);

    QByteArray finish();

private:
    struct Block {
        QByteArray name;
        int record; // its handle
        DxfTags entities = {};
    };

    DxfTags &beginEntity(const char *type, const QString &layer, const char *kind);
    DxfTags &beginDimension(
        int type, const QString &text, const QString &shown, Point middle, const QString &layer);
    Point written(Point point) const; // in the file's unit
    void addPoint(DxfTags &tags, int code, Point point) const;
    int newHandle() { return ++_lastHandle; }

    const Units _units;
    const float _factor;
    DxfTags _layers, _lineTypes;
    QSet<QString> _layerNames, _lineTypeNames; // in capitals
    std::vector<Block> _blocks; // the first one is the drawing itself
    std::size_t _block = 0; // into which entities go
    int _lastHandle = 0x20; // smaller ones are fixed
};

} // namespace vardel
