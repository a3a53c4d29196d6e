/*
 * Keeps a list of edge styles sorted by id and answers questions about it by id, name or
 * characteristic. The built-in rows, updates from old job files and sets read from an archive all
 * pass through setStyles, whose sorting the binary search in getEdgeStyle depends on. The pointers
 * and references that the lookups return point into the set's own vector or into the built-in set,
 * so don't keep them across setStyles, updateWith or reading. The fields methods pair each member
 * with its stored key, one description for both reading and writing.
 */
#include "model/entities/EdgeStyleSetEntity.h"

#include "core/Logger.h"
#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

void EdgeStroke::fields(FieldArchive &ar)
{
    ar("style", style);
    ar("width", width);
    ar("pattern", pattern);
}

void EdgeRendering::fields(FieldArchive &ar)
{
    ar("stroke", stroke);
    ar("showEdgeLabel", showEdgeLabel);
}

void EdgeSlabLayout::fields(FieldArchive &ar)
{
    ar("gap", gap);
    ar("kerf", kerf);
    ar("offset", offset);
}

void EdgeImport::fields(FieldArchive &ar)
{
    ar("dxfLayerNames", dxfLayerNames);
}

void EdgeExport::fields(FieldArchive &ar)
{
    ar("dxfLayerName", dxfLayerName);
    ar("dxfColorIndex", dxfColorIndex);
}

void EdgeStyle::fields(FieldArchive &ar)
{
    ar("styleId", styleId);
    ar("name", name);
    ar("shortName", shortName);
    // Passed as a computed value and not as a member: it follows from shortName and showEdgeLabel,
    // so reading has nothing to fill in here.
    ar.derived("displayShortName", displayShortName().toStdString());
    ar("edgeType", edgeType);
    ar("color", color);
    ar("rendering", rendering);
    ar("slabLayout", slabLayout);
    ar("import", import);
    // The key is the plain word; the member carries an underscore because export is a C++ keyword.
    ar("export", export_);
    ar("isActive", isActive);
    ar.derived("internalOnly", internalOnly());
}

void EdgeStyleModel::fields(FieldArchive &ar)
{
    ar("styleId", styleId);
    ar("name", name);
    ar("shortName", shortName);
    ar("localizationName", localizationName);
    ar("color", color);
    ar("colorAlpha", colorAlpha);
    ar("colorRed", colorRed);
    ar("colorGreen", colorGreen);
    ar("colorBlue", colorBlue);
    ar("dxfIndex", dxfIndex);
    ar("edgeOffset", edgeOffset);
    ar("cutterKerf", cutterKerf);
    ar("isActive", isActive);
}

// Alpha comes first, then red, green and blue, two capital digits each: 255, 127, 0, 16 gives
// "#FF7F0010". The width of two is a minimum, so a component above 255 would make the text longer.
QString EdgeStyleModel::colorText() const
{
    return QString::asprintf("#%02X%02X%02X%02X", colorAlpha, colorRed, colorGreen, colorBlue);
}

// Overwrites what the old format knows and leaves edgeType, rendering, import, the DXF layer name
// and the gap as they are, so an existing style keeps them. The colour is built from the four
// components; the model's own colour text is not consulted.
void EdgeStyleModel::copyTo(EdgeStyle &style) const
{
    style.styleId = styleId;
    style.name = name;
    style.shortName = shortName;
    style.isActive = isActive;
    style.export_.dxfColorIndex = dxfIndex;
    style.slabLayout.offset = edgeOffset;
    style.slabLayout.kerf = cutterKerf;
    style.color = colorText();
}

namespace {

// One row of the table below, filled by position. The defaults at the end let a row stop early: it
// then gets this kerf and offset, shows its label and is active.
struct BuiltInStyle {
    const char *name, *shortName, *color;
    int edgeType;
    const char *dxfLayer;
    int dxfColor;
    QStringList dxfImportLayers;
    float kerf = 0.3429f, offset = 0.4572f;
    bool showEdgeLabel = true, isActive = true;
};

// The position of a row becomes its style id: "Default" is 0, "Backsplash" 1, "Cut Out - No
// Offset" 17. Elements refer to styles by id, so a new row belongs at the end; one in the middle
// would renumber those after it.
std::vector<EdgeStyle> builtInStyles()
{
    const BuiltInStyle rows[] = {
        {"Default", "DE", "#ff7b7b7b", kReference, "DEFAULT", 254, {}, 0, 0, false},
        {"Backsplash", "S", "#ffff0400", kUnfinished | kSplash, "BACKSPLASH", 1, {"splash"}},
        {"Unfinished",
         "X",
         "#ffff3f00",
         kUnfinished,
         "UNFINISHED",
         20,
         {"red", "red_wall", "rough", "scribe"}},
        {"Appliance", "AP", "#ffffff00", kFinished, "APPLIANCE", 50, {}},
        {"Eased And Polished",
         "EP",
         "#ff00ff00",
         kFinished,
         "EASED_AND_POLISHED",
         3,
         {"eased", "green", "finished_edge", "ep"}},
        {"Bevel", "BEV", "#ff7030a0", kFinished, "BEVEL", 204, {}},
        {"Crescent", "CRES", "#ffff3399", kFinished, "CRESCENT", 230, {}},
        {"Demi Bullnose", "DBN", "#ff008160", kFinished, "DEMI_BULLNOSE", 124, {"demi"}},
        {"Bullnose", "BN", "#ff004F3B", kFinished, "BULLNOSE", 128, {}},
        {"Ogee", "OG", "#ffff99ff", kFinished, "OGEE", 221, {}},
        {"Chiseled",
         "CHD",
         "#ff990099",
         kFinished,
         "CHISELED",
         214,
         {"red", "wall", "scribe"},
         0.3429f,
         1.27f},
        {"Mitered", "MTR", "#ff66ffff", kFinished | kMitered, "MITERED", 130, {}, 0.3429f, 0},
        {"Default Text", "DT", "#ff000000", kReference | kText, "DEFAULT_TEXT", 0, {"text"}, 0.3429f, 0},
        {"Seam Line", "SEAM", "#ff000000", kUnfinished | kSeam, "SEAM_LINE", 0, {"red", "wall", "scribe"}},
        {"Black", "BK", "#ff000000", kUnfinished, "BLACK", 0, {}, 0, 0.4572f, true, false},
        {"Eased And Textured", "ET", "#ffffc000", kFinished, "EASED_AND_TEXTURED", 40, {}},
        {"Drill Hole", "DH", "#ffFF00FF", kUnfinished | kDrillHole, "DRILL_HOLE", 6, {"drill"}, 0, 0, false},
        {"Cut Out - No Offset", "CO", "#ff810000", kFinished | kCutout, "CUT_OUT_-_NO_OFFSET", 14, {}, 0, 0}};
    std::vector<EdgeStyle> styles;
    for (const BuiltInStyle &row : rows) {
        // Only the style with id 0 is dashed, with the pattern 3, 5. The others are continuous and
        // have an empty pattern.
        const bool isFirst = styles.empty();
        // Filled by position, nested braces included, so this list must follow the member order of
        // EdgeStyle and its parts. The size is taken before the element is added, which makes the
        // first id 0.
        styles.push_back(
            {int(styles.size()),
             row.name,
             row.shortName,
             row.edgeType,
             row.color,
             {{isFirst ? "dashed" : "continuous", 1, isFirst ? QList<float>{3, 5} : QList<float>()},
              row.showEdgeLabel},
             {0, row.kerf, row.offset},
             {row.dxfImportLayers},
             {row.dxfLayer, row.dxfColor},
             row.isActive});
    }
    return styles;
}

} // namespace

EdgeStyleSetEntity::EdgeStyleSetEntity()
    : TypedEntity(EntityType::EdgeStyleSet)
{
}

const EdgeStyleSetEntity &EdgeStyleSetEntity::builtIn()
{
    // Built on the first call and shared from then on, so references into it outlive those into an
    // ordinary set. The id is fixed, which makes the built-in set the same entity in every run.
    static const EdgeStyleSetEntity set = [] {
        EdgeStyleSetEntity set;
        set.id = QUuid("fe2de0f4-4c25-4384-9b1d-c402aed1a8c3");
        set.setStyles(builtInStyles());
        return set;
    }();
    return set;
}

// Replaces the whole list. The sort is stable: styles with equal ids keep the order they came in,
// and getEdgeStyle then finds the first of them.
void EdgeStyleSetEntity::setStyles(std::vector<EdgeStyle> styles)
{
    _styles = std::move(styles);
    std::stable_sort(
        _styles.begin(), _styles.end(), [](const auto &a, const auto &b) { return a.styleId < b.styleId; });
}

// Styles that the originals don't mention stay untouched. The work is done on a copy, which
// setStyles sorts and takes over at the end.
void EdgeStyleSetEntity::updateWith(const std::vector<EdgeStyleModel> &originals)
{
    std::vector<EdgeStyle> styles = _styles;
    for (const EdgeStyleModel &original : originals) {
        // A linear search, because styles appended in earlier rounds leave the copy unsorted. It
        // also finds those, so a second original with the same id changes the new style and adds
        // no other.
        auto style = std::find_if(
            styles.begin(), styles.end(), [&](const EdgeStyle &s) { return s.styleId == original.styleId; });
        if (style == styles.end()) {
            // The insertion may move the vector's storage, so the iterator is taken anew from its
            // result. The lines that follow set what copyTo does not: an original named "Ogee"
            // imports from layer "ogee" and exports to "OGEE".
            style = styles.insert(styles.end(), EdgeStyle());
            style->edgeType = kFinished;
            style->rendering = {{"solid", 1, {}}, true};
            style->import.dxfLayerNames = {original.name.toLower()};
            style->export_.dxfLayerName = original.name.toUpper();
        }
        // This also gives a new style its id, by which later originals find it.
        original.copyTo(*style);
    }
    setStyles(std::move(styles));
}

const EdgeStyle *EdgeStyleSetEntity::getEdgeStyle(int id) const
{
    // Finds the first style whose id is not below the wanted one, so the id still has to be
    // compared: with ids 0, 1 and 5, a search for 3 stops at 5 and the answer is null.
    const auto found
        = std::lower_bound(_styles.begin(), _styles.end(), id, [](const EdgeStyle &style, int id) {
              return style.styleId < id;
          });
    return found != _styles.end() && found->styleId == id ? &*found : nullptr;
}

// Searches from the back, so the last of several equal texts wins. The comparison respects case.
static const EdgeStyle *findLast(
    const std::vector<EdgeStyle> &styles, QString EdgeStyle::*member, const QString &text)
{
    // Qt treats a null string as equal to an empty one. The null test keeps a style whose text was
    // never set from answering a search for empty text.
    const auto found = std::find_if(styles.rbegin(), styles.rend(), [&](const EdgeStyle &style) {
        return !(style.*member).isNull() && style.*member == text;
    });
    return found == styles.rend() ? nullptr : &*found;
}

const EdgeStyle *EdgeStyleSetEntity::findByName(const QString &name) const
{
    return findLast(_styles, &EdgeStyle::name, name);
}

const EdgeStyle *EdgeStyleSetEntity::findByShortName(const QString &shortName) const
{
    return findLast(_styles, &EdgeStyle::shortName, shortName);
}

bool EdgeStyleSetEntity::is(int id, EdgeCharacteristic characteristic) const
{
    const EdgeStyle *style = getEdgeStyle(id);
    return style && style->is(characteristic);
}

bool EdgeStyleSetEntity::isEdgeStyleActive(int id) const
{
    const EdgeStyle *style = getEdgeStyle(id);
    return style && style->isActive;
}

// The fallback may lack the characteristic, so a caller that depends on it must test the result,
// as getMiteredStyle does. The built-in set is not empty, so the call to it goes no deeper than
// one step.
const EdgeStyle &EdgeStyleSetEntity::first(EdgeCharacteristic characteristic) const
{
    for (const EdgeStyle &style : _styles)
        if (style.is(characteristic))
            return style;
    return _styles.empty() ? builtIn().first(characteristic) : _styles.front();
}

const EdgeStyle &EdgeStyleSetEntity::getReferenceEdgeStyle() const
{
    // Compares the whole value and not a single bit: the built-in "Default Text" is kReference
    // with kText, 0x10002, and is passed over, while "Default" with 0x10000 matches.
    for (const EdgeStyle &style : _styles)
        if (style.edgeType == kReference)
            return style;
    return _styles.empty() ? builtIn().getReferenceEdgeStyle() : _styles.front();
}

const EdgeStyle *EdgeStyleSetEntity::getMiteredStyle() const
{
    // Since first falls back to another style, the bit is tested again. For an empty set the
    // answer is the built-in mitered style and not null.
    const EdgeStyle &style = first(kMitered);
    return style.is(kMitered) ? &style : nullptr;
}

void EdgeStyleSetEntity::logEdgeCharacteristics() const
{
    // The base words come first and the dotted ones after them, so the built-in backsplash is
    // logged as "1,Backsplash,Unfinished.Splash (0x20008)".
    static constexpr std::pair<EdgeCharacteristic, const char *> words[]
        = {{kReference, "Reference"}, {kUnfinished, "Unfinished"},
           {kFinished, "Finished"},   {kDropin, ".Dropin"},
           {kText, ".Text"},          {kMeasurement, ".Measurement"},
           {kSplash, ".Splash"},      {kDrillHole, ".DrillHole"},
           {kSeam, ".Seam"},          {kMitered, ".Mitered"},
           {kCutout, ".Cutout"}};
    for (const EdgeStyle &style : _styles) {
        QString text;
        for (const auto &[characteristic, word] : words)
            if (style.is(characteristic))
                text += word;
        // All four texts go into one call of arg, which replaces the markers in a single pass; a
        // "%1" inside a style's name therefore stays as it is.
        logDebug(
            "Dev",
            QString("%1,%2,%3 (0x%4)")
                .arg(QString::number(style.styleId), style.name, text, QString::number(style.edgeType, 16)));
    }
}

void EdgeStyleSetEntity::fields(FieldArchive &ar)
{
    ar("styles", _styles);
    // Reading fills the vector in stored order, which need not be sorted. The argument takes over
    // the contents before setStyles assigns them back.
    if (ar.isReading())
        setStyles(std::move(_styles));
}

} // namespace vardel
